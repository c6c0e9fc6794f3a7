/*
 * Measures how much queued work TaskQueue does per Update, in what order, and what happens when
 * tasks fail, yield, or clear the queue. Most tests run on a ManualClock that moves just when a
 * task or the test advances it, so the work that fits into the 4 ms limit can be counted exactly.
 * Tasks append letters to notes, and run() plays one Update and hands the letters over, leaving
 * notes empty. The last two tests drive the shared queue through the engine, one of them with
 * worker threads.
 */
#include "host/tasks/TaskQueue.h"
#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "engine/ScriptBehaviour.h"
#include "host/StopGameCleaner.h"
#include "host/tasks/ActionCache.h"
#include "host/tasks/MainThreadTask.h"

#include <cmath>
#include <future>
#include <gtest/gtest.h>

using namespace std::chrono_literals;

namespace {

TaskRoutine yieldAll(std::string& notes, std::vector<float> waits) {
    // The routine outlives the call, so it owns its copy of waits; notes is a reference and must
    // live longer than the routine.
    for (const float wait : waits) {
        notes += 's';
        co_yield wait;
    }
    notes += 'e';
}

TaskRoutine failAtOnce() {
    throw std::runtime_error("the routine fails");
    // Not reached, but it makes the function a coroutine. Without it the exception would be thrown
    // at the call, before the queue has anything to resume.
    co_yield 0;
}

TaskRoutine callEachFrame(std::function<void()> action) {
    for (;;) {
        action();
        co_yield 0;
    }
}

// A queue with 4 ms a frame, on a clock that only the tasks advance.
class TaskQueueTest : public testing::Test {
protected:
    TaskQueueTest() {
        queue.setTaskTimeLimit(0.004f);
        run();
    }
    std::string run(std::chrono::duration<double> before = 0ms) {
        queue.Update(before.count());
        return std::exchange(notes, {});
    }
    std::function<void()> work(char note, std::chrono::milliseconds time = 1ms) {
        return [this, note, time] {
            notes += note;
            clock.advance(time);
        };
    }

