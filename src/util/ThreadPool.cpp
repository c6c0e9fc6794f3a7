#include "util/ThreadPool.h"

#include "util/Clock.h"

#include <deque>
#include <sched.h>
#include <utility>
#include <vector>

struct ThreadPool::Shared {
    const Report report;
    std::mutex lock;
    std::condition_variable changed, threadEnded;
    std::deque<Task> tasks;
    int threadCount = 0, removeCount = 0;
    Priority priority = Priority::Normal;
    std::vector<std::jthread> threads;
};

namespace {

// Not a nice value: one that was raised can't be taken back.
void giveWayToOthers(bool yes) {
    const sched_param none{};
    sched_setscheduler(0, yes ? SCHED_BATCH : SCHED_OTHER, &none);
}

} // namespace

ThreadPool::ThreadPool(Report report, int threads) : m_shared(new Shared{report}) {
    for (int i = 0; i < threads; ++i) AddThread();
}

ThreadPool::~ThreadPool() {
    ShutDown();
    m_shared->threads.clear();
}

void ThreadPool::AddTask(Task task) {
    const std::lock_guard lock(m_shared->lock);
    m_shared->tasks.push_back(std::move(task));
    m_shared->changed.notify_one();
}

void ThreadPool::AddThread() {
    const std::lock_guard lock(m_shared->lock);
    m_shared->threads.emplace_back(work, m_shared);
    ++m_shared->threadCount;
}

void ThreadPool::RemoveThread() {
    const std::lock_guard lock(m_shared->lock);
    m_shared->removeCount = std::min(m_shared->removeCount + 1, m_shared->threadCount);
    m_shared->changed.notify_all();
}

void ThreadPool::ShutDown() {
    const std::lock_guard lock(m_shared->lock);
    m_shared->removeCount = m_shared->threadCount;
    m_shared->changed.notify_all();
}

int ThreadPool::ThreadCount() const {
    const std::lock_guard lock(m_shared->lock);
    return m_shared->threadCount;
}

void ThreadPool::SetThreadPriority(Priority priority) {
    const std::lock_guard lock(m_shared->lock);
    m_shared->priority = priority;
}

void ThreadPool::leave(std::chrono::milliseconds patience) {
    ShutDown();
    std::deque<Task> dropped;
    std::unique_lock lock(m_shared->lock);
    dropped.swap(m_shared->tasks);
    if (!m_shared->threadEnded.wait_for(lock, patience, [this] { return m_shared->threadCount == 0; }))
        for (std::jthread& thread : std::exchange(m_shared->threads, {})) thread.detach();
}

void ThreadPool::work(const std::shared_ptr<Shared>& shared) {
    bool givesWay = false;
    std::unique_lock lock(shared->lock);
    for (;;) {
        shared->changed.wait(lock, [&] { return shared->removeCount > 0 || !shared->tasks.empty(); });
        if (shared->removeCount > 0) {
            --shared->removeCount;
            --shared->threadCount;
            shared->threadEnded.notify_all();
            return;
        }
        Task task = std::move(shared->tasks.front());
        shared->tasks.pop_front();
        if (givesWay != (shared->priority < Priority::Normal)) giveWayToOthers(givesWay = !givesWay);
        lock.unlock();
        try {
            task();
        } catch (const std::exception& failure) {
            shared->report(failure, "in a task of a thread pool");
        }
        task = nullptr; // what it holds may take a while to end
        lock.lock();
    }
}
