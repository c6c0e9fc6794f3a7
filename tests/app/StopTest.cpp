/*
 * Stops, restarts, quits or destroys the game from every place where its scripts can run, and
 * checks that it ends up in the state last asked for. The script calls the C function at with the
 * name of each place it passes; when that is the place a test has chosen, at runs the test's chunk
 * there, once. The fixture's play provokes the rarer callbacks by changing the screen, pausing,
 * quitting or asking for the thread job. The later tests start smaller scripts for single cases,
 * such as requests repeated in every tick or handlers that fail.
 */
#include "tests/support/GameTest.h"

#include "host/lua/LuaState.h"

using LuaInterface::wLua;

namespace {

// Wherever a script can run, it says so to at().
constexpr const char* scriptOfAllPlaces = R"(
    local function place(name) return function() at(name) end end
    at 'loading'
    GetGameDataSendFilter = function() at 'filter' return {} end
    EarlyTickGame, TickGame, LateTickGame = place 'early', place 'tick', place 'late'
    OnScreenSizeChange, OnApplicationPause, OnApplicationQuit = place 'size', place 'pause', place 'quit'
    OnOmbraLog, DoThreadJob, ReleaseGame = place 'log', place 'job', place 'release'
    function StartGame()
        at 'start'
        GameUtil.AddGlobalTimer(0, false, place 'timer')
        GameUtil.AddGlobalLateTimer(0, false, coroutine.wrap(function()
            while true do at 'coroutine' coroutine.yield() end
        end))
        collected = newproxy(true)
        getmetatable(collected).__gc = place 'closing'
    end
    return function() at 'preload' return true end
)";
// These must match the names the script passes to at. quit is left out, because quitting can't be
// undone for the rounds that follow; it gets a turn of its own.
constexpr const char* allPlaces[] = {"loading",   "preload", "filter",  "start",   "early",
                                     "tick",      "late",    "size",    "pause",   "timer",
                                     "coroutine", "log",     "release", "closing", "job"};

class StopTest : public GameTest {
protected:
    StopTest() { test = this; }

    // Plays with everything going on that calls scripts.
    void play(int frames) {
        for (; frames > 0; --frames) {
            // A restart replaces the Lua state, so at is registered again before each frame. It
            // has to be there early, as the script calls it while it is still loading.
            if (wLua::L) lua_register(wLua::L->L(), "at", at);
            ++engine.screen.width;
            engine.Pause(frames % 2);
            if (place == "quit") engine.Quit();
            if (place == "job") ThreadJobForLua::SetHasPendingJob();
            frame();
        }
    }

    // Has the script do that once, at the place.
    void act(const char* where, const char* chunk) {
        // Sets the trap and plays until at has sprung it, which shows by action being empty.
        place = where;
        action = chunk;
        play(30);
        // Places such as loading, start or release are passed only when a game begins or ends, so
        // they need a restart. The application is touched only while the action is pending, since
        // the action may have destroyed it.
        if (!action.empty()) application->RestartGame(); // it is on the way
        play(30);
        EXPECT_EQ(action, "") << place << " was never reached";
    }

    static int at(lua_State* L) {
        // exchange empties action before the chunk runs. If the chunk leads back to the same
        // place, at finds only an empty string to run, so nothing happens twice. An error in the
        // chunk is passed on to the script that called at.
        if (test->place == lua_tostring(L, 1) && luaL_dostring(L, std::exchange(test->action, {}).c_str()))
            lua_error(L);
        return 0;
    }

    static inline StopTest* test;
    std::string place, action;
};

TEST_F(StopTest, AnyPlaceMayStopAndRestartTheGame) {
    start({{"preload", "return function() return true end"}});
    // The first game starts with a harmless script, as at isn't registered yet. The file is then
    // replaced, and the act below restarts the game, which loads it.
    write("assets/Lua/preload.lua", scriptOfAllPlaces);
    ThreadJobForLua::Init(false);
    act("start", "return");
    const auto objects = [] {
        return OmbraEngine::EngineObject::FindObjectsOfTypeAll(&OmbraEngine::EngineObject::Type).size();
    };
    // Counted once the full script has run, so that each later game can be compared with one of
    // the same kind.
    const std::size_t before = objects();
    for (const bool quitting : {false, true}) {
        if (quitting) { // from then on a stop waits for nothing
            act("quit", "return");
            ThreadJobForLua::Init(false);
        }
        for (const char* where : allPlaces) {
            SCOPED_TRACE(where);
            // The last request counts: a restart followed by a stop leaves no game, and a stop
            // followed by restarts leaves a running one.
            act(where, "GameUtil.RestartGame() GameUtil.StopGame()");
            EXPECT_TRUE(!application->IsInited() && !application->isBusy() && !wLua::L);
            application->RestartGame();
            play(30);
            act(where, "GameUtil.StopGame() GameUtil.RestartGame() GameUtil.RestartGame()");
            EXPECT_TRUE(application->IsInited() && !application->isBusy() && wLua::L);
            EXPECT_EQ(objects(), before) << "something is left of the last game";
        }
    }
    EXPECT_FALSE(killed);
    ThreadJobForLua::Destroy();
}

