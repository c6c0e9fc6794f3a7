/*
 * Runs downloads, unzipping and MD5 sums for scripts away from the main thread. Each Start makes a
 * job object, hands its work to FileJobs with a stop token and returns the job at once. When the
 * work returns or throws, a task queued through MainThreadTask calls the script's function with
 * the result and the error text. Both closures hold a Ref to the job, so it outlives a script that
 * drops it.
 */
#include "files/download/ScriptJobs.h"

#include "files/download/FileDownloader.h"
#include "files/download/FileJobs.h"
#include "host/lua/Callback.h"
#include "host/tasks/MainThreadTask.h"
#include "native/Zip.h"
#include "util/MD5Helper.h"

using LuaInterface::LuaRegistryRef;

constinit TypeInfo FileDownloaderForLua::Type{describe<FileDownloaderForLua, Object>("FileDownloaderForLua")};
constinit TypeInfo ExtractZipFileForLua::Type{describe<ExtractZipFileForLua, Object>("ExtractZipFileForLua")};
constinit TypeInfo FileMd5ForLua::Type{describe<FileMd5ForLua, Object>("FileMd5ForLua")};

template <class Work> void ScriptJob::start(LuaRegistryRef onFinish, Work work) {
    m_onFinish = std::move(onFinish);
    FileJobs::run([job = Ref<ScriptJob>(this), work = std::move(work)](const std::stop_token& quit) {
        // The result takes the type that the work returns and starts from its default value, which
        // is what the script gets beside the error text after an exception.
        decltype(work(quit)) result{};
        std::string error;
        try {
            result = work(quit);
        } catch (const std::exception& failure) {
            error = failure.what();
        }
        // A stop requested by now drops the outcome, so the script's function isn't called.
        if (quit.stop_requested()) return;
        MainThreadTask::RunAsync([job, result, error] {
            // Moved into a local so that the reference ends here, on the main thread, even if the
            // script keeps the job.
            const LuaRegistryRef callback = std::move(job->m_onFinish);
            LuaInterface::callBack(callback, result, error);
        });
    });
}

Ref<FileDownloaderForLua> FileDownloaderForLua::Start(std::string url, std::string destPath,
                                                      LuaRegistryRef onFinish) {
    return StartEx({std::move(url)}, std::move(destPath), std::move(onFinish));
}

Ref<FileDownloaderForLua> FileDownloaderForLua::StartEx(std::vector<std::string> urls, std::string destPath,
                                                        LuaRegistryRef onFinish) {
    const Ref<FileDownloaderForLua> job = make<FileDownloaderForLua>();
    job->start(std::move(onFinish), [=](const std::stop_token& quit) {
        Downloader::FileDownloader downloader(quit);
        // The sizes are two separate atomics, so a script that polls them may see a new finished
        // size beside an older total.
        downloader.ProgressChanged.add([&](const Downloader::DownloadEventArgs& progress) {
            job->m_finishedSize = progress.CurrentFileSize;
            job->m_totalSize = progress.TotalFileSize;
        });
        return downloader.Download(urls, destPath);
    });
    return job;
}

Ref<ExtractZipFileForLua> ExtractZipFileForLua::Start(std::string zipFilePath, std::string localDir,
                                                      LuaRegistryRef onFinish) {
    const Ref<ExtractZipFileForLua> job = make<ExtractZipFileForLua>();
    job->start(std::move(onFinish), [=](const std::stop_token& quit) {
        // A plain false carries no reason, so it becomes an exception, which start turns into the
        // error text.
        if (!OrvelMobile::exp_extractZipFile(zipFilePath, localDir, quit))
            throw std::runtime_error("exp_extractZipFile failed");
        return true;
    });
    return job;
}

Ref<FileMd5ForLua> FileMd5ForLua::Start(std::string filePath, LuaRegistryRef onFinish) {
    const Ref<FileMd5ForLua> job = make<FileMd5ForLua>();
    job->start(std::move(onFinish),
               [=](const std::stop_token& quit) { return MD5Helper::CalcFileMD5(filePath, quit); });
    return job;
}
