/*
 * Runs one job at a time on its own thread, while other code follows it through copies of a shared
 * state. start resets the state and launches the thread, and watch shows a copy each frame. In the
 * other direction, a job hands work to the main thread through runOnMainThread, with a flag that a
 * stop request sets.
 */
#include "update/UpdateWorker.h"

#include "engine/Log.h"
#include "host/tasks/MainThreadTask.h"

using OmbraEngine::Routine;

void UpdateWorker::logError(const std::exception& failure) {
    OmbraEngine::Log::exception(failure, "in the update");
}

bool UpdateWorker::start(Job job, OnError onError) {
    {
        const std::lock_guard lock(m_mutex);
        if (m_state.isBusy) return false;
        // Only the status text survives from the job before.
        m_state = {.statusText = m_state.statusText, .isBusy = true};
    }
    m_thread =
        std::jthread([this, job = std::move(job), onError = std::move(onError)](const std::stop_token& stop) {
            try {
                set(&State::result, job(stop));
            } catch (const std::exception& failure) {
                set(&State::result, failed);
                set(&State::errorText, failure.what());
                // A failure after a stop request is kept in the state but not reported. isBusy
                // falls last, so whoever sees it false finds the result complete.
                if (onError && !stop.stop_requested()) onError(failure);
            }
            set(&State::isBusy, false);
        });
    return true;
}

// Replacing a running jthread requests its stop and joins it, so this blocks until the job
// returns.
void UpdateWorker::stop() { m_thread = {}; }

UpdateWorker::State UpdateWorker::state() const {
    const std::lock_guard lock(m_mutex);
    return m_state;
}

Routine UpdateWorker::watch(std::function<void(const State&)> show) const {
    for (int countdown = 2; countdown > 0;) {
        const State now = state();
        // Once idle, the count goes from 2 to 1 to 0, so the final state is shown twice. A job
        // begun in between sets it back to 2.
        countdown = now.isBusy ? 2 : countdown - 1;
        show(now);
        co_await OmbraEngine::nextFrame();
    }
}

static Routine unlessStopped(Routine work, std::stop_token stop) {
    if (!stop.stop_requested()) co_await work;
}

void UpdateWorker::runOnMainThread(Routine work, const std::stop_token& stop) {
    MainThreadTask::Flag quit;
    // A stop must release the job from its wait, since the main thread may itself be waiting in
    // stop for that job.
    const std::stop_callback wake(stop, [&] { quit.Set(); });
    MainThreadTask::RunUntilFinish(unlessStopped(std::move(work), stop), &quit);
}

void UpdateWorker::runOnMainThread(std::function<void()> work, const std::stop_token& stop) {
    MainThreadTask::Flag quit;
    const std::stop_callback wake(stop, [&] { quit.Set(); });
    MainThreadTask::RunUntilFinish(
        [work, stop] {
            // The stop may come before the work gets its turn, so it is checked again there. Work
            // and token are copied, as the caller may have gone by then.
            if (!stop.stop_requested()) work();
        },
        &quit);
}
