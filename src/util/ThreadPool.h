#pragma once

#include <chrono>
#include <condition_variable>
#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <mutex>
#include <string_view>
#include <thread>
#include <vector>

// Threads that run tasks in the order in which they were queued. A task that fails is reported, and the next
// one runs.
class ThreadPool {
public:
    using Task = std::function<void()>;
    using Report = void (*)(const std::exception& failure, std::string_view where); // Log::exception

    explicit ThreadPool(Report report, int threads = 1);
    ~ThreadPool(); // waits for the running tasks and drops the others

    void AddTask(Task task);
    void AddThread();
    void RemoveThread(); // one of them ends, after its task
    void ShutDown();     // all of them do; what is queued waits for new ones
    int ThreadCount() const;

private:
    void work();

    const Report m_report;
    mutable std::mutex m_lock;
    std::condition_variable m_changed;
    std::deque<Task> m_tasks;
    int m_threadCount = 0, m_removeCount = 0;
    std::vector<std::jthread> m_threads;
};

// Hands tasks to a pool once their time has come.
class TimerTask {
public:
    explicit TimerTask(ThreadPool& pool);
    void AddTask(ThreadPool::Task task, std::int64_t seconds);

private:
    void work(const std::stop_token& stop);

    ThreadPool& m_pool;
    std::mutex m_lock;
    std::condition_variable_any m_changed;
    std::multimap<std::chrono::steady_clock::time_point, ThreadPool::Task> m_tasks;
    std::jthread m_thread; // the last member: it uses all others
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
