/*
 * Drives delayed tasks from a one-second tick. The timer's thread notifies its observers; a
 * TimerTask among them counts the ticks and moves the tasks that are due to its pool, so they
 * don't hold up the timer.
 */
#include "net/extras/Timers.h"

#include "engine/Log.h"

#include <condition_variable>

namespace KORV {

TimerObserver& TimerObserver::GetInstance() {
    static TimerObserver instance;
    return instance;
}

TimerObserver::TimerObserver() : m_thread([this](const std::stop_token& stop) { tick(stop); }) {}

void TimerObserver::tick(const std::stop_token& stop) {
    std::mutex mutex;
    std::unique_lock lock(mutex);
    std::condition_variable_any stopped;
    for (auto next = std::chrono::steady_clock::now(); !stop.stop_requested();) {
        setChanged();
        OmbraEngine::guarded("in an observer of the timer", [this] { notifyObservers(); });
        // The deadline moves on by whole seconds from the last one, so the time spent in observers
        // doesn't add up. A stop ends the wait early.
        stopped.wait_until(lock, stop, next += std::chrono::seconds(1), [] { return false; });
    }
}

void TimerTask::AddTimerTask(ThreadPool::Task task, std::int64_t seconds) {
    static const auto instance = std::make_shared<TimerTask>();
    instance->AddTask(std::move(task), seconds);
    TimerObserver::GetInstance().addObserver(instance);
}

TimerTask::TimerTask() : m_pool(&OmbraEngine::Log::exception) {}

void TimerTask::AddTask(ThreadPool::Task task, std::int64_t seconds) {
    const std::lock_guard lock(m_lock);
    // The delay is capped so that the sum can't overflow.
    m_tasks.emplace(m_elapse + std::min(seconds, INT64_MAX - m_elapse), std::move(task));
}

void TimerTask::update(Observable&, const std::any&) {
    const std::lock_guard lock(m_lock);
    // The count rises first: a task added at 5 with 0 seconds is due at 5 and runs at tick 6.
    const auto notDue = m_tasks.upper_bound(++m_elapse);
    for (auto due = m_tasks.begin(); due != notDue; due = m_tasks.erase(due))
        m_pool.AddTask(std::move(due->second));
}

std::int64_t WatchDog::GetTime() {
    using namespace std::chrono;
    return duration_cast<seconds>(system_clock::now().time_since_epoch()).count();
}

} // namespace KORV
