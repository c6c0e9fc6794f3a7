#pragma once

#include <cstddef>
#include <cstdint>

// The border between the host and the patcher, which brings the packages up to date as docs/updates.md says.
// One stage runs at a time, on a thread of the host; all the rest may be called on any thread meanwhile.
extern "C" {

enum PatcherResult : std::int32_t { Patcher_OK, Patcher_Fail, Patcher_Cancel, Patcher_Restart };
enum PatcherStageKind : std::int32_t {
    PatcherStage_None,
    PatcherStage_CheckLocalVersion,
    PatcherStage_CheckServerVersion,
    PatcherStage_Update, // downloading
    PatcherStage_Defrag  // applying
};
enum PatcherBox : std::int32_t { PatcherBox_None, PatcherBox_OK, PatcherBox_YesNo, PatcherBox_OKCancel };
enum PatcherAnswer : std::int32_t {
    PatcherAnswer_None,
    PatcherAnswer_OK,
    PatcherAnswer_Yes,
    PatcherAnswer_No,
    PatcherAnswer_Cancel
};

// Its pointers are not aligned: copy them out, and never bind a reference to one. The texts last for the
// call.
#pragma pack(push, 4)
struct PatcherConfigRecord {
    static constexpr int MAX_ADDRESS_COUNT = 8;

    std::int32_t minimumVersion; // -1: none
    std::int32_t resBaseVersion;
    bool emptyBaseRes, resBaseCanDowngrade;
    const char16_t *resBasePath, *resourcePath, *previewResourcePath, *cachePath;
    const char16_t* stringTableContent;
    const char16_t *packprefix, *packext, *project;
    const char16_t* addressArray[MAX_ADDRESS_COUNT];
    const char16_t* newVersionFromDirInfo;
    bool previewMode, switchToPreview, isEvaluation, isPrologue;
};
#pragma pack(pop)
static_assert(sizeof(PatcherConfigRecord) == 152 && offsetof(PatcherConfigRecord, resBaseCanDowngrade) == 9 &&
              offsetof(PatcherConfigRecord, resBasePath) == 12 &&
              offsetof(PatcherConfigRecord, addressArray) == 76 &&
              offsetof(PatcherConfigRecord, newVersionFromDirInfo) == 140 &&
              offsetof(PatcherConfigRecord, previewMode) == 148);

// What the patcher wants to hear of a download. Any of them may be null.
struct PatcherDownloadCallback {
    enum Error_code : std::int32_t { ERR_CREATE_FILE = 4, ERR_UNKNOWN = 7 };

    void (*OnFileStart)(void* param, std::int64_t totalSize);
    void (*OnFileDone)(void* param);
    bool (*OnProgressChange)(void* param, std::int64_t finishedSize); // false cancels
    void (*OnVerifyStart)(void* param);
    void (*OnRetError)(void* param, std::int32_t errorCode);
    void (*OnNetError)(void* param, std::int32_t errorCode, std::int32_t internalErrCode);
};
static_assert(sizeof(PatcherDownloadCallback) == 48);

void Patcher_init(const PatcherConfigRecord* config); // a stage that runs keeps the one that it began with
void Patcher_cancelOperation(); // also the stages that begin before the next Patcher_init
void Patcher_release();

// The stages. They throw nothing: the error text says why one has failed.
std::int32_t Patcher_initresource();
std::int32_t Patcher_autoupdate();
std::int32_t Patcher_localupdate(const char16_t* localPackPath, double progressBegin, double progressEnd);
std::int32_t Patcher_fullcheck();

bool Patcher_isPreviewBaseResourceReady();
std::int32_t Patcher_getUpdateStage();
std::int64_t Patcher_getUpdateTotalSize();

// Each is -1 where there is none: the version on the disk, the one that the last stage went by, the newest
// one.
std::int32_t Patcher_loadLocalVersion();
std::int32_t Patcher_getLocalVersion();
std::int32_t Patcher_getServerVersion();

// What the host does for the patcher, which calls it on the thread of the stage. Texts are UTF-8.
using PatcherFileVisitor = void (*)(void* userdata, const char* filePath);
struct PatcherHost {
    void (*setTotalProgress)(double fraction);
    void (*setCurrentProgress)(double fraction);
    void (*setStatusText)(const char* text);
    void (*setErrorText)(const char* text);
    void (*forEachFile)(const char* dir, void* userdata, PatcherFileVisitor pfunc);
    void (*deleteDirectory)(const char* dir);
    bool (*downloadFile)(const char* url, const char* localPath, std::int32_t timeout, void* callbackParam,
                         PatcherDownloadCallback callback);
    bool (*downloadFileResumable)(const char* url, const char* localPath, const char* md5,
                                  void* callbackParam, PatcherDownloadCallback callback);
    std::int32_t (*popMessageBox)(const char* message, std::int32_t type);
    bool (*needConfirmWirelessDownloading)(bool* canDownload);
    void (*setConfirmWirelessDownloadingResult)(bool canDownload);
    void (*copyResBaseFiles)();
};
void Patcher_init_setTotalProgress(decltype(PatcherHost::setTotalProgress) function);
void Patcher_init_setCurrentProgress(decltype(PatcherHost::setCurrentProgress) function);
void Patcher_init_setStatusText(decltype(PatcherHost::setStatusText) function);
void Patcher_init_setErrorText(decltype(PatcherHost::setErrorText) function);
void Patcher_init_forEachFile(decltype(PatcherHost::forEachFile) function);
void Patcher_init_deleteDirectory(decltype(PatcherHost::deleteDirectory) function);
void Patcher_init_downloadFile(decltype(PatcherHost::downloadFile) function);
void Patcher_init_downloadFileResumable(decltype(PatcherHost::downloadFileResumable) function);
void Patcher_init_popMessageBox(decltype(PatcherHost::popMessageBox) function);
void Patcher_init_needConfirmWirelessDownloading(
    decltype(PatcherHost::needConfirmWirelessDownloading) function);
void Patcher_init_setConfirmWirelessDownloadingResult(
    decltype(PatcherHost::setConfirmWirelessDownloadingResult) function);
void Patcher_init_copyResBaseFiles(decltype(PatcherHost::copyResBaseFiles) function);

// How the host calls what the patcher has handed it. A null function is passed over, and cancels nothing.
void Patcher_forEachFile_callCallback(PatcherFileVisitor pfunc, void* userdata, const char* filePath);
void Patcher_downloadFile_callOnFileStart(decltype(PatcherDownloadCallback::OnFileStart) pfunc, void* param,
                                          std::int64_t totalSize);
void Patcher_downloadFile_callOnFileDone(decltype(PatcherDownloadCallback::OnFileDone) pfunc, void* param);
bool Patcher_downloadFile_callOnProgressChange(decltype(PatcherDownloadCallback::OnProgressChange) pfunc,
                                               void* param, std::int64_t finishedSize);
void Patcher_downloadFile_callOnVerifyStart(decltype(PatcherDownloadCallback::OnVerifyStart) pfunc,
                                            void* param);
void Patcher_downloadFile_callOnRetError(decltype(PatcherDownloadCallback::OnRetError) pfunc, void* param,
                                         std::int32_t errorCode);
void Patcher_downloadFile_callOnNetError(decltype(PatcherDownloadCallback::OnNetError) pfunc, void* param,
                                         std::int32_t errorCode, std::int32_t internalErrCode);

} // extern "C"
