/*
 * Plays the main thread's part against MainThreadTask: worker threads post actions and routines,
 * and the test's thread steps the engine so that they run. A worker blocked in RunUntilFinish must
 * come back when its routine ends or fails, and also when the task is dropped, cancelled, or loses
 * its node or engine. Init runs in the fixture's constructor, on the thread that later calls
 * frame(); unless that thread goes on stepping or ends the task, a waiting worker stays blocked.
 */
#include "host/tasks/MainThreadTask.h"
#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "host/StopGameCleaner.h"

#include <future>
#include <gtest/gtest.h>

using namespace OmbraEngine;
using namespace std::chrono_literals;

namespace {

Routine noteLater(std::shared_ptr<std::string> notes, int frames, std::string note) {
    for (int i = 0; i < frames; ++i) co_await nextFrame();
    *notes += note;
}

Routine failLater() {
    co_await nextFrame();
    throw std::runtime_error("the task fails");
}

Routine waitForEver() {
    for (;;) co_await nextFrame();
}

class MainThreadTaskThreads : public testing::Test {
protected:
    MainThreadTaskThreads() { MainThreadTask::Init(); }

    // Plays frames, or whatever `frame` does, until the worker comes back.
    void until(std::future<void>& worker, const std::function<void()>& frame) {
        while (worker.wait_for(0s) != std::future_status::ready) frame();
        // Rethrows what ended the worker, so an exception in its lambda fails the test.
        worker.get();
    }
    void frame() { engine->Step(0.01f); }

    std::unique_ptr<Engine> engine = std::make_unique<Engine>();
};

TEST_F(MainThreadTaskThreads, StartsEverythingPostedInOrderAlsoWhatTheTasksPost) {
    const auto notes = std::make_shared<std::string>();
    MainThreadTask::RunAsync(noteLater(notes, 1, "c"));
    std::async(std::launch::async, [&] {
        MainThreadTask::RunAsync([notes] {
            *notes += 'a';
            // Posted while the first frame is working off the queue, and still done in that frame.
            // The c was posted before both but awaits a frame after its start, so it comes last.
            MainThreadTask::RunAsync([notes] { *notes += 'b'; });
        });
    }).get();
    EXPECT_EQ(*notes, "");
    frame();
    EXPECT_EQ(*notes, "ab");
    frame();
    EXPECT_EQ(*notes, "abc");

    MainThreadTask::RunUntilFinish([notes] { *notes += 'd'; });
    EXPECT_EQ(*notes, "abcd");
    // Waiting here would block the thread that has to play the routine's frames, so the call
    // throws instead.
    EXPECT_THROW(MainThreadTask::RunUntilFinish(waitForEver()), InvalidOperationException);
}

TEST_F(MainThreadTaskThreads, AWorkerWaitsForTheWholeRoutine) {
    auto worker = std::async(std::launch::async, [] {
        const auto notes = std::make_shared<std::string>();
        MainThreadTask::RunUntilFinish(noteLater(notes, 3, "answer"));
        EXPECT_EQ(*notes, "answer");
        MainThreadTask::RunUntilFinish([notes] { *notes += MainThreadTask::IsMainThread() ? "!" : "?"; });
        EXPECT_EQ(*notes, "answer!");
        // The exception does not reach the worker: it just returns, or get() in until() would
        // rethrow it.
        MainThreadTask::RunUntilFinish(failLater());
    });
    until(worker, [this] { frame(); });
}

TEST_F(MainThreadTaskThreads, NoWorkerWaitsForATaskThatWillNotEnd) {
    MainThreadTask::Flag cancelled;
    const auto startWorker = [&] {
        return std::async(std::launch::async,
                          [&] { MainThreadTask::RunUntilFinish(waitForEver(), &cancelled); });
    };
    auto worker = startWorker();
    until(worker, [] { StopGameCleaner::ClearAll(); }); // dropped before it began

    worker = startWorker();
    frame();
    cancelled.Set();
    // No frame follows Set(), so the flag alone has to end the wait.
    worker.get();
    cancelled.Clear();

    worker = startWorker();
    frame();
    SceneNode* node = SceneNode::Find("MainThreadTask");
    node->SetActive(false);
    worker.get();
    node->SetActive(true);

    worker = startWorker();
    frame();
    engine.reset(); // whether the routine runs by now or not
    worker.get();
}

TEST_F(MainThreadTaskThreads, WorkersSurviveStopsAtAnyMoment) {
    std::atomic<int> ended = 0;
    std::vector<std::future<void>> workers;
    for (int i = 0; i < 4; ++i)
        workers.push_back(std::async(std::launch::async, [&] {
            const auto notes = std::make_shared<std::string>();
            for (int round = 0; round < 200; ++round) {
                MainThreadTask::RunUntilFinish(noteLater(notes, round % 3, "x"));
                // May still be queued when the round is over; the lambda's own shared_ptr keeps
                // the string alive.
                MainThreadTask::RunAsync([notes] { *notes += 'y'; });
            }
            ++ended;
        }));
    for (int i = 0; ended < 4; ++i) i % 5 ? frame() : StopGameCleaner::ClearAll();
}

} // namespace
