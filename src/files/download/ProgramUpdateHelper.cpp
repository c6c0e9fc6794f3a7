/*
 * Downloads a program pack with result codes in place of the commonest exceptions, verifies a
 * file's MD5 and formats sizes for display. Both forms of downloadFileResumable hand their own
 * call of FileDownloader::Download to one routine, which makes the folder, watches progress and
 * disk space, and maps the failures. URLs are stripped of their login before they are logged.
 */
#include "files/download/ProgramUpdateHelper.h"

#include "engine/Log.h"
#include "files/AFileWrapper.h"
#include "native/File.h"
#include "util/MD5Helper.h"
#include "util/StringUtility.h"
#include "util/http/Request.h"
#include "util/http/WebException.h"

#include <cmath>
#include <filesystem>
#include <fmt/ranges.h>
#include <unistd.h>
#include <utility>

using Downloader::FileDownloader;
using OmbraEngine::Log;

namespace ProgramUpdateHelper {
namespace {

using enum DownloadFileResumableRet;

// 10 * 1048576 = 10485760 bytes, which must stay free beyond the size of the pack.
constexpr std::int64_t spareBytes = 10 << 20;

bool makeFolder(const std::string& folder) try {
    // The returned bool is false for a folder that already exists, so only an exception counts as
    // failure.
    std::filesystem::create_directories(folder);
    return true;
} catch (const std::exception& failure) {
    Log::warning(failure.what());
    return false;
}

DownloadFileResumableRet download(std::string_view source, const std::string& localPath,
                                  const Progress& progress, std::stop_token quit, int& httpStatusCode,
                                  const std::function<bool(FileDownloader&)>& run) {
    const std::string folder = std::filesystem::path(localPath).parent_path();
    if (!makeFolder(folder)) return FAILED;

    FileDownloader downloader(std::move(quit));
    DownloadFileResumableRet result = SUCCESS;
    bool isFirst = true;
    downloader.ProgressChanged.add([&](const Downloader::DownloadEventArgs& now) {
        if (progress && !progress(now.TotalFileSize, now.CurrentFileSize)) result = FAILED;
        // The size is known only once the server has answered, hence the check at the first
        // progress event. With 110 MiB free, a pack of 101 MiB is refused, since 110 - 10 = 100 is
        // less than 101.
        if (std::exchange(isFirst, false) &&
            AFileWrapper::exp_af_GetDiskFreeSpace(folder) - spareBytes < now.TotalFileSize) {
            Log::warning("downloadFileResumable checkDiskFreeSpace no space");
            result = NOSPACE;
        }
        // A handler can't end the transfer by itself; result keeps the reason while Cancel makes
        // Download return.
        if (result != SUCCESS) downloader.Cancel();
    });

    Log::info(fmt::format("Start to download program pack {{{}}} to {}", source, localPath));
    try {
        // When the handler cancelled, result holds the reason. When quit did, Download returns
        // false with result still SUCCESS, and the end of the function makes that FAILED.
        if (run(downloader) || result != SUCCESS) return result;
    } catch (const Http::WebException& failure) {
        httpStatusCode = failure.status;
        Log::info("Download failed");
        Log::exception(failure);
    } catch (const ArgumentException&) {
        Log::info("Failed to create file");
    } catch (const OrvelMobile::AccessDenied&) {
        Log::info("Failed to create file");
    }
    return FAILED;
}

} // namespace

DownloadFileResumableRet downloadFileResumable(const std::string& url, const std::string& localPath,
                                               const Progress& progress, Report& report,
                                               std::stop_token quit) {
    // Cleared here as well, because a folder that can't be made ends the call before Download
    // would do it.
    report = {};
    return download(Http::withoutLogin(url), localPath, progress, std::move(quit), report.httpStatusCode,
                    [&](FileDownloader& downloader) { return downloader.Download(url, localPath, report); });
}

DownloadFileResumableRet downloadFileResumable(const std::vector<std::string>& urls,
                                               const std::string& localPath, const Progress& progress,
                                               std::stop_token quit) {
    int httpStatusCode = 0;
    std::vector<std::string> shown;
    for (const std::string& url : urls) shown.push_back(Http::withoutLogin(url));
    return download(fmt::to_string(fmt::join(shown, ", ")), localPath, progress, std::move(quit),
                    httpStatusCode,
                    [&](FileDownloader& downloader) { return downloader.Download(urls, localPath); });
}

bool VerifyFileMd5(const std::string& path, const std::string& md5, const std::stop_token& quit) try {
    // The expected digest is lowered first, so it may come in upper case.
    if (MD5Helper::CalcFileMD5(path, quit) == StringUtility::BetterToLower(md5)) return true;
    SafeDeleteFile(path);
    return false;
} catch (const IOException&) { // it may well be the right file
    return false;
}

// The result is ignored: a file that doesn't exist is no error.
void SafeDeleteFile(const std::string& path) { unlink(path.c_str()); }

std::string FormatFileSize(std::int64_t bytes) {
    constexpr const char* units[] = {"B", "KB", "MB", "GB"};
    auto amount = static_cast<double>(bytes);
    std::size_t unit = 0;
    // 1536 bytes become 1.50 KB. The last unit has no upper limit, so 2048 GB stay 2048.00 GB.
    for (; amount >= 1024 && unit + 1 < std::size(units); ++unit) amount /= 1024;
    // 1152 bytes are 1.125 KB: the rounding makes 112.5 into 113, hence 1.13, where formatting
    // alone would give 1.12.
    return fmt::format("{:.2f} {}", std::round(amount * 100) / 100, units[unit]); // a half goes up
}

} // namespace ProgramUpdateHelper
