#include "update/program/ProgramUpdate.h"

#include "engine/Engine.h"
#include "native/File.h"
#include "services/ToskelWrapper.h"
#include "update/UpdateChooseBox.h"
#include "update/UpdateHelpers.h"
#include "update/UpdateMessageBox.h"
#include "update/program/ExtractResBase.h"
#include "update/program/Launcher.h"
#include "update/program/ProgramUpdateWRM.h"
#include "update/version/DirQuery.h"
#include "update/version/PreviewServerUtility.h"
#include "update/version/ResourceBase.h"
#include "util/Utf8.h"
#include "util/http/Response.h"

#include <filesystem>
#include <fmt/format.h>

using OmbraEngine::Engine;
using OmbraEngine::Log;
using OmbraEngine::Routine;
using OmbraEngine::RuntimePlatform;
using PatcherSpace::Launcher;
using UpdateMessageBox::MessageBoxResult;
using UpdateMessageBox::MessageBoxType;

namespace ProgramUpdate {
namespace {

void reportProgramUpdate(bool status, const char* message) {
    ToskelWrapper::SetEvent(ToskelWrapper::ToskelEventItem::toskelProgramUpdateBegin, status, message);
}

std::filesystem::path ignoredVersionFile() {
    return startConfig().BaseAssetPath() + "/userdata/ignored_program_version";
}

Routine carryOut(const VersionParam& newest, UIPanelUpdate& updatePanel, Result& result) {
    co_await ExtractResBaseCoroutine(newest, updatePanel, result);
    if (result.value_0 == ProgramUpdateRetcode::Fail) {
        Log::info("ExtractResBaseCoroutine failed");
        co_await UpdateMessageBox::endWith("update failed");
    }
    co_await UpdateProgram(newest, updatePanel, result);
    if (result.value_0 == ProgramUpdateRetcode::Fail) {
        Log::info("UpdateCoroutine failed");
        reportProgramUpdate(false, "1");
        co_await UpdateMessageBox::endWith("update failed");
    }
    reportProgramUpdate(true, "3");
}

// Asks until the player has given an answer that will do.
Routine offer(const VersionParam& newest, bool isRequired, UIPanelUpdate& updatePanel, Result& result) {
    const std::string title =
        GameUpdateManager::GetString("newest version is {0}", {newest.newestVersionShowName});
    for (;;) {
        ReturnTuple<bool, bool> choice;
        co_await UpdateChooseBox::ChooseWhetherUpdate(title, newest.newestVersionContent, choice);
        const bool isChosen = choice.value_0, noRemind = choice.value_1;
        const bool toPreview = PreviewServerUtility::GetPreviewMode() &&
                               !PreviewServerUtility::IsCurrentVersionPreviewSpecified() &&
                               PreviewServerUtility::IsProgramVersionPreviewSpecified(newest.newestVersion);
        UpdateMessageBox::Result answer;
        if (isChosen) {
            if (toPreview) {
                co_await UpdateMessageBox::popText(
                    "will update to preview specified version, confirm updating ?", MessageBoxType::YES_NO,
                    &answer);
                if (answer.value_0 != MessageBoxResult::YES) continue;
            }
            co_await carryOut(newest, updatePanel, result);
            co_return;
        }
        if (!isRequired) {
            if (noRemind && GetIgnoredProgramVersion() < newest.newestVersion)
                SetIgnoredProgramVersion(newest.newestVersion);
            result.value_0 = ProgramUpdateRetcode::Success;
            co_return;
        }
        if (!toPreview) {
            co_await UpdateMessageBox::popText("must update", MessageBoxType::OK);
            continue;
        }
        co_await UpdateMessageBox::popText("need turn off preview mode to skip update, skip it ?",
                                           MessageBoxType::YES_NO, &answer);
        if (answer.value_0 == MessageBoxResult::YES) {
            PreviewServerUtility::SetPreviewModeFlagImmediate(false);
            result.value_0 = ProgramUpdateRetcode::Retry;
            co_return;
        }
    }
}

} // namespace

Routine UpdateCoroutine(UIPanelUpdate& updatePanel, bool bSkipUpdate, Result& result) {
    result.value_0 = ProgramUpdateRetcode::NotSuccess;
    InitResBasePath();
    updatePanel.showStatus("");
    updatePanel.showProgress(0);
    const std::int32_t own = GetProgramCurrentVersion();
    Log::info(fmt::format("local version: {}", own));
    if (IsEvaluation() && !IsEvaluationUpdate()) {
        result.value_0 = ProgramUpdateRetcode::Skip;
        co_return;
    }
    if (!GetVersionParam()) throw InvalidOperationException("the directory has not been asked");
    const VersionParam newest = *GetVersionParam();
    GameUpdateManager::Instance().MinimumResourceVersion =
        PatcherSpace::VersionInfo::FromString(newest.minimumResourceVersion);

    const bool isRequired = own < newest.compatibleVersion;
    if (bSkipUpdate || !(isRequired || std::max(own, GetIgnoredProgramVersion()) < newest.newestVersion)) {
        reportProgramUpdate(true, "4");
        Launcher::ClearTempDir(makeLauncherTempDir());
        co_return;
    }
    Launcher::ClearTempDir(makeLauncherTempDir(), newest.newestVersion);
    reportProgramUpdate(true, "2");
    Log::info(fmt::format("has new version: {}", newest.newestVersion));
    co_await offer(newest, isRequired, updatePanel, result);
}

Routine UpdateProgram(const VersionParam& versionParam, UIPanelUpdate& updatePanel, Result& result) {
    result.value_0 = ProgramUpdateRetcode::NotSuccess;
    const std::string& method = versionParam.updateMethod;
    if (method == "install") {
        co_await InstallCoroutine(versionParam, updatePanel, result);
    } else if (method == "open_url") {
        if (OpenUrl(versionParam.updateUrl)) co_await UpdateMessageBox::endWith("waiting for finish update");
        result.value_0 = ProgramUpdateRetcode::Fail;
    } else if (method == "wrm") {
        co_await ProgramUpdateWRM::UpdateCoroutine(updatePanel, result);
    } else if (method == "pop_wrm") {
        co_await ProgramUpdateWRM::PopWRMCoroutine(updatePanel, result);
    } else if (method == "msg") {
        UpdateMessageBox::Show(versionParam.updateUrl, MessageBoxType::None);
        co_await UpdateMessageBox::waitForever();
    } else {
        throw ArgumentException("unsupported program_update method: " + method);
    }
}

Routine InstallCoroutine(const VersionParam& versionParam, UIPanelUpdate& updatePanel, Result& result) {
    result.value_0 = ProgramUpdateRetcode::NotSuccess;
    const RuntimePlatform platform = Engine::current().application.platform;
    if (platform != RuntimePlatform::Android && platform != RuntimePlatform::Windows) {
        updatePanel.showStatus(GameUpdateManager::GetString("auto update not supported"));
        co_await UpdateMessageBox::popText("auto update not supported, please update manually",
                                           MessageBoxType::OK);
        result.value_0 = ProgramUpdateRetcode::Fail;
        co_return;
    }
    co_await OmbraEngine::nextFrame();
    if (versionParam.updateSize > 0) co_await EnsureDiskSpaceWithExtraSpaceCoroutine(versionParam.updateSize);

    Launcher& launcher = Launcher::instance();
    launcher.init({startConfig().BaseAssetPath(), GameUpdateManager::Instance().StringTable,
                   versionParam.newestVersion, MakeDownloadFullUrls(versionParam.updateUrl),
                   versionParam.updateMd5, makeLauncherTempDir()});
    launcher.startInstall(UpdateWorker::logError);
    // A stop ends this routine a frame before the game, and no installer may start meanwhile.
    const struct Canceller {
        ~Canceller() { Launcher::instance().cancel(); }
    } canceller;
    const std::function show = [&](const UpdateWorker::State& now) {
        updatePanel.showStatus(now.statusText);
        updatePanel.showShareOf(now.progress, now.totalSize);
    };
    co_await launcher.worker().watch(show);

    result.value_0 = ProgramUpdateRetcode::Success;
    const Launcher::ErrorCode code = launcher.getErrorCode();
    if (code == Launcher::ErrorCode::Cancel) co_return; // the game goes on with the program that it has
    if (code == Launcher::ErrorCode::NoSpace) co_await UpdateMessageBox::endWith("no disk space");
    if (code == Launcher::ErrorCode::Fail) co_await UpdateMessageBox::endWith("update failed");
    if (platform == RuntimePlatform::Android)
        co_await UpdateMessageBox::endWith("waiting for finish install");
    Engine::current().Quit(); // the installer replaces its files
    co_await UpdateMessageBox::waitForever();
}

bool OpenUrl(const std::string& url) {
    const auto& open = Engine::current().application.openUrl;
    open ? open(url) : Log::error("Nothing here opens the URL " + Http::withoutLogin(url));
    return static_cast<bool>(open);
}

std::int32_t GetIgnoredProgramVersion() {
    pugi::xml_document document;
    if (!document.load_file(ignoredVersionFile().c_str())) return -1;
    return strToInt(document.document_element().attribute("value").value()).value_or(-1);
}

void SetIgnoredProgramVersion(std::int32_t value) try {
    std::filesystem::create_directories(ignoredVersionFile().parent_path());
    OrvelMobile::replaceFile(ignoredVersionFile(),
                             fmt::format("<ignored_program_version value=\"{}\"/>\n", value));
} catch (const std::runtime_error& failure) {
    Log::warning(failure.what());
}

Routine GetProgramVersionByUrl(std::string url, ReturnTuple<bool, std::string>& result) {
    result = {};
    std::string text;
    UpdateWorker worker;
    const auto fetch = [&](const std::stop_token& stop) {
        Http::Response response({.url = PatcherSpace::Utility::AddRandomParamToUrl(url), .wantsFile = true},
                                std::chrono::seconds(35), stop);
        for (std::string_view block; !(block = response.read(64 << 10)).empty();) text += block;
        return UpdateWorker::succeeded;
    };
    worker.start(fetch, {});
    while (worker.state().isBusy) co_await OmbraEngine::nextFrame();
    result.value_0 = worker.state().result == UpdateWorker::succeeded;
    if (result.value_0)
        result.value_1 = utf8::sanitise(std::move(text));
    else
        Log::warning(fmt::format("Failed to download version file: {}\n{}", Http::withoutLogin(url),
                                 worker.state().errorText));
}

} // namespace ProgramUpdate
