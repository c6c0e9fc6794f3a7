#include "util/ThreadPool.h"

#include <gtest/gtest.h>
#include <latch>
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
    EXPECT_EQ(order, "ab");
    EXPECT_EQ(reported, "a task of the test");
    pool.AddThread();
    done.wait();
    EXPECT_EQ(order, "abc");
}

TEST(ThreadPoolThreads, RunsADelayedTaskWhenItIsDue) {
    std::string order;
    std::latch done(2);
    ThreadPool pool(report);
    TimerTask timer(pool);
    const auto add = [&](char name, int seconds) {
        timer.AddTask(
            [&order, &done, name] {
                order += name;
                done.count_down();
            },
            seconds);
    };
    add('z', 1000); // never runs
    add('a', 1);
    add('b', 0);
    done.wait();
    EXPECT_EQ(order, "ba");
}

} // namespace
