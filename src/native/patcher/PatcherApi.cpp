#include "native/patcher/PatcherApi.h"

#include "native/NativeLog.h"
#include "native/patcher/PatcherStage.h"
#include "util/Utf8.h"

#include <mutex>

using OrvelMobile::PatcherSettings;
using OrvelMobile::PatcherStage;
using OrvelMobile::ResourceFolder;

namespace {

std::mutex patcherMutex; // guards the next two
std::optional<PatcherSettings> patcherSettings;
PatcherHost patcherHost{};
OrvelMobile::PatcherStatus patcherStatus;

template <class Value> Value copyUnderLock(const Value& value) {
    const std::lock_guard lock(patcherMutex);
    return value;
}

template <class Value> void setUnderLock(Value& place, std::type_identity_t<Value> value) {
    const std::lock_guard lock(patcherMutex);
    place = std::move(value);
}

std::string textFromHost(const char16_t* text) { return text ? utf8::fromUtf16(text) : ""; }

std::int32_t runStage(const std::function<PatcherResult(PatcherStage&)>& run) {
    const PatcherHost host = copyUnderLock(patcherHost);
    PatcherResult result = Patcher_Fail;
    try {
        const auto settings = copyUnderLock(patcherSettings);
        if (!settings) throw InvalidOperationException("the patcher has no configuration");
        PatcherStage stage(*settings, host, patcherStatus);
        result = run(stage);
    } catch (const PatcherStage::Canceled&) {
        result = Patcher_Cancel;
    } catch (const std::exception& failure) {
        if (host.setErrorText) host.setErrorText(failure.what());
    }
    patcherStatus.stage = PatcherStage_None;
    return result;
}

} // namespace

void Patcher_init(const PatcherConfigRecord* config) {
    PatcherSettings settings{
        .minimumVersion = config->switchToPreview ? -1 : config->minimumVersion, // it is the other server's
        .base = {config->emptyBaseRes ? 0 : config->resBaseVersion, config->resBaseCanDowngrade},
        .resourcePath = textFromHost(config->resourcePath),
        .previewResourcePath = textFromHost(config->previewResourcePath),
        .cachePath = textFromHost(config->cachePath),
        .packprefix = textFromHost(config->packprefix),
        .packext = textFromHost(config->packext),
        .project = textFromHost(config->project),
        .versionList = textFromHost(config->newVersionFromDirInfo),
        .previewMode = config->previewMode};
    settings.texts.LoadText(textFromHost(config->stringTableContent));
    for (int i = 0; i < PatcherConfigRecord::MAX_ADDRESS_COUNT; ++i)
        if (std::string address = textFromHost(config->addressArray[i]); !address.empty())
            settings.addresses.push_back(std::move(address));
    setUnderLock(patcherSettings, std::move(settings));
    patcherStatus.isCanceled = false;
}

void Patcher_cancelOperation() { patcherStatus.isCanceled = true; }

void Patcher_release() {
    setUnderLock(patcherSettings, std::nullopt);
    patcherStatus.totalSize = 0;
    patcherStatus.localVersion = patcherStatus.serverVersion = -1;
}

std::int32_t Patcher_initresource() { return runStage(&PatcherStage::initResource); }
std::int32_t Patcher_autoupdate() { return runStage(&PatcherStage::autoUpdate); }
std::int32_t Patcher_fullcheck() { return runStage(&PatcherStage::fullCheck); }

std::int32_t Patcher_localupdate(const char16_t* localPackPath, double progressBegin, double progressEnd) {
    return runStage([&](PatcherStage& stage) {
        return stage.localUpdate(textFromHost(localPackPath), progressBegin, progressEnd);
    });
}

bool Patcher_isPreviewBaseResourceReady() {
    const auto settings = copyUnderLock(patcherSettings);
    return settings && ResourceFolder(settings->resourcePath).hasVersionFile();
}

std::int32_t Patcher_getUpdateStage() { return patcherStatus.stage; }
std::int64_t Patcher_getUpdateTotalSize() { return patcherStatus.totalSize; }
std::int32_t Patcher_getLocalVersion() { return patcherStatus.localVersion; }
std::int32_t Patcher_getServerVersion() { return patcherStatus.serverVersion; }

