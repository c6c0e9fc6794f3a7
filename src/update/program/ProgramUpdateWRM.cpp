#include "update/program/ProgramUpdateWRM.h"

#include "engine/Engine.h"
#include "host/StopGameCleaner.h"
#include "update/GameUpdateManager.h"
#include "update/UpdateHelpers.h"
#include "update/UpdateMessageBox.h"
#include "util/object/Message.h"

#include <fmt/format.h>

using OmbraEngine::Engine;
using OmbraEngine::Log;
using OmbraEngine::Routine;
using ProgramUpdate::ProgramUpdateRetcode;
using UpdateChooseBox::WRMUpdateStyle;

namespace {

constexpr Message storeMessages[]{
    message<&ProgramUpdateWRM::OnCheckNeedUpdateInfo>("OnCheckNeedUpdateInfo"),
    message<&ProgramUpdateWRM::OnDownloadAppProgressChanged>("OnDownloadAppProgressChanged"),
    message<&ProgramUpdateWRM::OnDownloadAppStateChanged>("OnDownloadAppStateChanged"),
    message<&ProgramUpdateWRM::OnDownloadWRMProgressChanged>("OnDownloadWRMProgressChanged"),
    message<&ProgramUpdateWRM::OnDownloadWRMStateChanged>("OnDownloadWRMStateChanged"),
};

Weak<ProgramUpdateWRM> storeBridge;

bool callStore(const char* operation, const char* method, std::vector<std::string> arguments) {
    ProgramUpdateWRM::Instance(); // which the answers go to
    Log::info(operation);
    return Engine::current()
        .application.CallAndroid({"com.quenlar.varnel.api.PXPlatform", method, std::move(arguments)})
        .has_value();
}

// The values of an answer are the texts of its children.
class StoreAnswer {
public:
    StoreAnswer(const char* method, const std::string& xml) {
        Log::info(fmt::format("{}: {}", method, xml));
        m_root = XmlElement::Parse(xml);
    }
    std::string text(const char* name) const {
        return ProgramUpdate::requiredChild(m_root->node, name).child_value();
    }
    template <class Number = std::int32_t> Number number(const char* name) const {
        const auto value = text(name).empty() ? 0 : parseNumber<Number>(text(name));
        return value ? *value : throw FormatException(fmt::format("{} is not a number", name));
    }

private:
    Ref<XmlElement> m_root;
};

// Takes a copy, since the handler may end the listening.
template <class Handler, class... Values> void tellHandler(Handler handler, const Values&... values) {
    if (handler) handler(values...);
}

} // namespace

constinit TypeInfo ProgramUpdateWRM::Type{
    describe<ProgramUpdateWRM, OmbraEngine::ScriptBehaviour>("ProgramUpdateWRM", storeMessages)};

// The handlers of a routine, which go when it does.
struct ProgramUpdateWRM::Listening {
    Weak<ProgramUpdateWRM> bridge = &Instance();
    Handlers* operator->() const { return &bridge->m_handlers; }
    ~Listening() {
        if (bridge) bridge->CleanupCallbacks();
    }
};

ProgramUpdateWRM& ProgramUpdateWRM::Instance() {
    [[maybe_unused]] static const bool registered = StopGameCleaner::Register(ClearStaticState);
    if (!storeBridge)
        storeBridge = OmbraEngine::SceneNode::Create("ProgramUpdateWRM")->AddComponent<ProgramUpdateWRM>();
    return *storeBridge;
}

void ProgramUpdateWRM::ClearStaticState() {
    if (storeBridge) DestroyImmediate(storeBridge->sceneNode());
}

// ---- Calls and answers

bool ProgramUpdateWRM::CheckNeedUpdate() { return callStore("CheckNeedUpdate", "PXCheckNeedUpdate", {}); }
bool ProgramUpdateWRM::StartCommonUpdate() {
    return callStore("StartCommonUpdate", "PXStartSaveUpdate", {"false"});
}
bool ProgramUpdateWRM::StartSaveUpdate() {
    return callStore("StartSaveUpdate", "PXStartSaveUpdate", {"true"});
}

void ProgramUpdateWRM::OnCheckNeedUpdateInfo(std::string xml) {
    const StoreAnswer answer("OnCheckNeedUpdateInfo", xml);
    tellHandler(m_handlers.checkNeedUpdateInfo,
                UpdateInfo{answer.number<std::int64_t>("newApkSize"), answer.text("newFeature"),
                           answer.number<std::int64_t>("patchSize"), answer.number("status"),
                           answer.text("updateDownloadUrl"), answer.number("updateMethod")});
}

void ProgramUpdateWRM::OnDownloadAppProgressChanged(std::string xml) {
    const StoreAnswer answer("OnDownloadAppProgressChanged", xml);
    tellHandler(m_handlers.appProgress, answer.number<std::int64_t>("receiveDataLen"),
                answer.number<std::int64_t>("totalDataLen"));
}

void ProgramUpdateWRM::OnDownloadAppStateChanged(std::string xml) {
    const StoreAnswer answer("OnDownloadAppStateChanged", xml);
    tellHandler(m_handlers.appState,
                DownloadState{answer.number("state"), answer.number("errorCode"), answer.text("errorMsg")});
}

