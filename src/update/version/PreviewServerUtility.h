#pragma once

#include "util/object/TypeInfo.h"

// Whether the game of the preview servers is played: because a flag file asks for it, or because the
// program's version is one for the preview.
class PreviewServerUtility final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    PreviewServerUtility() = delete;

    static void Init();               // as at the start of the process: the flag has not been read
    static void ClearStaticState() {} // nothing ends with a game

    static bool GetPreviewMode();
    static bool SupportPreview(); // there are such servers; false before the directory was asked
    static bool IsProgramVersionPreviewSpecified(std::int32_t version);
    static bool IsCurrentVersionPreviewSpecified();
    static bool CanTurnOffPreviewMode() { return !IsCurrentVersionPreviewSpecified(); }

    // The flag as this process has first seen it, and as it is on the disk. One that can't be changed stays.
    static bool HasPreviewModeFlag();
    static void SetPreviewModeFlagImmediate(bool value); // both
    static bool GetPreviewModeForNextRun();
    static void SetPreviewModeForNextRun(bool value);
    static std::string GetPreviewModeFlagPath();
};
