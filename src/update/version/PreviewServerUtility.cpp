/*
 * Decides whether the preview is played, from the program's version and from a flag file whose
 * mere existence is the setting. The file is looked up once and remembered, so a change meant for
 * the next run doesn't alter this one. The answers about versions rest on the last directory query
 * and are false until it has given a description.
 */
#include "update/version/PreviewServerUtility.h"

#include "update/UpdateHelpers.h"
#include "update/version/DirQuery.h"

#include <filesystem>
#include <fstream>

using ProgramUpdate::startConfig;

constinit TypeInfo PreviewServerUtility::Type{describe<PreviewServerUtility, Object>("PreviewServerUtility")};

static std::optional<bool> seenPreviewFlag;

void PreviewServerUtility::Init() { seenPreviewFlag.reset(); }

bool PreviewServerUtility::GetPreviewMode() {
    // Neither the flag nor the version counts when resource updates are off or no preview server
    // is configured.
    return !startConfig().IsNoResourceUpdate() && SupportPreview() &&
           (IsCurrentVersionPreviewSpecified() || HasPreviewModeFlag());
}

bool PreviewServerUtility::SupportPreview() { return ProgramUpdate::HasPreviewDirServer(); }

bool PreviewServerUtility::IsProgramVersionPreviewSpecified(std::int32_t version) {
    const ProgramUpdate::VersionParam* description = ProgramUpdate::GetVersionParam();
    // With a previewVersion of 20, program 19 is outside and 20 and later are inside. The test for
    // 0 is needed because every version from 0 up would otherwise match.
    return description && description->previewVersion != 0 && version >= description->previewVersion;
}

bool PreviewServerUtility::IsCurrentVersionPreviewSpecified() {
    return !startConfig().IsNoResourceUpdate() &&
           IsProgramVersionPreviewSpecified(ProgramUpdate::GetProgramCurrentVersion());
}

bool PreviewServerUtility::HasPreviewModeFlag() {
    if (!seenPreviewFlag) seenPreviewFlag = GetPreviewModeForNextRun();
    return *seenPreviewFlag;
}

void PreviewServerUtility::SetPreviewModeFlagImmediate(bool value) {
    SetPreviewModeForNextRun(value);
    seenPreviewFlag = value;
}

bool PreviewServerUtility::GetPreviewModeForNextRun() {
    // With an error code the lookup doesn't throw, and a path that can't be examined counts as no
    // flag.
    std::error_code ignored;
    return std::filesystem::exists(GetPreviewModeFlagPath(), ignored);
}

void PreviewServerUtility::SetPreviewModeForNextRun(bool value) {
    const std::filesystem::path flag = GetPreviewModeFlagPath();
    std::error_code ignored;
    if (value) {
        std::filesystem::create_directories(flag.parent_path(), ignored);
        // Opening the stream creates the file, which stays empty because nobody reads its content.
        const std::ofstream made(flag);
    } else {
        std::filesystem::remove(flag, ignored);
    }
}

// The same for the prologue and the game.
std::string PreviewServerUtility::GetPreviewModeFlagPath() {
    // Reading and writing the flag both come through here, so the start configuration needs its
    // AssetsPath before either.
    if (startConfig().AssetsPath.empty())
        throw InvalidOperationException("AssetsPath not set when GetPreviewModeFlagPath");
    return startConfig().BaseAssetPath() + "/preview_mode.flag";
}
