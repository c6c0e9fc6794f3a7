/*
 * Keeps the texts, windows and decisions of the update in one object, which is made on first use
 * and dropped by ClearStaticState. Status, progress and message are stored first and then written
 * out by RefreshStatusText, so they can be set before the background exists.
 * CreateBackgroundDialog also listens to the log and passes errors on to a tip inside the
 * background. The questions about wireless downloads share one optional answer.
 */
#include "update/GameUpdateManager.h"

#include "engine/Engine.h"
#include "engine/TextAsset.h"
#include "host/FrameClock.h"
#include "host/StopGameCleaner.h"
#include "host/log/LogFilter.h"
#include "host/scene/KZOmbraHelper.h"
#include "ui/root/GUIRoot.h"
#include "ui/text/Text.h"
#include "update/KZUpdateUIManager.h"
#include "update/UpdateHelpers.h"
#include "update/UpdateMessageBox.h"
#include "update/UpdateTemplates.h"

#include <fmt/format.h>

using namespace OmbraEngine;
using UpdateMessageBox::MessageBoxResult;
using UpdateMessageBox::MessageBoxType;

// An optional, so that it can be destroyed and made anew. A reference from Instance is no longer
// valid after ClearStaticState.
static std::optional<GameUpdateManager> updateManager;

GameUpdateManager& GameUpdateManager::Instance() {
    [[maybe_unused]] static const bool registered = StopGameCleaner::Register(ClearStaticState);
    return updateManager ? *updateManager : updateManager.emplace();
}

void GameUpdateManager::ClearStaticState() {
    // Must come before the reset: the log listener holds a pointer to this object, and is removed
    // here.
    if (updateManager) updateManager->DestroyBackgroundDialog();
    updateManager.reset();
}

GameUpdateManager::GameUpdateManager() {
    if (const auto* table = Engine::current().resources.Load<TextAsset>("launcher/stringtable"))
        StringTable.LoadText(table->text());
}

std::string GameUpdateManager::GetString(std::string_view origin,
                                         std::initializer_list<std::string> arguments) {
    return Instance().StringTable.format(origin, arguments);
}

bool GameUpdateManager::IsProcessJustResumed() { return EntryPointCache::IsJustResumed(); }

// ---- The background

void GameUpdateManager::CreateBackgroundDialog() {
    // Removes the old windows and the old listener first; otherwise a second call would lose the
    // listener's id and leave it registered.
    DestroyBackgroundDialog();
    m_gameUpdatebackgroundDialog =
        KZUpdateUIManager::instantiate(UpdateTemplates::background, GUIRoot::GetZARNRootObj());
    // Shows what was set while there was no background.
    RefreshStatusText();
    m_gameEntryErrorTip = KZUpdateUIManager::instantiate(UpdateTemplates::errorTip, GetBackgroundDialog());
    m_onLog = Log::received().add([this](const LogEntry& entry) { ProcessExceptionReport(entry); });
}

void GameUpdateManager::DestroyBackgroundDialog() {
    // CreateBackgroundDialog calls this even when nothing is up; the pointers are then null and
    // the id is 0.
    EngineObject::Destroy(std::exchange(m_gameUpdatebackgroundDialog, nullptr).get());
    EngineObject::Destroy(std::exchange(m_gameEntryErrorTip, nullptr).get());
    Log::received().remove(std::exchange(m_onLog, 0));
}

void GameUpdateManager::OnSetStatus(std::string status) {
    m_currentStatus = std::move(status);
    RefreshStatusText();
}

void GameUpdateManager::OnSetProgress(std::string progress) {
    m_currentProgress = std::move(progress);
    RefreshStatusText();
}

void GameUpdateManager::OnSetMessage(std::string message) {
    m_currentMessage = std::move(message);
    RefreshStatusText();
}

void GameUpdateManager::RefreshStatusText() {
    if (!m_gameUpdatebackgroundDialog) return;
    // Status "Checking" and progress "3/10" give two lines. A message hides both without changing
    // them, so they come back when it is emptied.
    const std::string status =
        m_currentProgress.empty() ? m_currentStatus : m_currentStatus + '\n' + m_currentProgress;
    KZOmbraHelper::RequireChildComponent<UI::Text>(*m_gameUpdatebackgroundDialog, "InitTip/Txt_InitTip")
        ->setText(m_currentMessage.empty() ? status : m_currentMessage);
}

void GameUpdateManager::ProcessExceptionReport(const LogEntry& entry) {
    if (entry.type != LogType::Warning && entry.type != LogType::Log && KZOmbraHelper::PreprocessLog(entry))
        SetErrorTip(fmt::format("[error] {}:\n{}", entry.text, entry.stackTrace));
}

void GameUpdateManager::SetErrorTip(std::string_view msg) {
    // Without a tip or the console setting the text is dropped, not kept for later.
    if (m_gameEntryErrorTip && ProgramUpdate::startConfig().CreateConsole)
        KZOmbraHelper::RequireChildComponent<UI::Text>(*m_gameEntryErrorTip, "TipText")->setText(msg);
}

// ---- The carrier's network

bool GameUpdateManager::NeedConfirmWirelessDownloading(bool& canDownload) const {
    // While nothing is decided, canDownload is true, and the return value tells whether to ask
    // first, which is so only on the carrier's network. Once there is an answer it is passed on,
    // and this returns false.
    canDownload = m_wirelessDownloadingConfirmed.value_or(true);
    return !m_wirelessDownloadingConfirmed &&
           Engine::current().application.internetReachability == NetworkReachability::CarrierData;
}

Routine GameUpdateManager::ConfirmWirelessDownloading(ReturnTuple<bool>& result) {
    return ConfirmWirelessDownloadingEx(GetString("confirm download via wireless network"),
                                        MessageBoxType::OK, result);
}

Routine GameUpdateManager::ConfirmWirelessDownloadingEx(std::string promptMsg, MessageBoxType type,
                                                        ReturnTuple<bool>& result) {
    // The call has already filled the result, so leaving here returns the earlier answer, or true
    // when no question is needed. The result is a reference and must live until the routine ends.
    if (!Instance().NeedConfirmWirelessDownloading(result.value_0)) co_return;
    UpdateMessageBox::Result answer;
    co_await UpdateMessageBox::Pop(promptMsg, type, &answer);
    result.value_0 = answer.value_0 == MessageBoxResult::YES || answer.value_0 == MessageBoxResult::OK;
    // Only consent is stored. A refusal leaves the optional empty, which is why the next download
    // asks again. The manager is fetched anew, as it may have been replaced during the wait.
    if (result.value_0) Instance().SetConfirmWirelessDownloadingResult(true);
}
