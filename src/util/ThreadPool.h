#pragma once

#include <chrono>
#include <condition_variable>
#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <string_view>
#include <thread>

// Threads that run tasks in the order in which they were queued. A task that fails is reported, and the next
// one runs.
class ThreadPool {
public:
    using Task = std::function<void()>;
    using Report = void (*)(const std::exception& failure, std::string_view where); // Log::exception

    enum class Priority { Lowest, BelowNormal, Normal, AboveNormal, Highest };

    explicit ThreadPool(Report report, int threads = 1);
    ~ThreadPool(); // waits for the running tasks and drops the others

    void AddTask(Task task);
    void AddThread();
    void RemoveThread(); // one of them ends, after its task
    void ShutDown();     // all of them do; what is queued waits for new ones
    int ThreadCount() const;

    // Of all its threads, from their next task on. Those below normal give way to others; the system allows
    // nothing above it.
    void SetThreadPriority(Priority priority);

    // For the exit: drops what is queued, and waits only a moment for what runs. A slower task goes on alone,
    // so it must own what it uses.
    void leave(std::chrono::milliseconds patience = std::chrono::milliseconds(250));

private:
    struct Shared; // with the threads, which may outlive the pool
    static void work(const std::shared_ptr<Shared>& shared);

    const std::shared_ptr<Shared> m_shared;
};
