#pragma once

#include "engine/Routine.h"

#include <mutex>
#include <string>
#include <thread>

// A thread of the update. It does one job at a time, and keeps how far that has come and what came of it. Its
// end cancels the job and waits for it. Only the main thread starts and stops it.
class UpdateWorker {
public:
    static constexpr int succeeded = 0, failed = 1; // in the error codes of all jobs

    struct State {
        double progress = 0, currentProgress = 0; // 0 to 1: of the whole job, and of the item it is at
        std::int64_t totalSize = 0, finishedSize = 0;
        std::string statusText, errorText;
        int result = succeeded;
        bool isBusy = false;
    };
    using Job = std::function<int(const std::stop_token& stop)>;
    using OnError =
        std::function<void(const std::exception&)>; // on the worker's thread; the result is `failed`
    static void logError(const std::exception& failure);

    bool start(Job job, OnError onError = logError); // false while it is busy
    void cancel() { m_thread.request_stop(); }
    void stop(); // cancels, and waits

    State state() const;
    template <class Value> void set(Value State::*member, std::type_identity_t<Value> value) {
        const std::lock_guard lock(m_mutex);
        m_state.*member = std::move(value);
    }

    // Has it shown in every frame, and twice more after the job has ended.
    OmbraEngine::Routine watch(std::function<void(const State&)> show) const;

    // For jobs: these wait until the main thread has done the work, or until the stop. The work must own what
    // it uses, and never begins after the stop.
    static void runOnMainThread(OmbraEngine::Routine work, const std::stop_token& stop);
    static void runOnMainThread(std::function<void()> work, const std::stop_token& stop);

private:
    mutable std::mutex m_mutex;
    State m_state;
    std::jthread m_thread;
};
