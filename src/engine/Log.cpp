#include "engine/Log.h"

#include <atomic>
#include <cstdio>
#include <mutex>
#include <thread>
#include <vector>

namespace OmbraEngine {

namespace {

// Entries that nobody collects are dropped past this many: a worker may log while no frame runs.
constexpr std::size_t maxWaiting = 10000;

std::mutex waitingLock;
std::vector<LogEntry> waiting;
std::atomic<std::thread::id> mainThread;
bool delivering = false; // main thread only

void showOnStandardError(const LogEntry& entry) {
    static constexpr const char* names[] = {"error", "assert", "warning", "log", "exception"};
    std::fprintf(stderr, "[%s] %s\n", names[static_cast<int>(entry.type)], entry.text.c_str());
    if (!entry.stackTrace.empty()) std::fprintf(stderr, "%s\n", entry.stackTrace.c_str());
}

std::atomic<Log::Sink> currentSink{showOnStandardError};

void deliver(const LogEntry& entry) {
    delivering = true;
    Log::received().each([&](auto& callback) {
        try {
            callback(entry);
        } catch (const std::exception& failure) {
            currentSink.load()({LogType::Exception, failure.what(), "in a log callback"});
        }
    });
    delivering = false;
}

} // namespace

Signal<const LogEntry&>& Log::received() {
    static Signal<const LogEntry&> signal;
    return signal;
}

void Log::setSink(Sink sink) { currentSink = sink ? sink : showOnStandardError; }

void Log::exception(const std::exception& failure, std::string_view where) {
    write(LogType::Exception, failure.what(), where);
}

void Log::write(LogType type, std::string_view text, std::string_view stackTrace) {
    LogEntry entry{type, std::string(text), std::string(stackTrace)};
    currentSink.load()(entry);
    if (std::this_thread::get_id() == mainThread.load() && !delivering) {
        deliver(entry);
        return;
    }
    const std::lock_guard lock(waitingLock);
    if (waiting.size() < maxWaiting) waiting.push_back(std::move(entry));
}

void Log::deliverWaiting() {
    mainThread = std::this_thread::get_id();
    std::vector<LogEntry> entries;
    {
        const std::lock_guard lock(waitingLock);
        entries.swap(waiting);
    }
    for (const LogEntry& entry : entries) deliver(entry);
}

} // namespace OmbraEngine
