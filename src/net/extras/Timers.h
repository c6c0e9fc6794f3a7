#pragma once

#include "net/extras/Observable.h"
#include "util/ThreadPool.h"

#include <map>

namespace KORV {

// Tells its observers of each second, on a thread of its own, which starts with its first use.
class TimerObserver final : public Observable {
public:
    static TimerObserver& GetInstance();
    void StopTimer() { m_thread.request_stop(); } // for good

private:
    TimerObserver();
    void tick(const std::stop_token& stop);

    std::jthread m_thread;
};

// Runs tasks on a pool, each when it has heard of so many seconds: at least of one.
class TimerTask final : public Observer {
public:
    static void AddTimerTask(ThreadPool::Task task, std::int64_t seconds); // on the one that hears the timer

    TimerTask();
    void AddTask(ThreadPool::Task task, std::int64_t seconds);
    void update(Observable& o, const std::any& arg) override;

private:
    std::mutex m_lock;
    std::multimap<std::int64_t, ThreadPool::Task> m_tasks; // by the second in which they are due
    std::int64_t m_elapse = 0;
    ThreadPool m_pool;
};

// Counts the whole seconds since it was reset.
class WatchDog {
public:
    static std::int64_t GetTime(); // since 1970
    void Reset() { m_start = GetTime(); }
    std::int64_t Elapse() const { return GetTime() - m_start; }

private:
    std::int64_t m_start = GetTime();
};

} // namespace KORV
