#pragma once

#include "files/download/FileDownloader.h"

// The large downloads of the update, and their checks. All of it runs on the caller's thread.
namespace ProgramUpdateHelper {

enum class DownloadFileResumableRet { SUCCESS, FAILED, NOSPACE }; // a cancelled download has failed

using Progress = std::function<bool(std::int64_t totalSize, std::int64_t presentSize)>; // false cancels

struct Report : Downloader::DownloadReport {
    int httpStatusCode = 0; // of a refusal
};

// They make the file's folder, and want room for the whole file and 10 MiB more. Failures of the net, of the
// URL and of access are logged; other failures of the disk are exceptions. `quit` cancels at once.
DownloadFileResumableRet downloadFileResumable(const std::string& url, const std::string& localPath,
                                               const Progress& progress, Report& report,
                                               std::stop_token quit = {});
DownloadFileResumableRet downloadFileResumable(const std::vector<std::string>& urls,
                                               const std::string& localPath, const Progress& progress,
                                               std::stop_token quit = {});

// Deletes a file with another digest. After `quit` it is false, and the file stays.
bool VerifyFileMd5(const std::string& path, const std::string& md5, const std::stop_token& quit = {});
void SafeDeleteFile(const std::string& path); // whatever comes of it

std::string FormatFileSize(std::int64_t bytes); // "1.50 KB"

} // namespace ProgramUpdateHelper
