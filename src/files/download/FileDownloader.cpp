/*
 * Moves a file from a DownloadData to the disk block by block and reports progress to listeners.
 * Download for a single URL resets the state, runs the transfer and sorts its failures; the form
 * for a list tries its URLs in turn, and AsyncDownload runs that form as a file job. A
 * cancellation comes from Cancel or from the stop token.
 */
#include "files/download/FileDownloader.h"

#include "files/download/DownloadData.h"
#include "files/download/FileJobs.h"
#include "util/Numbers.h"

#include <algorithm>
#include <filesystem>
#include <fmt/format.h>

namespace Downloader {

using namespace std::chrono_literals;

int DownloadEventArgs::PercentDone() const {
    // 50 of 200 bytes give 25. At the end of a file of unannounced size, -1 / -1 gives 100.
    return toInteger<int>(static_cast<double>(CurrentFileSize) / static_cast<double>(TotalFileSize) * 100);
}

bool FileDownloader::Download(const std::string& url, const std::string& file, DownloadReport& report) {
    // A Cancel from before this call has no effect, whereas a requested stop lasts.
    m_canceled = false;
    report = {};
    try {
        if (!transfer(url, file, report)) return false;
        DownloadComplete();
        return true;
    } catch (const Http::UriFormatException&) {
        throw ArgumentException(
            fmt::format("Could not parse the URL \"{}\" - it's either malformed or is an unknown protocol.",
                        Http::withoutLogin(url)));
    } catch (const HostException&) {
        // A stop can break off a wait for the server with an exception, which then counts as a
        // cancellation.
        if (m_stop.stop_requested()) return false;
        throw;
    }
}

bool FileDownloader::transfer(const std::string& url, const std::string& file, DownloadReport& report) {
    DownloadData data({.url = url, .proxy = Proxy}, file, Timeout > 0ms ? Timeout : 100s, m_stop);
    const std::int64_t size = data.FileSize();
    report = {std::max<std::int64_t>(size, 0), 0, data.IPAddress()};
    for (std::string_view block; !(block = data.readBlock()).empty();) {
        if (isCanceled()) return false;
        data.append(block);
        report.downloadedSize += std::ssize(block);
        if (size >= 0) ProgressChanged({size, data.position()});
        // The first check catches a cancellation during the wait for the block, this one a
        // listener that has just cancelled.
        if (isCanceled()) return false;
    }
    // Raised even if no block came, as for a file that was already whole.
    ProgressChanged({size, size});
    data.CleanOnFinish();
    return true;
}

bool FileDownloader::Download(const std::vector<std::string>& urls, const std::string& file) {
    for (const std::string& url : urls) {
        try {
            DownloadReport report;
            // A cancelled download returns false here and ends the loop; only an exception leads
            // to the next URL.
            return Download(url, file, report);
        } catch (const std::exception&) {
            // Comparing addresses finds the last entry even if the same URL is listed twice.
            if (&url == &urls.back()) throw;
        }
    }
    throw ArgumentException("Url list empty.");
}

void FileDownloader::AsyncDownload(std::vector<std::string> urls, std::string file) {
    // The job shares ownership, so the downloader lives until the job ends.
    FileJobs::run(
        [self = shared_from_this(), urls = std::move(urls), file = std::move(file)](std::stop_token quit) {
            self->m_stop = std::move(quit);
            self->Download(urls, file);
        });
}

bool FileDownloader::IsFileInProgress(const std::string& file) {
    std::error_code none;
    return std::filesystem::is_regular_file(MakeFingerPrintFilePath(file), none);
}

std::string FileDownloader::MakeFingerPrintFilePath(const std::string& file) {
    return DownloadData::fingerPrintPath(file);
}

} // namespace Downloader
