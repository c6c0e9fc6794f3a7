#pragma once

#include "files/download/ProgramUpdateHelper.h"
#include "native/patcher/PatcherApi.h"

#include <optional>

namespace PatcherSpace {

// A file that the native patcher has asked for. It is fetched on the caller's thread, and the callback hears
// how that goes. A failure is logged, reported and false; nothing is thrown.
class PatcherDownload {
public:
    PatcherDownload(std::string url, std::string localPath, void* callbackParam,
                    PatcherDownloadCallback callback, std::stop_token quit);

    bool downloadFile(std::chrono::milliseconds timeout); // once, from its beginning
    bool downloadFileResumable(const std::string& md5); // three tries; a file with another digest is deleted

private:
    enum class RownloadFileResumableOnceRet { OK, Fail, Retry }; // Fail: it was cancelled
    RownloadFileResumableOnceRet downloadFileResumableOnce(ProgramUpdateHelper::Report& report);
    bool verify(const std::string& md5) const;

    bool reportProgress(std::int64_t totalSize, std::int64_t finishedSize); // false cancels
    void reportFailure(const char* kind, const std::exception& failure,
                       std::optional<PatcherDownloadCallback::Error_code> code = {}) const;

    const std::string m_url, m_localPath;
    void* const m_param;
    const PatcherDownloadCallback m_callback;
    const std::stop_token m_quit;
    bool m_hasStarted = false; // this try
};

} // namespace PatcherSpace
