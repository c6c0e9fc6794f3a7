/*
 * Tests a thread pool: the order of tasks, errors in them, thread priority and leaving a busy
 * thread behind. Latches and promises fix the order between the threads, so the tests don't depend
 * on sleeping.
 */
#include "util/ThreadPool.h"

#include <future>
#include <gtest/gtest.h>
#include <latch>
#include <sched.h>
#include <stdexcept>
#include <string>

namespace {

std::string reported;
void report(const std::exception& failure, std::string_view) { reported = failure.what(); }

TEST(ThreadPoolThreads, RunsItsTasksInOrder) {
    std::string order;
    std::latch done(1);
    ThreadPool pool(report);
    pool.AddTask([&] { order += 'a'; });
    pool.AddTask([] { throw std::runtime_error("a task of the test"); });
    pool.AddTask([&] {
        order += 'b';
        pool.ShutDown(); // this thread ends now: the next task waits for another
        pool.AddTask([&] {
            order += 'c';
            done.count_down();
        });
    });
    while (pool.ThreadCount() > 0) std::this_thread::yield();
    // The thread is gone, so `order` can be read without a lock, and "c" is still waiting in the
    // queue.
    EXPECT_EQ(order, "ab");
    EXPECT_EQ(reported, "a task of the test");
    pool.AddThread();
    done.wait();
    EXPECT_EQ(order, "abc");
}

TEST(ThreadPoolThreads, TakesALowPriorityBack) {
    ThreadPool pool(report);
    const auto policyAt = [&](ThreadPool::Priority priority) {
        // Shared with the task, because the worker may still be inside set_value() when get()
        // returns here.
        const auto policy = std::make_shared<std::promise<int>>();
        pool.SetThreadPriority(priority);
        pool.AddTask([policy] { policy->set_value(sched_getscheduler(0)); });
        return policy->get_future().get();
    };
    EXPECT_EQ(policyAt(ThreadPool::Priority::BelowNormal), SCHED_BATCH);
    EXPECT_EQ(policyAt(ThreadPool::Priority::Normal), SCHED_OTHER);
}

TEST(ThreadPoolThreads, LeavesASlowTaskBehind) {
    struct Steps {
        std::latch begun{1}, poolGone{1}, ended{1};
    };
    // The task owns a share of the latches, as it goes on after the pool is gone.
    const auto steps = std::make_shared<Steps>();
    {
        ThreadPool pool(report);
        pool.AddTask([steps] {
            steps->begun.count_down();
            steps->poolGone.wait();
            steps->ended.count_down();
        });
        pool.AddTask([] { ADD_FAILURE() << "it was to be dropped"; });
        // Without this wait, leave() might come before the slow task has started.
        steps->begun.wait();
        pool.leave(std::chrono::milliseconds(1));
    }
    steps->poolGone.count_down();
    // Keeps the test from ending before the abandoned task does.
    steps->ended.wait();
}

} // namespace
