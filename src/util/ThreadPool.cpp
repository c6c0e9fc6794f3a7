#include "util/ThreadPool.h"

#include "util/Clock.h"

ThreadPool::ThreadPool(Report report, int threads) : m_report(report) {
    for (int i = 0; i < threads; ++i) AddThread();
}

ThreadPool::~ThreadPool() {
    ShutDown();
    m_threads.clear();
}

void ThreadPool::AddTask(Task task) {
    const std::lock_guard lock(m_lock);
    m_tasks.push_back(std::move(task));
    m_changed.notify_one();
}

void ThreadPool::AddThread() {
    const std::lock_guard lock(m_lock);
    m_threads.emplace_back([this] { work(); });
    ++m_threadCount;
}

void ThreadPool::RemoveThread() {
    const std::lock_guard lock(m_lock);
    m_removeCount = std::min(m_removeCount + 1, m_threadCount);
    m_changed.notify_all();
}

void ThreadPool::ShutDown() {
    const std::lock_guard lock(m_lock);
    m_removeCount = m_threadCount;
    m_changed.notify_all();
}

int ThreadPool::ThreadCount() const {
    const std::lock_guard lock(m_lock);
    return m_threadCount;
}

void ThreadPool::work() {
    std::unique_lock lock(m_lock);
    for (;;) {
        m_changed.wait(lock, [this] { return m_removeCount > 0 || !m_tasks.empty(); });
        if (m_removeCount > 0) {
            --m_removeCount;
            --m_threadCount;
            return;
        }
        Task task = std::move(m_tasks.front());
        m_tasks.pop_front();
        lock.unlock();
        try {
            task();
        } catch (const std::exception& failure) {
            m_report(failure, "in a task of a thread pool");
        }
        task = nullptr; // what it holds may take a while to end
        lock.lock();
    }
}

TimerTask::TimerTask(ThreadPool& pool)
    : m_pool(pool), m_thread([this](const std::stop_token& stop) { work(stop); }) {}

void TimerTask::AddTask(ThreadPool::Task task, std::int64_t seconds) {
    const std::lock_guard lock(m_lock);
    m_tasks.emplace(std::chrono::steady_clock::now() + std::chrono::seconds(seconds), std::move(task));
    m_changed.notify_one();
}

void TimerTask::work(const std::stop_token& stop) {
    std::unique_lock lock(m_lock);
    while (!stop.stop_requested()) {
        if (m_tasks.empty()) {
            m_changed.wait(lock, stop, [this] { return !m_tasks.empty(); });
        } else if (const auto first = m_tasks.begin(); first->first <= std::chrono::steady_clock::now()) {
            m_pool.AddTask(std::move(first->second));
            m_tasks.erase(first);
        } else {
            const auto due = first->first;
            m_changed.wait_until(lock, stop, due, [&] { return m_tasks.begin()->first < due; });
        }
    }
}

std::int64_t WatchDog::GetTime() {
    return std::chrono::floor<std::chrono::seconds>(Clock::system().utcNow()).time_since_epoch().count();
}