void ProgramUpdateWRM::OnDownloadWRMProgressChanged(std::string xml) {
    const StoreAnswer answer("OnDownloadWRMProgressChanged", xml);
    answer.text("url"); // must be there, though nobody needs it
    tellHandler(m_handlers.wrmProgress, answer.number<std::int64_t>("receiveDataLen"),
                answer.number<std::int64_t>("totalDataLen"));
}

void ProgramUpdateWRM::OnDownloadWRMStateChanged(std::string xml) {
    const StoreAnswer answer("OnDownloadWRMStateChanged", xml);
    answer.text("url");
    tellHandler(m_handlers.wrmState,
                DownloadState{answer.number("state"), answer.number("errorCode"), answer.text("errorMsg")});
}

// ---- The update

Routine ProgramUpdateWRM::UpdateCoroutine(UIPanelUpdate& updatePanel, ProgramUpdate::Result& result) {
    Log::info("UpdateCoroutine");
    result.value_0 = ProgramUpdateRetcode::Fail;
    std::optional<UpdateInfo> info;
    co_await CheckNeedUpdateCoroutine(10, info);
    if (!info) co_await UpdateMessageBox::endWith("update failed");
    Log::info("CheckNeedUpdate success");
    if (info->updateMethod == UpdateMethod_NoUpdate) {
        Log::warning("No Update Available");
        co_await UpdateMessageBox::endWith("no update available");
    }

    ReturnTuple<WRMUpdateStyle> style;
    co_await UpdateChooseBox::ChooseWRMUpdateStyle(style);
    const bool inGame = style.value_0 == WRMUpdateStyle::InGame;
    ReturnTuple<bool> mayDownload{true};
    if (inGame) co_await GameUpdateManager::ConfirmWirelessDownloading(mayDownload);
    const bool hasStarted = mayDownload.value_0 && (inGame ? StartCommonUpdate() : StartSaveUpdate());
    if (hasStarted) co_await ShowProgressCoroutine(style.value_0, updatePanel);
}

Routine ProgramUpdateWRM::PopWRMCoroutine(UIPanelUpdate& updatePanel, ProgramUpdate::Result& result) {
    Log::info("PopWRMCoroutine");
    result.value_0 = ProgramUpdateRetcode::Fail;
    if (StartSaveUpdate()) co_await ShowProgressCoroutine(WRMUpdateStyle::PopWRM, updatePanel);
}

Routine ProgramUpdateWRM::CheckNeedUpdateCoroutine(double timeout, std::optional<UpdateInfo>& answer) {
    const Listening listening;
    listening->checkNeedUpdateInfo = [&answer](const UpdateInfo& info) { answer = info; };
    if (!CheckNeedUpdate()) co_return;
    const OmbraEngine::Time& time = Engine::current().time;
    const double start = time.realtimeSinceStartup();
    while (!answer && time.realtimeSinceStartup() - start <= timeout) co_await OmbraEngine::nextFrame();
    if (!answer) Log::warning("CheckNeedUpdate timeout");
}

Routine ProgramUpdateWRM::ShowProgressCoroutine(WRMUpdateStyle style, UIPanelUpdate& updatePanel) {
    updatePanel.showStatus(GameUpdateManager::GetString("preparing to update"));
    const Listening listening;
    std::optional<std::string> failure;
    const auto onProgress = [&updatePanel](const char* status) {
        return [&updatePanel, status](std::int64_t received, std::int64_t total) {
            updatePanel.showStatus(GameUpdateManager::GetString(status));
            updatePanel.showSizes(received, total);
        };
    };
    const auto onState = [&](const char* what, std::int32_t succeeded, std::int32_t failed) {
        return [&updatePanel, &failure, what, succeeded, failed](const DownloadState& now) {
            if (now.state == succeeded) {
                updatePanel.showStatus(GameUpdateManager::GetString("waiting for finish install"));
                updatePanel.showProgress(1);
            } else if (now.state == failed) {
                Log::warning(fmt::format("{} failed, state={}, errorCode={}, errorMsg={}", what, now.state,
                                         now.errorCode, now.errorMsg));
                Instance().CleanupCallbacks();
                failure = GameUpdateManager::GetString("download error: {0}", {now.errorMsg});
            }
        };
    };
    listening->appProgress = onProgress("downloading installer");
    listening->wrmProgress = onProgress("downloading wrm");
    listening->appState =
        style == WRMUpdateStyle::InGame
            ? onState("DownloadApp", SelfUpdateSDKTaskState_SUCCESS, SelfUpdateSDKTaskState_FAIURE)
            : onState("DownloadApp", DownloadSDKTaskState_SUCCEED, DownloadSDKTaskState_FAILED);
    listening->wrmState = onState("DownloadWRM", DownloadSDKTaskState_SUCCEED, DownloadSDKTaskState_FAILED);

    while (!failure) co_await OmbraEngine::nextFrame();
    UpdateMessageBox::Show(failure->empty() ? GameUpdateManager::GetString("update failed") : *failure,
                           UpdateMessageBox::MessageBoxType::None);
    co_await UpdateMessageBox::waitForever();
}
