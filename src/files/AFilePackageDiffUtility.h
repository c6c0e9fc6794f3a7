#pragma once

#include "util/object/TypeInfo.h"

#include <optional>

class StartConfig;

// Chooses which variant of the packages is played: the one stored for this run, else the one shipped for the
// device's language.
class AFilePackageDiffUtility final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    AFilePackageDiffUtility() = delete;

    static void Init(const StartConfig& config); // which must outlive the game

    static std::optional<std::string> GetDiffName(); // once chosen, it stays until the process ends
    static std::optional<std::string> GetDiffNameForNextRun();
    static void SetDiffNameForNextRun(const std::string& diffName);
    static void ClearStaticState() {} // nothing ends with a game

    static std::string GetDiffConfigPath();
    static std::string GetDefaultDiffName();
    static std::string GetEvaluationDiffName();
};