TEST_F(StopTest, AskingAgainInEveryFrameDoesNotPutOffTheEnd) {
    // comesBack tells whether a new game starts within the 40 frames. In the mixed cases the
    // request repeated from the second tick on decides, not the first one.
    const struct {
        const char* tick; // it counts its calls in n
        bool comesBack;
    } cases[] = {{"GameUtil.StopGame()", false},
                 {"GameUtil.RestartGame()", true},
                 {"ThreadJobForLua.SetHasPendingJob()", false}, // the job asks, too
                 {"if n == 1 then GameUtil.StopGame() else GameUtil.RestartGame() end", true},
                 {"if n == 1 then GameUtil.RestartGame() else GameUtil.StopGame() end", false}};
    ThreadJobForLua::Init(false);
    for (const auto& [tick, comesBack] : cases) {
        start({{"preload", std::string(R"(
            local n = 0
            function GetGameDataSendFilter() end
            function StartGame() print 'a life' end
            function DoThreadJob() GameUtil.StopGame() end
            function TickGame() n = n + 1 )") +
                               tick + " end return function() return true end"}});
        // The first game has already printed its line in start, so only a second life may show
        // from here on.
        log.clear();
        play(40);
        EXPECT_EQ(logged("LUA: a life"), comesBack) << tick;
        // A game that comes back keeps asking for restarts, so its state at this moment says
        // nothing; only a stopped one is checked.
        EXPECT_TRUE(comesBack || (!wLua::L && !application->isBusy())) << tick;
        end();
    }
    ThreadJobForLua::Destroy();
}

TEST_F(StopTest, AGameThatEndsPausedLeavesTheNextOneItsTime) {
    start({{"preload", "function GetGameDataSendFilter() end return function() return true end"}});
    // The new game must get a scale of 1 again, or its time would stand still.
    run("Time.timeScale = 0");
    application->RestartGame();
    play(30);
    EXPECT_EQ(run("return Time.timeScale, Time.deltaTime > 0"), "1, true");
}

TEST_F(StopTest, WhileQuittingAStopWaitsForNothingThoughOneIsPending) {
    start({{"preload", R"(
        function GetGameDataSendFilter() end
        function EarlyTickGame() if quits then print 'late' end end
        function OnApplicationQuit() quits = true GameUtil.StopGame() end
        return function() return true end)"}});
    // One stop is pending when the quit arrives, and the quit handler asks for another. All of it
    // must be over within a single frame, without EarlyTickGame running once more.
    application->StopGame();
    engine.Quit();
    frame();
    EXPECT_TRUE(!wLua::L && !logged("LUA: late"));
}

TEST_F(StopTest, AScriptMayDestroyTheApplication) {
    for (const char* where : allPlaces) {
        SCOPED_TRACE(where);
        if (where == std::string_view("job")) continue; // it has Lua, but not the engine
        // The application is created by hand here, after the last one was destroyed, so the
        // scripts it loads are written for each round.
        write("assets/Lua/Types/Vector.lua", vectorScript);
        write("assets/Lua/Types/Rect.lua", "");
        write("assets/Lua/preload.lua", scriptOfAllPlaces);
        application = OmbraEngine::SceneNode::Create("EntryPoint")->AddComponent<HostApplication>();
        act(where, "SceneNode.DestroyImmediate(SceneNode.Find('EntryPoint'))");
        EXPECT_TRUE(application == nullptr && !wLua::L);
    }
}

TEST_F(StopTest, ReleasingAllEndsTheApplicationWhateverItsScriptsAskFor) {
    for (const char* answer : {"", "GameUtil.StopGame()", "GameUtil.RestartGame()"}) {
        // The handler prints only after its request, so the line also shows that asking for a stop
        // or a restart doesn't cut the handler short.
        start({{"preload", std::string("function GetGameDataSendFilter() end function OnApplicationQuit() ") +
                               answer + " print 'quits' end function LateTickGame() print 'late' end " +
                               "return function() return true end"}});
        log.clear();
        application->SetReleaseAllFlag();
        frame();
        EXPECT_TRUE(logged("LUA: quits") && !logged("LUA: late") && application == nullptr && !wLua::L &&
                    !killed)
            << answer;
    }
}

TEST_F(StopTest, FailingHandlersNeitherEndTheProcessNorHearAnEntryTwice) {
    start({{"preload", R"(
        function GetGameDataSendFilter() end
        function StartGame() print 'once' end
        function OnApplicationQuit() error 'quit' end
        function OnOmbraLog(_, text) if text == 'LUA: once' then error 'heard' end end
        return function() return true end)"}});
    engine.Quit();
    for (int i = 0; i < 3; ++i) frame();
    EXPECT_TRUE(logged("quit"));
    EXPECT_FALSE(killed);
    // The log handler fails on the line that StartGame prints. Its error must be logged exactly
    // once: none would mean that it was swallowed, two that the entry was handed to the handler
    // again.
    EXPECT_EQ(
        std::ranges::count_if(log, [](const std::string& line) { return line.find(": heard") != line.npos; }),
        1);
}

} // namespace