std::int32_t Patcher_loadLocalVersion() try {
    const auto settings = copyUnderLock(patcherSettings);
    const auto stored = settings ? settings->updatedFolder().readVersion() : std::nullopt;
    return stored ? stored->version : -1;
} catch (const std::exception& failure) {
    OrvelMobile::log(OrvelMobile::LogType::Warning, failure.what());
    return -1;
}

void Patcher_init_setTotalProgress(decltype(PatcherHost::setTotalProgress) function) {
    setUnderLock(patcherHost.setTotalProgress, function);
}
void Patcher_init_setCurrentProgress(decltype(PatcherHost::setCurrentProgress) function) {
    setUnderLock(patcherHost.setCurrentProgress, function);
}
void Patcher_init_setStatusText(decltype(PatcherHost::setStatusText) function) {
    setUnderLock(patcherHost.setStatusText, function);
}
void Patcher_init_setErrorText(decltype(PatcherHost::setErrorText) function) {
    setUnderLock(patcherHost.setErrorText, function);
}
void Patcher_init_forEachFile(decltype(PatcherHost::forEachFile) function) {
    setUnderLock(patcherHost.forEachFile, function);
}
void Patcher_init_deleteDirectory(decltype(PatcherHost::deleteDirectory) function) {
    setUnderLock(patcherHost.deleteDirectory, function);
}
void Patcher_init_downloadFile(decltype(PatcherHost::downloadFile) function) {
    setUnderLock(patcherHost.downloadFile, function);
}
void Patcher_init_downloadFileResumable(decltype(PatcherHost::downloadFileResumable) function) {
    setUnderLock(patcherHost.downloadFileResumable, function);
}
void Patcher_init_popMessageBox(decltype(PatcherHost::popMessageBox) function) {
    setUnderLock(patcherHost.popMessageBox, function);
}
void Patcher_init_needConfirmWirelessDownloading(
    decltype(PatcherHost::needConfirmWirelessDownloading) function) {
    setUnderLock(patcherHost.needConfirmWirelessDownloading, function);
}
void Patcher_init_setConfirmWirelessDownloadingResult(
    decltype(PatcherHost::setConfirmWirelessDownloadingResult) function) {
    setUnderLock(patcherHost.setConfirmWirelessDownloadingResult, function);
}
void Patcher_init_copyResBaseFiles(decltype(PatcherHost::copyResBaseFiles) function) {
    setUnderLock(patcherHost.copyResBaseFiles, function);
}

void Patcher_forEachFile_callCallback(PatcherFileVisitor pfunc, void* userdata, const char* filePath) {
    if (pfunc) pfunc(userdata, filePath);
}
void Patcher_downloadFile_callOnFileStart(decltype(PatcherDownloadCallback::OnFileStart) pfunc, void* param,
                                          std::int64_t totalSize) {
    if (pfunc) pfunc(param, totalSize);
}
void Patcher_downloadFile_callOnFileDone(decltype(PatcherDownloadCallback::OnFileDone) pfunc, void* param) {
    if (pfunc) pfunc(param);
}
bool Patcher_downloadFile_callOnProgressChange(decltype(PatcherDownloadCallback::OnProgressChange) pfunc,
                                               void* param, std::int64_t finishedSize) {
    return !pfunc || pfunc(param, finishedSize);
}
void Patcher_downloadFile_callOnVerifyStart(decltype(PatcherDownloadCallback::OnVerifyStart) pfunc,
                                            void* param) {
    if (pfunc) pfunc(param);
}
void Patcher_downloadFile_callOnRetError(decltype(PatcherDownloadCallback::OnRetError) pfunc, void* param,
                                         std::int32_t errorCode) {
    if (pfunc) pfunc(param, errorCode);
}
void Patcher_downloadFile_callOnNetError(decltype(PatcherDownloadCallback::OnNetError) pfunc, void* param,
                                         std::int32_t errorCode, std::int32_t internalErrCode) {
    if (pfunc) pfunc(param, errorCode, internalErrCode);
}
