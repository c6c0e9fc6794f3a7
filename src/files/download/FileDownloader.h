#pragma once

#include "files/download/SharedSignal.h"

#include <atomic>
#include <chrono>
#include <stop_token>
#include <string>
#include <vector>

namespace Downloader {

struct DownloadEventArgs {
    std::int64_t TotalFileSize, CurrentFileSize; // both -1 at the end of a file whose size wasn't announced
    int PercentDone() const;
};

// How far a download has come, also when it fails.
struct DownloadReport {
    std::int64_t totalSize = 0;      // 0 when unknown
    std::int64_t downloadedSize = 0; // by this download, without what was there
    std::string ipAddress;
};

// Fetches a file on the caller's thread, and resumes what an earlier download has left. One that is cancelled
// or fails keeps its files for the next. A file that another download is writing is an IOException.
class FileDownloader : public std::enable_shared_from_this<FileDownloader> {
public:
    // A stop cancels this and every later download at once, however slow the server is.
    explicit FileDownloader(std::stop_token stop = {}) : m_stop(std::move(stop)) {}

    std::chrono::milliseconds Timeout{15000}; // for each response; 0: 100 seconds
    std::string Proxy;
    SharedSignal<const DownloadEventArgs&> ProgressChanged;
    SharedSignal<> DownloadComplete;

    // False when it was cancelled. Of a list, the first URL that works is taken; else the last one's failure.
    bool Download(const std::string& url, const std::string& file, DownloadReport& report);
    bool Download(const std::vector<std::string>& urls, const std::string& file);
    void Cancel() { m_canceled = true; } // before the next block is written

    // The same among the FileJobs, for a downloader that a shared_ptr owns. A failure is logged.
    void AsyncDownload(std::vector<std::string> urls, std::string file);

    static bool IsFileInProgress(const std::string& file);
    static std::string MakeFingerPrintFilePath(const std::string& file);

private:
    bool transfer(const std::string& url, const std::string& file, DownloadReport& report);
    bool isCanceled() const { return m_canceled || m_stop.stop_requested(); }

    std::stop_token m_stop;
    std::atomic<bool> m_canceled = false;
};

} // namespace Downloader
