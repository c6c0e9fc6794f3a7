/*
 * Fetches one file for the native patcher on the calling thread and tells the patcher about it
 * through the function pointers it supplied, along with its own parameter. One way streams a
 * response straight into a replacement file, once; the other uses the resuming downloader for up
 * to three tries and then checks the digest. Both pass their progress through reportProgress,
 * where a false from the patcher cancels. Exceptions are turned into log lines, error callbacks
 * and a false result, and the stop token is handed to the request, the downloader and the digest
 * check.
 */
#include "update/resources/PatcherDownload.h"

#include "engine/Log.h"
#include "native/File.h"
#include "update/GameUpdateManager.h"
#include "update/UpdateWorker.h"
#include "update/VeskorLog.h"
#include "util/http/Response.h"

#include <filesystem>
#include <fmt/format.h>

using Downloader::FileDownloader;
using OmbraEngine::Log;

namespace PatcherSpace {

PatcherDownload::PatcherDownload(std::string url, std::string localPath, void* callbackParam,
                                 PatcherDownloadCallback callback, std::stop_token quit)
    : m_url(std::move(url)),
      m_localPath(std::move(localPath)),
      m_param(callbackParam),
      m_callback(callback),
      m_quit(std::move(quit)) {}

bool PatcherDownload::downloadFile(std::chrono::milliseconds timeout) {
    Log::info(fmt::format("downloadfile url:{}   path:{}", Http::withoutLogin(m_url), m_localPath));
    try {
        Http::Response response({.url = m_url, .wantsFile = true}, timeout, m_quit);
        OrvelMobile::FileReplacement file(m_localPath);
        std::int64_t size = 0;
        // An empty block marks the end of the body. Blocks are at most 64 KiB.
        for (std::string_view block; !(block = response.read(64 << 10)).empty();) {
            file.file().write(block, size);
            // The block is written at the old size, and the size grows within this call. Two full
            // blocks are written at 0 and 65536 and reported as 65536 and 131072. A cancel leaves
            // before finish().
            if (!reportProgress(response.contentLength(), size += std::ssize(block))) return false;
        }
        // Ahead of OnFileDone, so that the patcher does not hear of success if finishing throws.
        file.finish();
        Patcher_downloadFile_callOnFileDone(m_callback.OnFileDone, m_param);
        return true;
    } catch (const Http::WebException& failure) {
        // After a stop request the failure is neither logged nor reported, as the patcher is being
        // shut down.
        if (m_quit.stop_requested()) return false;
        // No code is given, because network failures go to OnNetError with their kind and HTTP
        // status instead of to OnRetError.
        reportFailure("WebException", failure);
        Patcher_downloadFile_callOnNetError(m_callback.OnNetError, m_param,
                                            static_cast<std::int32_t>(failure.failure), failure.status);
    } catch (const InvalidOperationException& failure) {
        reportFailure("InvalidOperationException", failure, PatcherDownloadCallback::ERR_CREATE_FILE);
    } catch (const std::exception& failure) {
        reportFailure("Exception", failure, PatcherDownloadCallback::ERR_UNKNOWN);
    }
    return false;
}

bool PatcherDownload::downloadFileResumable(const std::string& md5) {
    std::error_code missing;
    const auto size = static_cast<std::int64_t>(std::filesystem::file_size(m_localPath, missing));
    // The order matters. A file still in progress must not reach verify, which would reject the
    // partial data and delete it, leaving nothing to resume. The digest is also the costliest
    // test, so it comes last.
    if (!missing && !FileDownloader::IsFileInProgress(m_localPath) && verify(md5)) {
        // A file that is already right gives the same start and done calls as a download, with its
        // size on disk as the total, and needs no network.
        Patcher_downloadFile_callOnFileStart(m_callback.OnFileStart, m_param, size);
        Patcher_downloadFile_callOnFileDone(m_callback.OnFileDone, m_param);
        return true;
    }

    using enum RownloadFileResumableOnceRet;
    const std::string name = std::filesystem::path(m_localPath).filename();
    RownloadFileResumableOnceRet result = Retry;
    // Only Retry goes round again. If two tries fail on the network and the third succeeds, retry
    // runs through 0, 1 and 2 and the result is OK; a cancelled try gives Fail and ends the loop
    // at once.
    for (int retry = 0; retry < 3 && result == Retry && !m_quit.stop_requested(); ++retry) {
        Log::info(fmt::format("download url: {}    retry:{}", Http::withoutLogin(m_url), retry));
        VK::Veskor::LogStepLogReport(VeskorLog::STEP_PATCH_DOWNLOAD_BEGIN, name);
        // Fresh for each try, so that the sizes, address and status logged below belong to that
        // try alone.
        ProgramUpdateHelper::Report report;
        const auto start = std::chrono::system_clock::now();
        result = downloadFileResumableOnce(report);
        VeskorLog::LogGameUpdate(m_url, report.totalSize, report.downloadedSize, start,
                                 std::chrono::system_clock::now(), result == OK, report.ipAddress,
                                 result == OK ? "" : std::to_string(report.httpStatusCode));
        VK::Veskor::LogStepLogReport(VeskorLog::STEP_PATCH_DOWNLOAD_END, name,
                                     result == OK ? "success" : "failed");
    }
    if (result != OK) return false;
    // The digest is checked after the loop, so a mismatch is not downloaded again here: the call
    // returns false.
    if (verify(md5)) return true;
    // A stop can also end the check early, and that is not logged as a wrong digest.
    if (!m_quit.stop_requested()) Log::info("MD5 checked failed.");
    return false;
}

PatcherDownload::RownloadFileResumableOnceRet
PatcherDownload::downloadFileResumableOnce(ProgramUpdateHelper::Report& report) {
    using enum RownloadFileResumableOnceRet;
    FileDownloader downloader(m_quit);
    downloader.Timeout = std::chrono::seconds(10);
    // Cleared so that each try announces its own start and total size.
    bool isCanceled = m_hasStarted = false;
    downloader.ProgressChanged.add([&](const Downloader::DownloadEventArgs& now) {
        // Once set, the flag stays set, even if a later progress call returns true.
        isCanceled |= !reportProgress(now.TotalFileSize, now.CurrentFileSize);
        if (isCanceled) downloader.Cancel();
    });
    downloader.DownloadComplete.add(
        [&] { Patcher_downloadFile_callOnFileDone(m_callback.OnFileDone, m_param); });
    try {
        // A download that returns false, or that completes after a cancel, becomes Fail, which is
        // not tried again.
        return downloader.Download(m_url, m_localPath, report) && !isCanceled ? OK : Fail;
    } catch (const Http::WebException& failure) {
        reportFailure("WebException", failure);
        report.httpStatusCode = failure.status;
        // Right after a return from the background the network is not to blame.
        const auto isJustResumed = std::make_shared<std::atomic<bool>>(false);
        // The flag is shared because a stop may end the wait before the lambda has run, and this
        // frame could be gone when it does. It then reads as false.
        UpdateWorker::runOnMainThread([=] { *isJustResumed = GameUpdateManager::IsProcessJustResumed(); },
                                      m_quit);
        // The patcher is spared the network error, but the try still counts as one of the three.
        if (*isJustResumed)
            Log::info("downloadFileResumable retry because IsProcessJustResumed");
        else
            Patcher_downloadFile_callOnNetError(m_callback.OnNetError, m_param,
                                                static_cast<std::int32_t>(failure.failure), failure.status);
    } catch (const OrvelMobile::AccessDenied& failure) {
        reportFailure("UnauthorizedAccessException", failure, PatcherDownloadCallback::ERR_CREATE_FILE);
    } catch (const ArgumentException& failure) {
        reportFailure("UnauthorizedAccessException", failure, PatcherDownloadCallback::ERR_CREATE_FILE);
    } catch (const std::exception& failure) {
        reportFailure("Exception", failure, PatcherDownloadCallback::ERR_UNKNOWN);
    }
    // Each exception caught above ends here, local file errors included, so they too are tried
    // again while tries remain.
    return Retry;
}

bool PatcherDownload::verify(const std::string& md5) const {
    // Told first, because reading a large file for its digest can take a while.
    Patcher_downloadFile_callOnVerifyStart(m_callback.OnVerifyStart, m_param);
    return ProgramUpdateHelper::VerifyFileMd5(m_localPath, md5, m_quit);
}

bool PatcherDownload::reportProgress(std::int64_t totalSize, std::int64_t finishedSize) {
    // The exchange returns the old value, so the start is announced once, ahead of the first
    // progress. For a total of 1000 with 200 and then 500 received, the patcher hears start 1000,
    // progress 200, progress 500.
    if (!std::exchange(m_hasStarted, true))
        Patcher_downloadFile_callOnFileStart(m_callback.OnFileStart, m_param, totalSize);
    return Patcher_downloadFile_callOnProgressChange(m_callback.OnProgressChange, m_param, finishedSize);
}

void PatcherDownload::reportFailure(const char* kind, const std::exception& failure,
                                    std::optional<PatcherDownloadCallback::Error_code> code) const {
    Log::warning(
        fmt::format("{} occurs when downloading {}: {}", kind, Http::withoutLogin(m_url), failure.what()));
    // Without a code this only logs, and the caller makes the fitting callback itself.
    if (code) Patcher_downloadFile_callOnRetError(m_callback.OnRetError, m_param, *code);
}

} // namespace PatcherSpace
