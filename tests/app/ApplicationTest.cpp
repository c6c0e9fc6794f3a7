/*
 * Runs the host application against small Lua games and checks what it calls, in which order, and
 * how it copes when a script fails, stops the game or destroys the application. A test passes its
 * scripts to start, changes engine state or redefines Lua globals through run, advances with
 * frame, then reads the outcome from Lua, the log or the application. Most tests preload the same
 * script, which appends the host's calls to a Lua list. That list lives in the Lua state, so a
 * restarted game begins with a new one.
 */
#include "tests/support/GameTest.h"

#include "engine/KeyCode.h"
#include "engine/rendering/RenderSettings.h"
#include "host/KZTimeManager.h"
#include "host/lua/LuaState.h"
#include "net/KZGameSession.h"

using LuaInterface::wLua;
using Step = HostApplication::Step;

namespace {

// Writes down what the host calls.
constexpr const char* recordingGame = R"(
    calls = {}
    local function record(name) return function(...) calls[#calls + 1] = name .. (select('#', ...) > 0 and ' ' .. tostring(...) or '') end end
    function GetGameDataSendFilter() return {3, 7} end
    StartGame, ReleaseGame = record 'start', record 'release'
    EarlyTickGame = function() calls[#calls + 1] = 'early' end
    TickGame = function() calls[#calls + 1] = 'tick' end
    LateTickGame = function() calls[#calls + 1] = 'late' end
    OnApplicationPause, OnApplicationQuit = record 'pause', record 'quit'
    OnScreenSizeChange, OnEscapeKey = record 'size', record 'escape'
    function take() local text = table.concat(calls, ', ') calls = {} return text end
    return function() return true end
)";

class ApplicationTest : public GameTest {
protected:
    // Emptying the list along with reading it means that an expectation covers just the calls made
    // since the previous take. The preloaded script must be the recording one, since it defines
    // the Lua function used here.
    std::string take() { return run("return take()"); }
};

TEST_F(ApplicationTest, StartsTicksPausesStopsAndStartsAgainOnANewState) {
    start({{"preload", recordingGame}});
    // LateTickGame already runs in the frame that calls StartGame, while the early and normal
    // ticks wait for the next frame.
    EXPECT_EQ(take(), "start, late");
    frame();
    EXPECT_EQ(take(), "early, tick, late");

    engine.Pause(true);
    engine.Pause(false);
    engine.screen.width = 1000;
    engine.input.pressKey(OmbraEngine::KeyCode::Escape);
    frame();
    // The recorder keeps only the first argument of a call, so the size entry reads 1280 and not
    // the width of 1000 set above. Size and escape are reported between the early and the normal
    // tick.
    EXPECT_EQ(take(), "pause true, pause false, early, size 1280, escape true, tick, late");

    // Generations are compared because a new state could be allocated at the address of the old
    // one, which would make equal pointers prove nothing.
    const std::uint32_t generation = wLua::L->generation();
    application->RestartGame();
    // The restart does not release the old state at once: a ReleaseGame defined after the request
    // is still the one that gets called.
    run("function ReleaseGame() print('released') end");
    playUntilStarted();
    EXPECT_TRUE(logged("LUA: released"));
    EXPECT_NE(wLua::L->generation(), generation);
    frame();
    // A search instead of an exact match, because the list also holds the calls made while the
    // game was starting again.
    EXPECT_NE(take().find("early, tick, late"), std::string::npos);

    application->StopGame();
    for (int i = 0; i < 5; ++i) frame();
    EXPECT_FALSE(application->IsInited());
    EXPECT_FALSE(application->isBusy());
    EXPECT_EQ(wLua::L, nullptr);
}

TEST_F(ApplicationTest, TheStartClearsTheSkyAndBringsWhatPostEffectsNeed) {
    // Set before the start, so that finding nil afterwards shows that the start removed it.
    engine.part<OmbraEngine::RenderSettings>().skybox = make<OmbraEngine::Material>();
    start({{"preload", recordingGame}});
    // The 1024x32 texture is a row of 32 tiles, each 32 pixels wide. Pixel 1023 is 31 * 32 + 31,
    // the last column of the last tile, so red (column) and blue (tile) are full, while row 0
    // leaves green at 0.
    EXPECT_EQ(run("return RenderSettings.skybox, Shader.Find(CcPsRenderer.blendShaderPath) ~= nil, "
                  "Resources.Load('LUT_Standard_1024x32'):expand_GetPixel(1023, 0)"),
              "nil, true, 1, 0, 1, 1");
}

TEST_F(ApplicationTest, AScriptMayStopTheGameWhileItQuits) {
    start({{"preload", recordingGame}});
    lua_register(wLua::L->L(), "stop", [](lua_State*) {
        EntryPoint::Instance()->StopGame();
        return 0;
    });
    // The stop request arrives while Lua code is on the stack. The state has to survive until this
    // function returns, which the print after stop() proves, and is gone by the end of the frame.
    run("function OnApplicationQuit() stop() print('still running') end");
    engine.Quit();
    frame();
    EXPECT_TRUE(logged("LUA: still running"));
    EXPECT_EQ(wLua::L, nullptr);
    EXPECT_FALSE(killed);
}

// The script destroys the node from inside its own tick. The rest of the tick must still run, and
// ReleaseGame must still be called, before the state goes away in the same frame.
TEST_F(ApplicationTest, AScriptMayDestroyTheApplication) {
    start({{"preload", recordingGame}});
    run(R"(
        function TickGame()
            package.loaded['OmbraEngine.Object'].DestroyImmediate(SceneNode.Find('EntryPoint'))
            print('still running')
        end
        function ReleaseGame() print('released') end
    )");
    frame();
    EXPECT_TRUE(logged("LUA: still running") && logged("LUA: released"));
    EXPECT_EQ(wLua::L, nullptr);
}

TEST_F(ApplicationTest, WithoutAScriptThatDecidesQuittingEndsTheProcess) {
    start({{"preload", recordingGame}});
    // Without this function nothing in Lua can take over the quitting, so the request leads to the
    // kill that the test above, where the function exists, rules out.
    run("OnApplicationQuit = nil");
    engine.Quit();
    frame();
    EXPECT_TRUE(killed);
}

TEST_F(ApplicationTest, AFailureInAnyPhaseSaysWhatItsAuthorNeeds) {
    const struct {
        std::map<std::string, std::string> scripts;
        // Where the start got stuck. Done means that the failure did not hold it up: an error in
        // StartGame is logged, yet the application counts as started.
        Step reached;
        const char* line;
    } cases[] = {
        {{{"Types/Vector", "error('no vectors')"}}, Step::VectorModules, "Types/Vector.lua:1: no vectors"},
        {{{"preload", "return 1 +"}}, Step::Preload, "Lua/preload.lua:1: unexpected symbol"},
        {{{"preload", "return function() error('third') end"}}, Step::Preload, "Lua/preload.lua:1: third"},
        {{{"preload", "return function() return true end"}},
         Step::SendFilter,
         "attempt to call global 'GetGameDataSendFilter' (a nil value)"},
        {{{"preload", "function GetGameDataSendFilter() end function StartGame() error('later') end "
                      "return function() return true end"}},
         Step::Done,
         "Lua/preload.lua:1: later"},
    };
    for (const auto& c : cases) {
        // Otherwise a message left by one case could satisfy the check of the next.
        log.clear();
        start(c.scripts);
        EXPECT_EQ(application->step(), c.reached) << c.line;
        EXPECT_EQ(application->IsInited(), c.reached == Step::Done);
        EXPECT_TRUE(logged(c.line)) << c.line;
        end();
    }
    // Kept until after the loop, since no start gets past Settings without this file.
    std::filesystem::remove(folder / "shipped/entrypoint/standard.xml");
    start({});
    EXPECT_EQ(application->step(), Step::Settings);
    EXPECT_TRUE(logged("the start-up file entrypoint/standard.xml is missing"));
}

// Callbacks add, remove and reset timers while their list is being run, for both the normal and
// the late list. The last check does the same while timers are being described: gsub counts 5
// descriptions, the timers present at the beginning, although the describer adds 20 at each call
// and removes one of the five.
TEST_F(ApplicationTest, TimersFireInOrderAndMayChangeTheirOwnList) {
    start({{"preload", recordingGame}});
    const int before = KZTimerList::total_count();
    for (const char* list : {"AddGlobalTimer", "AddGlobalLateTimer"}) {
        SCOPED_TRACE(list);
        run(std::string("add = GameUtil.") + list + R"(
            fired = ''
            local function fire(letter) return function() fired = fired .. letter end end
            local removed, reset
            add(0, true, function(five)
                fired = fired .. 'a' .. five
                GameUtil.RemoveGlobalTimer(removed) -- due in this very tick: it still fires
                GameUtil.ResetGlobalTimer(reset)
                add(0, true, fire 'n')
            end, 5)
            removed, reset = add(0, false, fire 'b'), add(0.15, false, fire 'c')
            never = add(0/0, false, fire '!')
            add(0, true, function() fired = fired .. 'd' error 'failed' end)
            function stop() GameUtil.RemoveGlobalTimer(reset) GameUtil.RemoveGlobalTimer(never) end)");
        // In frame one a, b and d fire in the order they were added; b fires although a has just
        // removed it, and the error in d comes after its letter. The n added by a waits for frame
        // two. The reset makes c count its 0.15 seconds again from frame one, so it comes in frame
        // three. The timer with a delay of 0/0 never fires, as NaN is never reached.
        for (const char* expected : {"a5bd", "a5bdn", "a5bdnc"}) {
            frame();
            EXPECT_EQ(run("return fired"), expected);
        }
        // Only the repeating c and the NaN timer are left by now; removing them must bring the
        // count back to where it began.
        run("stop()");
        EXPECT_EQ(KZTimerList::total_count(), before);
    }
    EXPECT_TRUE(logged("failed to call FormatFunctionInfo"));
    EXPECT_THROW(application->AddTimer(1, true, {}, {}, false), LuaInterface::LuaException);

    // Whoever describes a callback may change the list, too.
    EXPECT_EQ(run(R"(
        local function nothing() end
        for _ = 1, 5 do last = GameUtil.AddGlobalTimer(9, true, nothing) end
        function FormatFunctionInfo()
            for _ = 1, 20 do GameUtil.AddGlobalTimer(9, true, nothing) end
            GameUtil.RemoveGlobalTimer(last)
            return 'nothing'
        end
        return select(2, GameUtil.GetAllTimerDebugInfo():gsub('cb: nothing', '')))"),
              "5");
}

TEST_F(ApplicationTest, ScriptsMayRefuseUndeclaredGlobalsAndInheritOthers) {
    start({{"preload", recordingGame}});
    run(R"(
        local inherited = {TickGame = function() ticked = true end}
        TickGame, LateTickGame, OnScreenSizeChange, debug = nil, nil, nil, nil
        setmetatable(_G, {__index = function(_, name)
            return inherited[name] or error('there is no global ' .. name, 2)
        end})
        GameUtil.AddGlobalTimer(0, true, function() error('failed', 0) end)
        GameUtil.AddGlobalTimer(0, true, function() fired = true end))");
    // The count of log entries below is exact, so it may include nothing from the start.
    log.clear();
    // Makes the host look for OnScreenSizeChange, which the global table now refuses with an
    // error. That lookup must not add a log entry.
    engine.screen.width += 1;
    frame();
    // The second timer fires despite the failure of the first, and TickGame is found through
    // __index although _G itself no longer holds it.
    EXPECT_EQ(run("return fired, ticked"), "true, true");
    // An assertion that ends the test, because log[0] below must not be read from an empty log.
    ASSERT_EQ(log.size(), 2) << testing::PrintToString(log);
    EXPECT_EQ(log[0], "LuaError: failed\ncallback: failed to call FormatFunctionInfo");
    EXPECT_TRUE(logged("attempt to call global 'LateTickGame' (a nil value)"));
}

// With tracing on, callbacks are handed over in several ways: a timer that fires, a timer removed
// early, a scheduled action and a removed listener. Each reference has to be given back
// explicitly; one left to the garbage collector would show up in the log.
TEST_F(ApplicationTest, OnlyLostReferencesTellWhereTheyWereMade) {
    start({{"preload", recordingGame}});
    EXPECT_EQ(run(R"(
        KZDebug.Instance.LuaRegistryRefTrace = true
        local function nothing() end
        GameUtil.AddGlobalTimer(0, true, nothing, 5)
        GameUtil.RemoveGlobalTimer(GameUtil.AddGlobalTimer(0, true, nothing))
        TaskQueueForLua.ScheduleAction(nothing)
        local button = SceneNode.SceneNode('button'):AddComponent('Button')
        button:AddOmbraEventListener(button.onClick, nothing)
        button:RemoveOmbraEventListener(button.onClick, nothing))"),
              "");
    frame();
    frame();
    EXPECT_FALSE(logged("released by gc")) << testing::PrintToString(log);
}

TEST_F(ApplicationTest, ScriptsAskTheClocksAndDescribeTheDevice) {
    start({{"preload", recordingGame}});
    ManualClock clock;
    KZTimeManager::setClock(clock);
    clock.advance(std::chrono::milliseconds(65'536 + 1'000));
    // The clock stands at 66536 ms, whose low 16 bits are 1000. An offset of -66541 gives -5,
    // which wraps to 2^32 - 5 = 4294967291, while 2^31 ends at 2147483647 instead of the larger
    // sum. The delta is 70000 - 66536 = 3464. Comparing local time with os.date keeps the check
    // independent of the time zone.
    check({
        {"return GameUtil.GetServerSendTime(0)", "66536, 1000"},
        {"return GameUtil.GetServerSendTime(-66541)", "4294967291, 1000"},
        {"return GameUtil.GetServerSendTime(2 ^ 31)", "2147483647, 1000"},
        {"return GameUtil.GetServerDeltaTime(70000)", "3464"},
        {"return ('%d %02d %02d %d %02d %02d %02d'):format(GameUtil.SystemLocalTime(1e9)) == "
         "os.date('%Y %m %d %w %H %M %S', 1e9)",
         "true"},
    });
    // Puts the system clock back before the local one goes out of scope.
    KZTimeManager::setClock(Clock::system());

    run("order = '' for _, step in ipairs{'EarlyTickGame', 'TickGame', 'LateTickGame'} do "
        "_G[step] = function() order = order .. tostring(GameUtil.IsAfterLastUpdate()) .. ' ' end end");
    frame();
    // The flag turns true only for the late tick, after the early and normal ones have run.
    EXPECT_EQ(run("return order"), "false false true ");

    for (const auto& [script, text] :
         {std::pair{"function GenerateDeviceInfo() return 'a phone' end", "a phone"},
          {"function GenerateDeviceInfo() error 'oops' end", "<unknown>"},
          {"GenerateDeviceInfo = nil", "<unknown>"}}) {
        run(script);
        // A function that raises an error and one that is absent give the same placeholder; the
        // error itself goes to the log.
        EXPECT_EQ(KZGameSession::game.GenerateDeviceInfo(), text) << script;
    }
    EXPECT_TRUE(logged("oops"));
}

} // namespace
