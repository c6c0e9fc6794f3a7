/*
 * Runs Lua jobs on a worker thread while the main thread renders, and checks that the two never
 * use Lua at once. The fixture defines the DoThreadJob that the worker calls; it counts its runs,
 * notes its thread and then calls whatever body the test has set. Most tests ask for a job with
 * frame() and act from the rendering callback, which is the time when the job is under way. Bodies
 * that spin until hurried() is true stay busy until somebody needs Lua, which makes the overlap
 * certain rather than lucky.
 */
#include "host/lua/BaseFunctions.h"
#include "host/lua/ThreadJobForLua.h"
#include "tests/support/LuaTest.h"

#include <future>

using namespace LuaInterface;

namespace {

int hurried(lua_State* L) {
    lua_pushboolean(L, ThreadJobForLua::JobTimeLimitReached());
    return 1;
}
int waitForMyself(lua_State*) { return ThreadJobForLua::Instance()->WaitForJobFinish(); }
// Destroy has to wait for the running job, so from inside that job it fails in the same way as the
// wait above.
int destroyMyself(lua_State*) {
    ThreadJobForLua::Destroy();
    return 0;
}

class LuaJobThreads : public LuaTest<> {
protected:
    LuaJobThreads() {
        lua_State* L = wLua::L->L();
        lua_register(L, "onMainThread", [](lua_State* L) {
            lua_pushboolean(L, std::this_thread::get_id() == mainThread);
            return 1;
        });
        lua_register(L, "hurried", hurried);
        lua_register(L, "waitForMyself", LuaStatic::guarded<waitForMyself>);
        lua_register(L, "destroyMyself", LuaStatic::guarded<destroyMyself>);
        run("runs = 0 "
            "function DoThreadJob() runs, where = runs + 1, onMainThread() if body then body() end end");
    }
    // Runs before the destructor of the base class, so the worker is stopped while what the base
    // holds still exists.
    ~LuaJobThreads() override { ThreadJobForLua::Destroy(); }

    // A frame with a job. What the main thread does while it runs is done while rendering.
    void frame(const std::function<void()>& meanwhile = {}) {
        const auto id = engine.rendering.add([&] {
            if (meanwhile) meanwhile();
        });
        // Asked for before the Step, as a frame without a request runs no job.
        ThreadJobForLua::SetHasPendingJob();
        engine.Step(0.01f);
        engine.rendering.remove(id);
    }

