/*
 * Runs a resource update as a coroutine on top of the native patcher. It gathers a configuration
 * from the start settings, the platform's file and the directory service, gives it to the patcher,
 * and runs the initialising stage and then, if that succeeded and is not to be the last, the
 * automatic update. Updates that overlap take turns at the patcher, and meanwhile its message
 * boxes go to the view. Each stage's code becomes the caller's result, except that a failure shows
 * a box and then waits forever, so control comes back for success, cancel or retry.
 */
#include "update/resources/ResourceUpdate.h"

#include "engine/Engine.h"
#include "engine/TextAsset.h"
#include "host/PlatformConfig.h"
#include "net/DirClient.h"
#include "services/ToskelWrapper.h"
#include "update/UpdateHelpers.h"
#include "update/UpdateMessageBox.h"
#include "update/resources/Patcher.h"
#include "update/version/PreviewServerUtility.h"
#include "update/version/ResourceBase.h"

using OmbraEngine::Log;
using OmbraEngine::Routine;
using PatcherSpace::Patcher;

namespace ResourceUpdate {
namespace {

using enum ResourceUpdateRetcode;

std::string patcherTexts() {
    constexpr const char* byteOrderMark = "\uFEFF";
    const auto* table =
        OmbraEngine::Engine::current().resources.Load<OmbraEngine::TextAsset>(GetStringTableFilePath());
    // A missing table gives a text of just the mark, and a table that already begins with one does
    // not get a second.
    const std::string text = table ? table->text() : "";
    return text.starts_with(byteOrderMark) ? text : byteOrderMark + text;
}

Patcher::PatcherConfig FillPatcherConfig(bool previewMode, bool switchToPreview) {
    const StartConfig& start = ProgramUpdate::startConfig();
    const Ref<XmlElement> element = PlatformConfig::GetResourceUpdateConfig();
    // Without the element this is a null node, whose attributes pugixml reads as empty strings, so
    // the three pack settings below become empty.
    const pugi::xml_node servers = element ? element->node : pugi::xml_node();
    Patcher::PatcherConfig config{.minimumVersion = GameUpdateManager::Instance().MinimumResourceVersion,
                                  .resBaseVersion = {ProgramUpdate::GetActiveResBaseVersion(false)},
                                  .emptyBaseRes = start.EmptyBaseRes,
                                  .resBaseCanDowngrade = ProgramUpdate::GetResBaseCanDowngrade() &&
                                                         ProgramUpdate::IsActiveResBaseCertain(false),
                                  .resBasePath = ProgramUpdate::GetActiveResBasePath(false),
                                  .resourcePath = start.BaseAssetPath(),
                                  .previewResourcePath = start.GetAssetPath(false, true),
                                  .cachePath = start.BaseAssetPath() + "/cache",
                                  .stringTableContent = patcherTexts(),
                                  .packprefix = servers.attribute("packprefix").value(),
                                  .packext = servers.attribute("packext").value(),
                                  .project = servers.attribute("project").value(),
                                  .newVersionFromDirInfo =
                                      KORV::DirClient::GetInstance().GetVersionList().value_or(""),
                                  .previewMode = previewMode,
                                  .switchToPreview = switchToPreview,
                                  .isEvaluation = start.IsEvaluation(),
                                  .isPrologue = start.ShowPrologue};
    std::vector<std::string> addresses = GetUpdateAddresses();
    // Fits the list to the array: missing addresses become empty strings and surplus ones are
    // dropped. Were there room for four, two addresses would be followed by two empty ones, and
    // six would lose the last two.
    addresses.resize(config.addressArray.size());
    std::ranges::move(addresses, config.addressArray.begin());
    return config;
}

// While there is one, the patcher's boxes go to the view of the latest.
class BoxOverride {
public:
    explicit BoxOverride(const View& view) {
        ++s_count;
        Patcher::OverrideMessageBoxImpl(
            std::bind_front(&GameUpdateManager::IUpdateView::PopMessageBox, view));
    }
    // A copy would be destroyed without having been counted, and the override would be removed too
    // early.
    BoxOverride(const BoxOverride&) = delete;
    ~BoxOverride() {
        // With two alive, the first to end takes the count from 2 to 1 and leaves the override as
        // it is, even if that belongs to the one that ended. The last one removes it.
        if (--s_count == 0) Patcher::OverrideMessageBoxImpl({});
    }

private:
    static inline int s_count = 0;
};

using StageStarter = bool (Patcher::*)(Patcher::OnError);

// A script may have begun two updates: they take turns, so that each gets the outcome of its own stage.
Routine runStageInTurn(View view, StageStarter start, UpdateWorker::State& outcome) {
    // Expires by itself when the holder's coroutine frame goes, so an update abandoned halfway
    // does not block the others.
    static std::weak_ptr<void> turn;
    const auto refresh = [&view] { view->OnUIEvent(GameUpdateManager::UpdateViewEventType::Refresh); };
    // The turn is tested first, so no stage is started while another update has yet to read its
    // outcome. The start itself is refused while a stage runs, and is tried again on the next
    // frame.
    while (!turn.expired() || !(Patcher::instance().*start)(UpdateWorker::logError)) {
        refresh();
        co_await OmbraEngine::nextFrame();
    }
    const auto mine = std::make_shared<int>();
    // Nothing is awaited between the successful start and this line, so no other coroutine can
    // slip in and take the turn.
    turn = mine;
    co_await OmbraEngine::nextFrame();
    const std::function show = [&](const UpdateWorker::State&) { refresh(); };
    co_await Patcher::instance().worker().watch(show);
    // Copied while the turn is still held, since the next stage reuses the same worker and its
    // state.
    outcome = Patcher::instance().worker().state();
}

Routine RunPatcherStage(View view, StageStarter start, Result& result) {
    using enum GameUpdateManager::UpdateViewEventType;
    view->OnUIEvent(StageStart);
    // Overwrites the Success of an earlier stage, so that the result does not claim success while
    // this one runs.
    result.value_0 = NotSuccess;
    UpdateWorker::State last;
    co_await runStageInTurn(view, start, last);

    // The enum has a fixed underlying type, so a number outside its names is still valid here and
    // falls through to Fail. A 3 becomes Retry, a 1 is logged as "Fail", and a 7 is also a failure
    // but is logged as "7".
    const Patcher::ErrorCode code{last.result};
    result.value_0 = code == Patcher::ErrorCode::OK        ? Success
                     : code == Patcher::ErrorCode::Cancel  ? Cancel
                     : code == Patcher::ErrorCode::Restart ? Retry
                                                           : Fail;
    if (result.value_0 == Fail)
        Log::info(code == Patcher::ErrorCode::Fail ? "Fail" : std::to_string(last.result));
    Log::info("Status: " + last.statusText);
    if (result.value_0 == Fail) {
        Log::error("Error message: " + last.errorText);
        const std::string message = GameUpdateManager::GetString("update failed");
        co_await view->PopMessageBox(message, UpdateMessageBox::MessageBoxType::None, nullptr);
        // The coroutine stays here, so after a failure there is no StageFinish, and no later stage
        // begins.
        co_await UpdateMessageBox::waitForever();
    }
    view->OnUIEvent(StageFinish);
}

Routine UpdateCoroutineInner(View view, bool bSkipResourceUpdate, bool bSwitchToPreview, Result& result) {
    constexpr auto begins = ToskelWrapper::ToskelEventItem::toskelResourceUpdateBegin;
    // Lives in the coroutine's frame, so the view keeps the boxes through both stages and the
    // pause between them.
    const BoxOverride boxes(view);
    ToskelWrapper::SetEvent(begins, true, "1");
    Log::info("Start update stages");
    Patcher::instance().Init(
        FillPatcherConfig(!bSwitchToPreview && PreviewServerUtility::GetPreviewMode(), bSwitchToPreview));
    co_await RunPatcherStage(view, &Patcher::startInitResource, result);
    // A cancel or retry from the first stage skips the second. When the update is skipped on
    // request, the first stage's Success stands as the final result.
    if (result.value_0 == Success && !bSkipResourceUpdate)
        co_await RunPatcherStage(view, &Patcher::startAutoUpdate, result);
    // Takes back the event set at the start, for a cancel alone.
    if (result.value_0 == Cancel) ToskelWrapper::SetEvent(begins, false, "1");
}

} // namespace

// The result is held by reference and has to outlive the returned routine.
Routine NormalUpdateCoroutine(View view, bool bSkipResourceUpdate, Result& result) {
    return UpdateCoroutineInner(std::move(view), bSkipResourceUpdate, false, result);
}

bool IsPreviewBaseResourceReady() {
    // Leaves the patcher configured for preview. An update calls Init again before its stages, so
    // it does not inherit this.
    Patcher::instance().Init(FillPatcherConfig(true, false));
    return Patcher::instance().isPreviewBaseResourceReady();
}

Routine SwitchToPreviewCoroutine(View view, Result& result) {
    // In DevMode the routine is empty and the result is left untouched, so the caller sees
    // whatever it held before.
    return ProgramUpdate::startConfig().DevMode ? Routine()
                                                : UpdateCoroutineInner(std::move(view), false, true, result);
}

} // namespace ResourceUpdate
