#pragma once

#include "update/UIPanelUpdate.h"
#include "update/UpdateChooseBox.h"
#include "update/UpdateTypes.h"

// The program's update through the publisher's store. The store's kit on the Android side is called, and
// answers with messages to the node "ProgramUpdateWRM", each with an XML text.
class ProgramUpdateWRM final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    static ProgramUpdateWRM& Instance(); // with its node, until the game stops
    static void ClearStaticState();

    // These end only when they fail: otherwise the new program takes this one's place, or a box says why not.
    static OmbraEngine::Routine UpdateCoroutine(UIPanelUpdate& updatePanel,
                                                ProgramUpdate::Result& result); // asks first
    static OmbraEngine::Routine PopWRMCoroutine(UIPanelUpdate& updatePanel, ProgramUpdate::Result& result);

    // The calls. False when there is no Android side.
    static bool CheckNeedUpdate();
    static bool StartCommonUpdate(); // the game downloads
    static bool StartSaveUpdate();   // the store's application does

    // The answers. A malformed one is an exception.
    void OnCheckNeedUpdateInfo(std::string xml);
    void OnDownloadAppProgressChanged(std::string xml);
    void OnDownloadAppStateChanged(std::string xml);
    void OnDownloadWRMProgressChanged(std::string xml); // of the store's application itself
    void OnDownloadWRMStateChanged(std::string xml);

    // The kit's numbers.
    enum RJSelfUpdateUpdateInfo : std::int32_t {
        STATUS_OK = 0,
        STATUS_CHECKUPDATE_FAILURE,
        STATUS_CHECKUPDATE_RESPONSE_IS_NULL,
        UpdateMethod_NoUpdate = 0,
        UpdateMethod_Normal,
        UpdateMethod_ByPatch
    };
    enum RJAssistantDownloadTaskState : std::int32_t {
        DownloadSDKTaskState_WAITING = 1,
        DownloadSDKTaskState_DOWNLOADING,
        DownloadSDKTaskState_PAUSED,
        DownloadSDKTaskState_SUCCEED,
        DownloadSDKTaskState_FAILED,
        DownloadSDKTaskState_DELETE,
        ALREADY_INSTALLED = 0,
        UN_INSTALLED,
        LOWWER_VERSION_INSTALLED
    };
    enum RJSelfUpdateTaskState : std::int32_t {
        SelfUpdateSDKTaskState_SUCCESS = 100,
        SelfUpdateSDKTaskState_DOWNLOADING,
        SelfUpdateSDKTaskState_FAIURE,
        SelfUpdateSDKTaskState_GENINGNEWAPK
    };

private:
    struct UpdateInfo {
        std::int64_t newApkSize;
        std::string newFeature;
        std::int64_t patchSize;
        std::int32_t status;
        std::string updateDownloadUrl;
        std::int32_t updateMethod;
    };
    struct DownloadState {
        std::int32_t state, errorCode;
        std::string errorMsg;
    };
    struct Handlers {
        std::function<void(const UpdateInfo&)> checkNeedUpdateInfo;
        std::function<void(std::int64_t received, std::int64_t total)> appProgress, wrmProgress;
        std::function<void(const DownloadState&)> appState, wrmState;
    };
    struct Listening;

    static OmbraEngine::Routine CheckNeedUpdateCoroutine(double timeout, std::optional<UpdateInfo>& answer);
    static OmbraEngine::Routine ShowProgressCoroutine(UpdateChooseBox::WRMUpdateStyle style,
                                                      UIPanelUpdate& updatePanel);
    void CleanupCallbacks() { m_handlers = {}; }

    Handlers m_handlers;
};
