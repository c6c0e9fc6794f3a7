/*
 * Keeps download tasks in a table by digest and works off a queue of them on one background
 * thread. StartTask queues a task and starts the worker if none is running. The worker takes the
 * front task, checks or fetches its file, records the outcome and raises TaskEndEvent. m_lock
 * guards the table, the queue and the changing fields of the tasks, while hashing and transfers
 * run without it. A pause reaches a running transfer through the task's status, which the progress
 * handler looks at.
 */
#include "files/download/DownloadManager.h"

#include "engine/Log.h"
#include "files/download/FileDownloader.h"
#include "native/File.h"
#include "util/MD5Helper.h"
#include "util/http/WebException.h"

#include <filesystem>

namespace fs = std::filesystem;

namespace Downloader {

using enum DownloadTaskStatus;
using enum DownloadTaskErrorCode;

namespace {
bool isWanted(const DownloadTaskInfo& task) { return task.status == Waiting || task.status == Downloading; }
} // namespace

DownloadTaskInfo DownloadManager::AddTask(const std::string& md5, const std::string& url) {
    // The digest becomes the file's name in m_rootDir, and a slash would make it lead into another
    // folder.
    if (md5.find('/') != md5.npos) throw ArgumentException("a digest is no path: " + md5);
    const std::lock_guard guard(m_lock);
    // A new digest gets a null entry here, which the next line fills. For a known one the URL
    // passed in is ignored.
    std::shared_ptr<Task>& task = m_tasks[md5];
    if (!task) task = std::make_shared<Task>(Task{{md5, url, fs::path(m_rootDir) / md5}});
    return *task;
}

bool DownloadManager::StartTask(const std::string& md5) {
    const std::lock_guard guard(m_lock);
    const std::shared_ptr<Task> task = find(md5);
    if (!task || (task->status != Paused && task->status != Failed)) return false;
    // The assignment joins the previous thread while the lock is held. That can't block for long:
    // with m_isWorking false, that thread has left takeNext for the last time and needs the lock
    // no more. The new one waits in takeNext until the task below is queued.
    if (!m_isWorking) m_worker = std::jthread([this](const std::stop_token& stop) { work(stop); });
    m_isWorking = true;
    task->status = Waiting;
    m_queue.push_back(task);
    return true;
}

bool DownloadManager::PauseTask(const std::string& md5) {
    const std::lock_guard guard(m_lock);
    return pause(find(md5));
}

bool DownloadManager::RemoveTask(const std::string& md5) {
    const std::lock_guard guard(m_lock);
    // The pause tells the worker to give up. Erasing alone wouldn't, since the worker has its own
    // share of the task. The file on the disk is left alone.
    pause(find(md5));
    return m_tasks.erase(md5) > 0;
}

void DownloadManager::Dispose() {
    const std::lock_guard guard(m_lock);
    m_queue.clear();
    for (const auto& [md5, task] : m_tasks) pause(task);
    m_tasks.clear();
}

std::optional<DownloadTaskInfo> DownloadManager::FindTask(const std::string& md5) const {
    const std::lock_guard guard(m_lock);
    if (const std::shared_ptr<Task> task = find(md5)) return *task;
    return {};
}

std::optional<DownloadTaskErrorInfo> DownloadManager::GetTaskErrorInfo(const std::string& md5) const {
    const std::lock_guard guard(m_lock);
    // An error stays in the task when it is started again, so the status decides whether it still
    // holds.
    if (const std::shared_ptr<Task> task = find(md5); task && task->status == Failed) return task->error;
    return {};
}

std::vector<DownloadTaskInfo> DownloadManager::Tasks() const {
    const std::lock_guard guard(m_lock);
    std::vector<DownloadTaskInfo> all;
    for (const auto& [md5, task] : m_tasks) all.push_back(*task);
    return all;
}

std::pair<std::string, std::int64_t> DownloadManager::CalcFileMd5AndSize(const std::string& path) try {
    return {MD5Helper::CalcFileMD5(path), OrvelMobile::File(path).size()};
} catch (const IOException&) {
    return {};
}

std::shared_ptr<DownloadManager::Task> DownloadManager::find(const std::string& md5) const {
    const auto found = m_tasks.find(md5);
    return found == m_tasks.end() ? nullptr : found->second;
}

bool DownloadManager::pause(const std::shared_ptr<Task>& task) {
    if (!task || !isWanted(*task)) return false;
    task->status = Paused;
    // A task that is being transferred has already left the queue; for it, the new status is what
    // counts.
    std::erase(m_queue, task);
    return true;
}

// ---- The worker. A task's digest, URL and path never change, so it reads them without the lock.

void DownloadManager::work(const std::stop_token& stop) {
    // No outcome means that the transfer was cancelled. The status then stays as the pausing or
    // restarting caller has set it, and no event is raised.
    while (const std::shared_ptr<Task> task = takeNext())
        if (const auto outcome = carryOut(*task, stop); outcome && !stop.stop_requested())
            end(task, *outcome);
}

std::shared_ptr<DownloadManager::Task> DownloadManager::takeNext() {
    const std::lock_guard guard(m_lock);
    m_isWorking = !m_queue.empty(); // under one lock, or a task started in between would wait for ever
    if (!m_isWorking) return nullptr;
    const std::shared_ptr<Task> task = m_queue.front();
    m_queue.pop_front();
    task->status = Downloading;
    return task;
}

std::optional<DownloadTaskErrorInfo> DownloadManager::carryOut(Task& task, const std::stop_token& stop) {
    using Outcome = DownloadTaskErrorInfo;
    try {
        // A file without a fingerprint beside it may be complete. If its digest is right, nothing
        // is fetched; if not, keepIfRight has deleted it and the fetch starts from nothing. A
        // partial file isn't hashed but resumed.
        if (fs::exists(task.localPath) && !FileDownloader::IsFileInProgress(task.localPath) &&
            keepIfRight(task, stop))
            return Outcome{Success};
        if (!fetch(task, stop)) return std::nullopt;
        return Outcome{keepIfRight(task, stop) ? Success : Md5Dismatch};
    } catch (const Http::WebException& failure) {
        return Outcome{NetworkError, static_cast<int>(failure.failure), std::string(failure.message())};
    } catch (const ArgumentException& failure) { // a bad URL, or a server that answers only once
        return Outcome{NetworkError, 0, std::string(failure.message())};
    } catch (const std::exception& failure) {
        return Outcome{IOError, 0, failure.what()};
    }
}

bool DownloadManager::fetch(Task& task, const std::stop_token& stop) {
    FileDownloader downloader(stop);
    bool isCanceled = false;
    downloader.ProgressChanged.add([&](const DownloadEventArgs& progress) {
        const std::lock_guard guard(m_lock);
        // A task that was paused and started again between two events is Waiting, hence still
        // wanted, and its transfer simply goes on.
        isCanceled = !isWanted(task);
        if (isCanceled) return downloader.Cancel();
        task.totalSize = progress.TotalFileSize;
        task.finishedSize = progress.CurrentFileSize;
    });
    fs::create_directories(m_rootDir);
    DownloadReport report;
    // Download doesn't look for a cancellation after its last progress event, so a pause seen
    // there shows in isCanceled alone. The complete file stays, and the next start finds it.
    return downloader.Download(task.url, task.localPath, report) && !isCanceled;
}

bool DownloadManager::keepIfRight(Task& task, const std::stop_token& stop) {
    if (MD5Helper::CalcFileMD5(task.localPath, stop) != task.md5) {
        // Without this, the next start would find the same wrong file again.
        OrvelMobile::deleteFile(task.localPath);
        return false;
    }
    const std::int64_t size = OrvelMobile::File(task.localPath).size();
    const std::lock_guard guard(m_lock);
    // The real size takes the place of the progress values, which are -1 when the server announced
    // none.
    task.totalSize = task.finishedSize = size;
    return true;
}

void DownloadManager::end(const std::shared_ptr<Task>& task, DownloadTaskErrorInfo error) {
    std::unique_lock guard(m_lock);
    std::erase(m_queue, task); // it may have been paused and started again meanwhile
    task->status = error.errorCode == Success ? Finished : Failed;
    task->error = std::move(error);
    // Handlers get a copy and run without the lock, so they can call the manager, for example to
    // start another task, without blocking on m_lock.
    const DownloadTaskInfo ended = *task;
    guard.unlock();
    OmbraEngine::guarded("at the end of a download", [&] { TaskEndEvent(ended); });
}

} // namespace Downloader
