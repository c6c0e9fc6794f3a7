/*
 * Opens files on the calling thread or on one worker, and can note how long each took. Both ways
 * go through LoadFile, so failures and times are treated alike. The log has a lock because both
 * threads write to it.
 */
#include "assets/FileLoader.h"

#include "engine/Log.h"
#include "util/Exceptions.h"

#include <fmt/format.h>

#include <optional>

namespace AssetUtility::FileLoader {

namespace {

struct {
    std::mutex lock;
    bool enabled = false;
    std::string lines;
    double total = 0; // milliseconds
} openLog;

std::optional<ThreadPool> pool; // after the log: at the exit it ends first

// Makes the worker at the first need, and again after ClearStaticState() has ended it.
ThreadPool& worker() { return pool ? *pool : pool.emplace(OmbraEngine::Log::exception); }

void logOpened(const std::string& path, std::chrono::duration<double, std::milli> time) {
    const std::lock_guard lock(openLog.lock);
    if (!openLog.enabled) return;
    openLog.lines += fmt::format("{} @ {} ms\n", path, time.count());
    openLog.total += time.count();
}

} // namespace

// Each failure gives null. An IOException passes silently, while other exceptions are logged here
// with the path.
Stream LoadFile(const std::string& path, bool uncompressToCacheLayer) {
    try {
        const auto start = std::chrono::steady_clock::now();
        Stream stream =
            uncompressToCacheLayer ? AFileStream::OpenAsUncompressed(path) : AFileStream::Open(path);
        logOpened(path, std::chrono::steady_clock::now() - start);
        return stream;
    } catch (const IOException&) { // the caller says so
    } catch (const std::exception& failure) {
        OmbraEngine::Log::exception(failure, "while opening " + path);
    }
    return nullptr;
}

void AsyncLoadFile(std::string path, bool uncompressToCacheLayer, std::function<void(Stream)> onFinish) {
    // A file that can't be opened still calls onFinish, with null.
    worker().AddTask([path = std::move(path), uncompressToCacheLayer, onFinish = std::move(onFinish)] {
        onFinish(LoadFile(path, uncompressToCacheLayer));
    });
}

void SetThreadPriority(ThreadPool::Priority priority) { worker().SetThreadPriority(priority); }

void EnableLog(bool enabled) {
    const std::lock_guard lock(openLog.lock);
    openLog.enabled = enabled;
    // Switching off keeps the lines, so that GetLog() can still be asked afterwards.
    if (!enabled) return;
    openLog.lines.clear();
    openLog.total = 0;
}

std::string GetLog() {
    const std::lock_guard lock(openLog.lock);
    return fmt::format("=============iolog=============\n{}total time: {} ms\n", openLog.lines,
                       openLog.total);
}

void ClearStaticState() {
    // The worker goes first: a task still running could otherwise add a line after the log was
    // emptied.
    pool.reset();
    EnableLog(true); // which empties it
    EnableLog(false);
}

} // namespace AssetUtility::FileLoader
