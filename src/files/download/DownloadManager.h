#pragma once

#include "files/download/SharedSignal.h"

#include <deque>
#include <optional>
#include <string>
#include <thread>
#include <vector>

namespace Downloader {

enum class DownloadTaskStatus { Paused, Waiting, Downloading, Finished, Failed };
enum class DownloadTaskErrorCode { Success, NetworkError, IOError, Md5Dismatch };

struct DownloadTaskInfo {
    std::string md5, url, localPath;
    DownloadTaskStatus status = DownloadTaskStatus::Paused;
    std::int64_t totalSize = 0, finishedSize = 0;
};

struct DownloadTaskErrorInfo {
    DownloadTaskErrorCode errorCode = DownloadTaskErrorCode::Success;
    int innerErrorCode = 0; // of a network error, its Http::Failure
    std::string errorMessage;
};

// Fetches files into one folder, one after the other, on a thread that lasts while there is work. A file is
// known by its MD5 in lower case, and named after it. Any thread may use the manager.
class DownloadManager {
public:
    explicit DownloadManager(std::string rootDir) : m_rootDir(std::move(rootDir)) {}
    ~DownloadManager() { Dispose(); } // cancels the transfer

    SharedSignal<const DownloadTaskInfo&> TaskEndEvent; // finished or failed; on the manager's thread

    DownloadTaskInfo AddTask(const std::string& md5,
                             const std::string& url); // one that exists stays as it is
    bool StartTask(const std::string& md5);           // if paused or failed
    bool PauseTask(const std::string& md5);           // if waiting or downloading
    bool RemoveTask(const std::string& md5);
    void Dispose(); // removes all

    std::optional<DownloadTaskInfo> FindTask(const std::string& md5) const;
    std::optional<DownloadTaskErrorInfo> GetTaskErrorInfo(const std::string& md5) const; // if failed
    std::vector<DownloadTaskInfo> Tasks() const;

    // Empty, and 0, for a file that can't be read.
    static std::string CalcFileMd5(const std::string& path) { return CalcFileMd5AndSize(path).first; }
    static std::pair<std::string, std::int64_t> CalcFileMd5AndSize(const std::string& path);

private:
    struct Task : DownloadTaskInfo {
        DownloadTaskErrorInfo error;
    };

    std::shared_ptr<Task> find(const std::string& md5) const; // these two under the lock
    bool pause(const std::shared_ptr<Task>& task);

    void work(const std::stop_token& stop);
    std::shared_ptr<Task> takeNext();
    std::optional<DownloadTaskErrorInfo> carryOut(Task& task, const std::stop_token& stop); // none: cancelled
    bool fetch(Task& task, const std::stop_token& stop);
    bool keepIfRight(Task& task, const std::stop_token& stop);
    void end(const std::shared_ptr<Task>& task, DownloadTaskErrorInfo error);

    const std::string m_rootDir;
    mutable std::mutex m_lock;
    std::map<std::string, std::shared_ptr<Task>> m_tasks;
    std::deque<std::shared_ptr<Task>> m_queue;
    bool m_isWorking = false;
    std::jthread m_worker; // the last member: it uses all others
};

} // namespace Downloader
