#pragma once

#include "native/patcher/PatcherApi.h"
#include "update/UpdateTypes.h"
#include "update/UpdateWorker.h"

#include <array>

namespace PatcherSpace {

// The host's side of the native patcher: it configures it, runs its stages on a thread, and does for it what
// needs the player or the network. Each game has its own, and a stop cancels the stage that runs.
class Patcher {
public:
    static Patcher& instance();
    static void ClearStaticState();
    Patcher();

    using VersionInfo = PatcherSpace::VersionInfo;
    enum class ErrorCode : std::int32_t { OK, Fail, Cancel, Restart };
    enum class UpdateStage : std::int32_t { None, CheckLocalVersion, CheckServerVersion, Update, Defrag };

    struct PatcherConfig {
        VersionInfo minimumVersion, resBaseVersion;
        bool emptyBaseRes, resBaseCanDowngrade;
        std::string resBasePath, resourcePath, previewResourcePath, cachePath;
        std::string stringTableContent;
        std::string packprefix, packext, project;
        std::array<std::string, PatcherConfigRecord::MAX_ADDRESS_COUNT> addressArray;
        std::string newVersionFromDirInfo;
        bool previewMode, switchToPreview, isEvaluation, isPrologue;
    };
    void Init(const PatcherConfig& config);

    // Each is false, and starts nothing, while a stage runs.
    using OnError = UpdateWorker::OnError;
    bool startInitResource(OnError exceptionHandler) {
        return startThread(Patcher_initresource, std::move(exceptionHandler));
    }
    bool startAutoUpdate(OnError exceptionHandler) {
        return startThread(Patcher_autoupdate, std::move(exceptionHandler));
    }
    bool startFullcheck(OnError exceptionHandler) {
        return startThread(Patcher_fullcheck, std::move(exceptionHandler));
    }
    bool startLocalUpdate(const std::string& localPackPath, OnError exceptionHandler);
    bool cancel();

    const UpdateWorker& worker() const { return m_worker; }
    bool isBusy() const { return m_worker.state().isBusy; }
    bool isSubThreadMode() const { return m_isSubThreadMode; } // a stage has been started
    ErrorCode getErrorCode() const { return ErrorCode{m_worker.state().result}; }
    double getTotalProgress() const { return m_worker.state().progress; }
    double getCurrentProgress() const { return m_worker.state().currentProgress; }
    std::string getStatusText() const { return m_worker.state().statusText; }
    std::string getErrorText() const { return m_worker.state().errorText; }

    UpdateStage getUpdateStage() const { return UpdateStage{Patcher_getUpdateStage()}; }
    std::int64_t getUpdateTotalSize() const { return Patcher_getUpdateTotalSize(); }
    bool isPreviewBaseResourceReady() const { return Patcher_isPreviewBaseResourceReady(); }
    VersionInfo loadLocalVersion() const { return {Patcher_loadLocalVersion()}; }
    VersionInfo getLocalVersion() const { return {Patcher_getLocalVersion()}; }
    VersionInfo getServerVersion() const { return {Patcher_getServerVersion()}; }

    // Who shows the patcher's boxes; empty: the update's own.
    using PopMessageBox = std::function<OmbraEngine::Routine(std::string, UpdateMessageBox::MessageBoxType,
                                                             UpdateMessageBox::Result*)>;
    static void OverrideMessageBoxImpl(PopMessageBox popMessageBox);

private:
    struct Callbacks;
    bool startThread(std::function<std::int32_t()> stage, OnError exceptionHandler);
    void Release();

    std::atomic<bool> m_isSubThreadMode = false;
    std::stop_source m_quit; // ends whatever the stage waits for
    UpdateWorker m_worker;
};

} // namespace PatcherSpace
