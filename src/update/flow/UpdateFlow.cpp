#include "update/flow/UpdateFlow.h"

#include "engine/Engine.h"
#include "files/StreamingAssetHelper.h"
#include "services/ToskelWrapper.h"
#include "update/KZUpdateUIManager.h"
#include "update/UpdateHelpers.h"
#include "update/UpdateTemplates.h"
#include "update/VeskorLog.h"
#include "update/program/ObbHelper.h"
#include "update/program/ProgramUpdate.h"
#include "update/resources/ResourceUpdateView.h"
#include "update/version/DirQuery.h"
#include "update/version/PreviewServerUtility.h"
#include "update/version/ResourceBase.h"

#include <fmt/format.h>

using OmbraEngine::Engine;
using OmbraEngine::Log;
using OmbraEngine::Routine;
using ProgramUpdate::ProgramUpdateRetcode;
using ProgramUpdate::startConfig;
using ResourceUpdate::ResourceUpdateRetcode;
using VK::Veskor::LogStepLogReport;
using enum GameUpdateManager::UpdateViewEventType;
using enum ToskelWrapper::ToskelEventItem;

namespace UpdateFlow {
namespace {

void clearStatus() { GameUpdateManager::Instance().OnSetStatus(""); }

// False when the flag had to be changed: then it was the wrong directory that has answered.
bool previewFlagFitsMode() {
    const bool flag = PreviewServerUtility::HasPreviewModeFlag(),
               mode = PreviewServerUtility::GetPreviewMode();
    if (flag == mode) return true;
    Log::info(
        fmt::format("preview flag: {}, while preview mode: {}, will change preview flag and restart update",
                    flag ? "True" : "False", mode ? "True" : "False"));
    PreviewServerUtility::SetPreviewModeFlagImmediate(mode);
    return false;
}

bool needsSwitchToPreview() {
    return PreviewServerUtility::GetPreviewMode() && !ResourceUpdate::IsPreviewBaseResourceReady();
}

Routine fetchExpansionFiles(UIPanelUpdate& panel) {
    LogStepLogReport(VeskorLog::STEP_OBB_UPDATE_BEGIN);
    const bool isReady = ObbHelper::IsLocalFilesReady();
    LogStepLogReport(VeskorLog::STEP_OBB_IS_READY, isReady ? "ready" : "not ready");
    if (!isReady) co_await ObbHelper::DownloadObbCoroutine(panel);
    LogStepLogReport(VeskorLog::STEP_OBB_UPDATE_END);
}

// Begins anew, with the directory, whenever a step asks for it.
Routine runSteps(UIPanelUpdate& panel) {
    const auto dirView = ProgramUpdate::CreateDirRefreshView(panel);
    const ResourceUpdate::View resourceView = ResourceUpdate::CreateResourceUpdateView(panel);
    for (;;) {
        co_await ProgramUpdate::GetDirInfoCoroutine(*dirView);
        if (!previewFlagFitsMode()) continue;
        LogStepLogReport(VeskorLog::STEP_RESOURCE_UPDATE_BEGIN);
        clearStatus();
        ToskelWrapper::SetEvent(toskelGetDirFinish, true, "1");
        if (startConfig().DevMode) co_return;

        ProgramUpdate::Result program;
        co_await ProgramUpdate::UpdateCoroutine(panel, startConfig().NoProgramUpdate, program);
        clearStatus();
        if (program.value_0 == ProgramUpdateRetcode::Retry) continue;
        ToskelWrapper::SetEvent(toskelProgramUpdateFinish, true, "1");

        co_await fetchExpansionFiles(panel);

        if (!startConfig().ShowPrologue) { // whose scripts fetch the game while it is played
            ResourceUpdate::Result resources;
            co_await ResourceUpdateRoutine(program.value_0 == ProgramUpdateRetcode::Skip, resourceView,
                                           resources);
            if (resources.value_0 == ResourceUpdateRetcode::Retry) continue;
            ToskelWrapper::SetEvent(toskelResourceUpdateFinish, true, "1");
        }
        resourceView->OnUIEvent(AllFinish);
        co_return;
    }
}

} // namespace

void connect(StartConfig::Services& services) {
    ProgramUpdate::forgetDirInfo();
    PreviewServerUtility::Init();
    services.previewMode = PreviewServerUtility::GetPreviewMode;
    services.previewFlag = PreviewServerUtility::HasPreviewModeFlag;
    services.evaluation = ProgramUpdate::IsEvaluation;
    services.evaluationUpdate = ProgramUpdate::IsEvaluationUpdate;
    services.resBasePath = [] { return ProgramUpdate::GetActiveResBasePath(); };
}

void startTelemetry() {
    const Engine& engine = Engine::current();
    VK::Veskor::Init("config/veskor_config.xml", engine.application.persistentDataPath);
    VK::Veskor::SetDeviceModel(engine.systemInfo.deviceModel);
    VK::Veskor::SetDeviceSystem(engine.systemInfo.operatingSystem);
    const bool hasVersion = StreamingAssetHelper::ReadFileBytes(ProgramUpdate::localVersionFile).has_value();
    VK::Veskor::SetClientVersion(hasVersion ? ProgramUpdate::GetProgramCurrentVersionInfo().descriptionName
                                            : "");
    LogStepLogReport(VeskorLog::STEP_GAME_AWAKE);
}

Routine UpdateRoutine() {
    const Ref<OmbraEngine::SceneNode> dialog =
        KZUpdateUIManager::Instance().CreateDialog(UpdateTemplates::panel);
    const Ref<UIPanelUpdate> panel = dialog->AddComponent<UIPanelUpdate>();
    co_await runSteps(*panel);
    LogStepLogReport(VeskorLog::STEP_RESOURCE_UPDATE_END);
    KZUpdateUIManager::DestroyInstance();
    Engine::current().resources.UnloadUnusedAssets();
    GameUpdateManager::Instance().OnSetProgress("");
    GameUpdateManager::Instance().OnSetStatus(GameUpdateManager::GetString(
        startConfig().IsEvaluation() ? "loading data (evaluation)" : "loading data"));
}

Routine ResourceUpdateRoutine(bool bSkipResourceUpdate, ResourceUpdate::View view,
                              ResourceUpdate::Result& updateResult) {
    view->OnUIEvent(Init);
    if (startConfig().DevMode) {
        view->OnUIEvent(AllFinish);
    } else if (needsSwitchToPreview()) {
        Log::info("PreviewBaseResource not ready, start SwitchToPreview");
        co_await ProgramUpdate::GetDirInfoCoroutine(*view, false);
        co_await ResourceUpdate::SwitchToPreviewCoroutine(view, updateResult);
        clearStatus();
        updateResult.value_0 = ResourceUpdateRetcode::Retry;
    } else {
        const bool skips = bSkipResourceUpdate || startConfig().IsNoResourceUpdate();
        co_await ResourceUpdate::NormalUpdateCoroutine(view, skips, updateResult);
        clearStatus();
        if (updateResult.value_0 == ResourceUpdateRetcode::Retry) co_return;
        ToskelWrapper::SetEvent(toskelResourceUpdateFinish, true, "1");
        view->OnUIEvent(AllFinish);
    }
}

Routine updateResourcesForScript(bool bSkipResourceUpdate, ResourceUpdate::View view) {
    for (;;) {
        const bool switches = needsSwitchToPreview();
        ResourceUpdate::Result result;
        co_await ResourceUpdateRoutine(bSkipResourceUpdate, view, result);
        if (result.value_0 != ResourceUpdateRetcode::Retry) co_return;
        // The switch has asked the other directory, whose versions are not those of the preview.
        if (switches) co_await ProgramUpdate::GetDirInfoCoroutine(*view);
    }
}

} // namespace UpdateFlow