    ManualClock clock;
    TaskQueue queue{clock};
    std::string notes;
};

TEST_F(TaskQueueTest, DoesAsMuchAsFitsIntoAFrameTheMostUrgentFirst) {
    for (const char note : {'a', 'b', 'c', 'd', 'e', 'f'}) queue.ScheduleAction(work(note));
    queue.ScheduleAction(work('-'), TaskQueuePriority::Low);
    queue.ScheduleAction(work('+'), TaskQueuePriority::High);
    queue.ScheduleActionInSubThread(work('!'), TaskQueuePriority::RealTime);
    queue.ScheduleAction(work('0'), TaskQueuePriority::RealTime); // at once, and its time counts
    EXPECT_EQ(notes, "0");
    // The 1 ms spent on 0 leaves 3 ms for !, + and a. Pressure of 2 ms then leaves room for b and
    // c, and the next run has its full 4 ms again.
    EXPECT_EQ(run(), "0!+a");
    queue.AddPressure(0.002f);
    EXPECT_EQ(run(), "bc");
    EXPECT_EQ(run(), "def-");

    // A task starts as long as time is left, even if it will overrun: with 2.4 ms, x starts at 0,
    // 1 and 2 ms, and the third ends at 3 ms.
    for (int i = 0; i < 9; ++i) queue.ScheduleAction(work('x'));
    EXPECT_EQ(run(2ms), "xxx"); // the average of 5 frames is 0.4 ms before the run: 1.6 ms less are left
}

TEST_F(TaskQueueTest, WithoutALimitSteadyFramesStillDoSomething) {
    queue.setTaskTimeLimit(0);
    for (const auto before : {30us, 1230us}) {
        clock.advance(5s); // what was before counts no more
        run(before);
        queue.ScheduleAction(work('a'));
        // The run before had the same time in front of it, so this one is a steady frame.
        EXPECT_EQ(run(before), "a") << before.count();
    }
}

TEST_F(TaskQueueTest, TasksMayScheduleTasksAndFail) {
    queue.ScheduleAction([this] {
        queue.ScheduleAction(work('c'));
        queue.ScheduleAction(work('a'), TaskQueuePriority::RealTime);
        queue.AddPressure(100); // not while a task runs
        throw std::runtime_error("the action fails");
    });
    queue.ScheduleAction(ActionCache<>::Generate('b', [this](char note) { notes += note; }));
    queue.ScheduleCoroutine(failAtOnce());
    queue.ScheduleCoroutine(yieldAll(notes, {}));
    // The first action runs a at once and then throws, which stops nothing. Its c is queued behind
    // b, yet still comes before e, because the routines get their turn after the actions.
    EXPECT_EQ(run(), "abce");
    EXPECT_EQ(run(), "");

    // Unlike a scheduled action, this one passes its exception on to the caller.
    EXPECT_THROW(queue.RunAction([] { throw std::runtime_error("for the caller"); }), std::runtime_error);
    for (const int priority : {-1, 4})
        EXPECT_THROW(queue.ScheduleAction(work('x'), TaskQueuePriority{priority}), ArgumentException);
    EXPECT_EQ(run(), "");
}

TEST_F(TaskQueueTest, ARoutineSaysWhenItGoesOn) {
    // A wait of 0.5 s is over at exactly 500 ms, and 0 means the next run. Negative and NaN waits
    // do not end the turn, which is why the last run gives "sse" in one go.
    queue.ScheduleCoroutine(yieldAll(notes, {0.5f, 0, -1, NAN}));
    EXPECT_EQ(run(), "s");
    clock.advance(499ms);
    EXPECT_EQ(run(), "");
    clock.advance(1ms);
    EXPECT_EQ(run(), "s");
    queue.ScheduleAction(work('x', 4ms)); // leaves it no time
    EXPECT_EQ(run(), "x");
    EXPECT_EQ(run(), "sse");
    EXPECT_EQ(run(), "");
}

TEST_F(TaskQueueTest, ATaskMayStopTheGame) {
    const auto clear = [this] {
        notes += 'c';
        // Called from inside a task that the queue is running. What was queued before is dropped,
        // including the calling routine itself: if that went on, another c would turn up in the
        // runs below. What is queued after it stays, but starts in the second run from here, not
        // the first.
        queue.Clear();
        queue.ScheduleAction(work('n')); // for the next game
        queue.ScheduleCoroutine(yieldAll(notes, {}));
    };
    for (const bool inRoutine : {false, true}) {
        if (inRoutine)
            queue.ScheduleCoroutine(callEachFrame(clear));
        else
            queue.ScheduleAction(clear);
        queue.ScheduleActionInSubThread(work('x'));
        queue.ScheduleCoroutine(callEachFrame(work('x')));
        EXPECT_EQ(run().back(), 'c');
        queue.setTaskTimeLimit(0.004f);
        EXPECT_EQ(run(), "");
        EXPECT_EQ(run(), "ne");
    }
}

struct EarlyWork final : OmbraEngine::ScriptBehaviour {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static constexpr FrameOrder frameOrder = FrameOrder::First;
    void Update() override { clock->advance(time); }
    ManualClock* clock = nullptr;
    std::chrono::milliseconds time = 0ms;
};
constinit TypeInfo EarlyWork::Type{describe<EarlyWork, OmbraEngine::ScriptBehaviour>("Test.EarlyWork")};

TEST(SharedTaskQueue, SeesAllThatAFrameHasDoneBeforeIt) {
    ManualClock clock;
    OmbraEngine::Engine engine(clock);
    MainThreadTask::Init();
    auto* work = OmbraEngine::SceneNode::Create()->AddComponent<EarlyWork>(); // before the queue's driver
    work->clock = &clock;
    TaskQueue::Instance().setTaskTimeLimit(0.004f);
    for (int i = 0; i < 10; ++i) engine.Step(0.01f);

    bool done = false;
    TaskQueue::Instance().ScheduleAction([&] { done = true; });
    // 30 ms against an average of 6 ms over five frames is 24 ms too much, far more than the limit
    // of 4 ms, so the action has to wait.
    work->time = 30ms;
    engine.Step(0.01f);
    EXPECT_FALSE(done);
    work->time = 0ms;
    engine.Step(0.01f);
    EXPECT_TRUE(done);
    StopGameCleaner::ClearAll();
}

TEST(TaskQueueThreads, WorkersHandOverWorkWhileTheGameStopsAndGoesOn) {
    OmbraEngine::Engine engine;
    MainThreadTask::Init();
    std::atomic<int> working = 4, done = 0;
    std::vector<std::future<void>> workers;
    for (int i = 0; i < 4; ++i)
        workers.push_back(std::async(std::launch::async, [&] {
            for (int n = 0; n < 1000; ++n) {
                TaskQueue::Instance().ScheduleActionInSubThread([&] { ++done; });
                TaskQueue::Instance().ScheduleCoroutine(callEachFrame([&] { ++done; }));
            }
            --working;
        }));
    for (int i = 0; working || done == 0; ++i) {
        if (i % 5 == 0) StopGameCleaner::ClearAll();
        TaskQueue::Instance().setTaskTimeLimit(1);
        engine.Step(0.01f);
        // The stops may have dropped all that the workers queued; without new work done could stay
        // 0 and the loop would not end.
        if (!working) TaskQueue::Instance().ScheduleAction([&] { ++done; });
    }
    // Drops the routines that are still queued, as they refer to the local variable done.
    StopGameCleaner::ClearAll();
}

} // namespace
