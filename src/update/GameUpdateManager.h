#pragma once

#include "engine/Log.h"
#include "engine/Routine.h"
#include "engine/SceneNode.h"
#include "native/StringTable.h"
#include "update/UpdateTypes.h"

// What the steps of the update share: its texts, the background with the status line, and what the player has
// decided. Each game has its own; only the main thread uses it.
class GameUpdateManager {
public:
    static GameUpdateManager& Instance();
    static void ClearStaticState();
    GameUpdateManager();

    // Whoever shows how the update goes.
    enum class UpdateViewEventType {
        Init,
        Refresh,
        StageStart,
        StageFinish,
        AllFinish,
        DirRefreshStart,
        DirRefreshFinish
    };
    struct IUpdateView {
        virtual ~IUpdateView() = default;
        virtual void OnUIEvent(UpdateViewEventType event) = 0;
        virtual OmbraEngine::Routine PopMessageBox(std::string message, UpdateMessageBox::MessageBoxType type,
                                                   UpdateMessageBox::Result* result) = 0; // may be null
    };

    PatcherSpace::StringTable StringTable;
    static std::string GetString(std::string_view origin, std::initializer_list<std::string> arguments = {});

    PatcherSpace::VersionInfo MinimumResourceVersion;
    static bool IsProcessJustResumed();

    // The background stays after the update, until the scripts destroy it.
    void CreateBackgroundDialog();
    void DestroyBackgroundDialog();
    OmbraEngine::SceneNode* GetBackgroundDialog() const { return m_gameUpdatebackgroundDialog.get(); }

    void OnSetStatus(std::string status);
    void OnSetProgress(std::string progress);
    void OnSetMessage(std::string message); // stands in the place of both, until it is emptied

    // Errors are shown on it when the start-up file asks for a console.
    void ProcessExceptionReport(const OmbraEngine::LogEntry& entry);
    void SetErrorTip(std::string_view msg);

    // Downloads over the carrier's network. A confirmation lasts for the game; after a refusal the next one
    // asks again.
    bool NeedConfirmWirelessDownloading(bool& canDownload) const;
    void SetConfirmWirelessDownloadingResult(bool canDownload) {
        m_wirelessDownloadingConfirmed = canDownload;
    }
    static OmbraEngine::Routine ConfirmWirelessDownloading(ReturnTuple<bool>& result);
    static OmbraEngine::Routine ConfirmWirelessDownloadingEx(std::string promptMsg,
                                                             UpdateMessageBox::MessageBoxType type,
                                                             ReturnTuple<bool>& result);

private:
    void RefreshStatusText();

    std::string m_currentStatus, m_currentProgress, m_currentMessage;
    Weak<OmbraEngine::SceneNode> m_gameUpdatebackgroundDialog, m_gameEntryErrorTip;
    Signal<const OmbraEngine::LogEntry&>::Id m_onLog = 0;
    std::optional<bool> m_wirelessDownloadingConfirmed;
};
