/*
 * Sets a running game against the threads around it: the job that runs Lua, the watchdog that asks
 * stuck scripts where they are, and workers that schedule tasks. One test restarts the game from
 * each of these sides while all are busy, and waits until a new Lua state is up. The other lets a
 * script loop until the watchdog's report has reached the log, and checks that the report names
 * the right function.
 */
#include "tests/support/GameTest.h"

#include "host/DeadLockDetector.h"
#include "host/lua/LuaState.h"
#include "host/tasks/MainThreadTask.h"
#include "host/tasks/TaskQueue.h"

#include <thread>

using namespace std::chrono_literals;

namespace {

class RunningGameThreads : public GameTest {
protected:
    RunningGameThreads() { test = this; }
    // A Lua C function gets no this, so it reaches the log through the static pointer, which the
    // constructor sets. It makes sure that the detector runs and tells the script whether its
    // message has been logged, which is what ends the script's loop.
    static int isAnswered(lua_State* L) {
        DeadLockDetector::Start(0.01f, 0.001f, false); // unless it watches
        lua_pushboolean(L, test->logged("The frame doesn't end"));
        return 1;
    }
    static inline RunningGameThreads* test;
};

// The scripts' job, the watchdog, and workers that hand over tasks, all busy while the game is stopped from
// each of them in turn.
TEST_F(RunningGameThreads, TheGameStopsWhateverItsThreadsAreAt) {
    // DoThreadJob makes a thousand tables per run to keep the garbage collector busy, and the
    // timers added in LateTickGame and in the job keep changing while the game stops. runs and
    // stopAt live in the Lua state, so each restart begins without a stopAt.
    start({{"preload", R"(
        runs = 0
        local function nothing() end
        EarlyTickGame, TickGame, ReleaseGame, OnApplicationPause = nothing, nothing, nothing, nothing
        function GetGameDataSendFilter() return {} end
        function StartGame() end
        function LateTickGame() for i = 1, 20 do GameUtil.AddGlobalTimer(0, true, nothing) end end
        function DoThreadJob()
            runs = runs + 1
            GameUtil.AddGlobalLateTimer(0, true, nothing)
            if runs == stopAt then GameUtil.RestartGame() end
            for i = 1, 1000 do local t = {i} end
        end
        return function() return true end)"}});
    ThreadJobForLua::Init(false);
    DeadLockDetector::grace = 1ms;

    // Atomic, because both the main thread and the threads for subtasks count here.
    std::atomic<int> done = 0;
    const auto doSomething = [&] { ++done; };
    MainThreadTask::Flag ended;
    const auto work = [&] {
        // The flag is also passed to RunUntilFinish, since a worker may be waiting there for the
        // main thread when the test ends.
        while (!ended.IsSet()) {
            TaskQueue::Instance().ScheduleActionInSubThread(doSomething);
            MainThreadTask::RunUntilFinish(doSomething, &ended);
            OmbraEngine::Log::info("from a worker");
        }
    };
    {
        std::jthread workers[] = {std::jthread(work), std::jthread(work)};
        for (int round = 0; round < 40; ++round) {
            // A restart is recognised by a new generation, as the Lua state may be gone for a
            // while in between.
            const std::uint32_t generation = LuaInterface::wLua::L->generation();
            DeadLockDetector::Start(0.001f, 0.001f, false); // asks the scripts where they are, all the time
            const auto restart = [this] { application->RestartGame(); };
            TaskQueue::Instance().setTaskTimeLimit(0.01f);
            frame();
            // Forty rounds give each way of restarting ten turns: the script's own job on its
            // second run from now, a task on the main thread, a task on a sub thread, and a direct
            // call.
            switch (round % 4) {
            case 0:
                run("stopAt = runs + 2");
                break;
            case 1:
                MainThreadTask::RunAsync(restart);
                break;
            case 2:
                TaskQueue::Instance().ScheduleActionInSubThread(restart);
                break;
            case 3:
                restart();
            }
            while (LuaInterface::wLua::L == nullptr || LuaInterface::wLua::L->generation() == generation ||
                   application->isBusy()) {
                // The job has to be asked for in each pass, or runs would never reach stopAt.
                ThreadJobForLua::SetHasPendingJob();
                frame();
            }
            EXPECT_TRUE(application->IsInited());
        }
        // ended must be set before the block closes, because the jthreads are joined there and
        // would otherwise loop on.
        ended.Set();
        engine.rendering.add([this] { end(); }); // the job has Lua
        ThreadJobForLua::SetHasPendingJob();
        frame();
    }
    ThreadJobForLua::Destroy();
    EXPECT_GT(done, 0);
}

TEST_F(RunningGameThreads, AScriptThatIsStuckSaysWhereItIs) {
    start({{"preload", "function GetGameDataSendFilter() end function StartGame() end return function() "
                       "return true end"}});
    lua_register(LuaInterface::wLua::L->L(), "isAnswered", isAnswered);
    DeadLockDetector::grace = 1ms;
    for (const char* script : {"function TickGame() while not isAnswered() do end end",
                               "TickGame = coroutine.wrap(function() while not isAnswered() do end end)",
                               "function TickGame() coroutine.resume(coroutine.create(function() "
                               "coroutine.wrap(function() end)() while not isAnswered() do end end)) end"}) {
        run(script); // which may run into a late question of the round before
        // A message left over from the round before would make isAnswered true at once, and the
        // loop would end without a new report.
        log.clear();
        frame();
        EXPECT_TRUE(logged("test:1: in function <test:1>")) << script;
        while (DeadLockDetector::running()) std::this_thread::sleep_for(1ms);
    }
}

} // namespace
