#include "update/program/ObbDownloader.h"

#include "files/download/ProgramUpdateHelper.h"
#include "update/GameUpdateManager.h"
#include "update/UpdateHelpers.h"
#include "update/UpdateMessageBox.h"
#include "update/VeskorLog.h"
#include "update/program/ObbHelper.h"

#include <filesystem>

using OmbraEngine::Routine;
using UpdateMessageBox::MessageBoxType;
using VK::Veskor::LogStepLogReport;

namespace ObbHelper {

Routine ObbDownloader::executeCoroutine(UIPanelUpdate& updatePanel) {
    for (;;) {
        ReturnTuple<DownloadObbErrorCode> result;
        co_await executeCoroutineOnce(updatePanel, result);
        if (result.value_0 == DownloadObbErrorCode::OK) co_return;
        co_await UpdateMessageBox::popText("obb download failed, will retry", MessageBoxType::OK);
    }
}

Routine ObbDownloader::executeCoroutineOnce(UIPanelUpdate& updatePanel,
                                            ReturnTuple<DownloadObbErrorCode>& result) {
    DeleteOldObbFile(GetObbTempDir(), false);
    std::vector<Wanted> files;
    std::int64_t total = 0;
    for (const std::size_t index : ListObbToDownload()) {
        const ObbFile& listed = ObbFileList()[index];
        const std::string name = GetObbLocalFileName(index);
        files.push_back({name, listed.md5, listed.size,
                         ProgramUpdate::MakeDownloadFullUrls("bin/obb/" + GetObbRemoteFileName(index)),
                         GetObbTempDir() + '/' + name, GetObbDir() + '/' + name});
        total += listed.size;
    }
    if (files.empty()) co_return;

    const std::string prompt =
        GameUpdateManager::GetString("need download obb with size {0}, confirm download via wireless network",
                                     {ProgramUpdate::FormatFileSize(total)});
    ReturnTuple<bool> confirmed; // there is no game without the files, whatever the answer
    co_await GameUpdateManager::ConfirmWirelessDownloadingEx(prompt, MessageBoxType::OK, confirmed);
    co_await ProgramUpdate::EnsureDiskSpaceWithExtraSpaceCoroutine(total);

    m_texts = GameUpdateManager::Instance().StringTable;
    m_worker.start(
        [this, files](const std::stop_token& stop) { return static_cast<int>(download(files, stop)); });
    const std::function show = [&](const UpdateWorker::State& now) {
        updatePanel.showStatus(now.statusText);
        updatePanel.showSizes(now.finishedSize, total);
    };
    co_await m_worker.watch(show);
    result.value_0 = DownloadObbErrorCode{m_worker.state().result};
}

ObbDownloader::DownloadObbErrorCode ObbDownloader::download(const std::vector<Wanted>& files,
                                                            const std::stop_token& stop) {
    using enum DownloadObbErrorCode;
    std::int64_t finished = 0;
    for (const Wanted& file : files) {
        LogStepLogReport(VeskorLog::STEP_OBB_FILE_EXISTS, file.name);
        const bool isThere = !Downloader::FileDownloader::IsFileInProgress(file.tempPath) &&
                             std::filesystem::exists(file.tempPath) && verify(file, stop);
        const DownloadObbErrorCode code = isThere ? OK : fetch(file, finished, stop);
        LogStepLogReport(VeskorLog::STEP_OBB_DOWNLOAD_END, file.name, code == OK ? "success" : "failed");
        if (code != OK) return code;
        m_worker.set(&UpdateWorker::State::finishedSize, finished += file.size);
        if (!verify(file, stop)) throw IOException(file.name + " doesn't have the md5 that is listed for it");
        std::filesystem::rename(file.tempPath, file.path);
    }
    return OK;
}

ObbDownloader::DownloadObbErrorCode ObbDownloader::fetch(const Wanted& file, std::int64_t finishedBefore,
                                                         const std::stop_token& stop) {
    using enum ProgramUpdateHelper::DownloadFileResumableRet;
    m_worker.set(&UpdateWorker::State::statusText, m_texts["downloading obb"]);
    LogStepLogReport(VeskorLog::STEP_OBB_DOWNLOAD_BEGIN, file.name);
    const auto progress = [&](std::int64_t, std::int64_t present) {
        m_worker.set(&UpdateWorker::State::finishedSize, finishedBefore + std::max<std::int64_t>(present, 0));
        return true;
    };
    auto result = FAILED;
    for (const std::string& url : file.urls) {
        ProgramUpdateHelper::Report report;
        const auto start = std::chrono::system_clock::now();
        result = ProgramUpdateHelper::downloadFileResumable(url, file.tempPath, progress, report, stop);
        const std::string error = result == SUCCESS   ? ""
                                  : result == NOSPACE ? "no space"
                                                      : std::to_string(report.httpStatusCode);
        VeskorLog::LogGameUpdate(url, report.totalSize, report.downloadedSize, start,
                                 std::chrono::system_clock::now(), result == SUCCESS, report.ipAddress,
                                 error);
        if (result == SUCCESS || stop.stop_requested()) break;
    }
    return result == SUCCESS   ? DownloadObbErrorCode::OK
           : result == NOSPACE ? DownloadObbErrorCode::NoSpace
                               : DownloadObbErrorCode::Fail;
}

bool ObbDownloader::verify(const Wanted& file, const std::stop_token& stop) {
    LogStepLogReport(VeskorLog::STEP_OBB_FILE_VERIFY, file.name);
    m_worker.set(&UpdateWorker::State::statusText, m_texts["verifying obb"]);
    return ProgramUpdateHelper::VerifyFileMd5(file.tempPath, file.md5, stop);
}

} // namespace ObbHelper