    // Static, because a lambda must be free of captures to become a C function for Lua. It is set
    // during static initialisation, on the thread that later runs the tests.
    static inline const std::thread::id mainThread = std::this_thread::get_id();
};

TEST_F(LuaJobThreads, AJobRunsBesideTheFrameAndWhoeverNeedsLuaWaitsForIt) {
    ThreadJobForLua::Init(false);
    ThreadJobForLua::Init(true); // too late
    run("function body() while not hurried() do end ended = runs end function look() seen = ended end");
    engine.Step(0.01f);
    EXPECT_EQ(run("return runs"), "0");

    // The body spins until it is told to hurry, so it is still running here. The end of the frame
    // then waits for it.
    frame([] { EXPECT_TRUE(ThreadJobForLua::Processing()); });
    EXPECT_FALSE(ThreadJobForLua::Processing());
    EXPECT_EQ(run("return runs, where"), "1, false");
    engine.Step(0.01f); // each frame asks for its own
    EXPECT_EQ(run("return runs"), "1");

    frame([&] {
        // The call needs Lua, so it first hurries the job and waits. The job of this frame is the
        // second and sets ended to 2; had look run beside it, seen would be 1. Afterwards nothing
        // is left to wait for, and the wait answers false.
        wLua::L->CallGlobal("look");
        EXPECT_EQ(run("return seen"), "2");
        EXPECT_FALSE(ThreadJobForLua::Processing());
        EXPECT_FALSE(ThreadJobForLua::Instance()->WaitForJobFinish());
    });
}

TEST_F(LuaJobThreads, AFailingJobIsLoggedAndCanNeitherWaitForItselfNorEndItself) {
    ThreadJobForLua::Init(false);
    // The count is raised before the body is called, so the first three jobs take the three bodies
    // in turn.
    run("bodies = {waitForMyself, destroyMyself, function() error('mine') end}"
        "function body() bodies[runs]() end");
    for (int i = 0; i < 3; ++i) frame();
    engine.Step(0.01f); // hears what the job logged
    EXPECT_EQ(std::count_if(log.begin(), log.end(),
                            [](auto& line) { return line.find("can not wait for itself") != line.npos; }),
              2);
    EXPECT_TRUE(logged("LuaError: test:1: mine"));
    // The worker has outlived three failures and takes a fourth job.
    run("body = nil");
    frame();
    EXPECT_EQ(run("return runs"), "4");
}

TEST_F(LuaJobThreads, OnTheMainThreadTheLateUpdateRunsTheJob) {
    ThreadJobForLua::Init(true);
    run("function body() wasHurried = hurried() end");
    engine.Step(0.01f);
    // By the time of rendering the job is done. Inside it the time limit counted as reached at
    // once, so a job that works until it is hurried does not hold up the frame; outside it the
    // limit is not reached.
    frame([&] { EXPECT_EQ(run("return runs, where, wasHurried, hurried()"), "1, true, true, false"); });
    EXPECT_TRUE(ThreadJobForLua::Instance()->WaitForJobFinish());
}

TEST_F(LuaJobThreads, AScriptThatRunsKeepsLuaUntilItReturns) {
    ThreadJobForLua::Init(false);
    engine.Step(0.01f);
    lua_State* L = wLua::L->L();
    lua_pushcfunction(L, [](lua_State*) {
        ThreadJobForLua::SetHasPendingJob();
        // A script is on the stack at this moment, so the job may not begin. The request is not
        // lost: by the end of the next frame it has run once.
        ThreadJobForLua::Instance()->StartJob();
        EXPECT_FALSE(ThreadJobForLua::Processing());
        return 0;
    });
    wLua::L->Call(0);
    engine.Step(0.01f);
    EXPECT_EQ(run("return runs"), "1");
}

TEST_F(LuaJobThreads, AStopAtAnyMomentNeitherHangsNorRunsAnOldJob) {
    // A new Lua state knows nothing of the old one's globals, so both the function and the script
    // are needed again. Its count begins at 0, which betrays any job left over from the state
    // before.
    const auto open = [&] {
        openLua();
        lua_register(wLua::L->L(), "hurried", hurried);
        run("runs = 0 function DoThreadJob() runs = runs + 1 while not hurried() do end end");
    };
    // Many rounds, as the threads meet at a different point each time.
    for (int i = 0; i < 50; ++i) {
        ThreadJobForLua::Init(false);
        engine.Step(0.01f);
        frame([&] { // while it runs
            LuaInterface::closeLua();
            open();
        });
        ThreadJobForLua::SetHasPendingJob(); // requested, and not begun
        LuaInterface::closeLua();
        open();
        engine.Step(0.01f);
        EXPECT_EQ(run("return runs"), "0");

        LuaInterface::closeLua();
        frame(); // with no Lua at all
        open();
        // Odd rounds end the worker in the middle of a job, so the next Init makes a new one;
        // after even rounds it finds the old one still there.
        if (i % 2) frame([] { ThreadJobForLua::Destroy(); });
    }
    ThreadJobForLua::Destroy();
    EXPECT_EQ(ThreadJobForLua::Instance(), nullptr);
    EXPECT_THROW(ThreadJobForLua::JobTimeLimitReached(), NullReferenceException);
}

TEST_F(LuaJobThreads, SeveralThreadsMayWait) {
    ThreadJobForLua::Init(false);
    engine.Step(0.01f);
    run("function body() while not hurried() do end end");
    for (int i = 0; i < 100; ++i) {
        std::future<bool> other;
        frame([&] {
            // This waits while the main thread waits at the end of its frame. Which of them comes
            // first is open, so the answer is not checked; get() passes on an exception and ends
            // the thread before the next round.
            other = std::async(std::launch::async,
                               [] { return ThreadJobForLua::Instance()->WaitForJobFinish(); });
        });
        other.get();
    }
    EXPECT_EQ(run("return runs"), "100");
}

} // namespace
