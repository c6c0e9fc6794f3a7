/*
 * Runs Lua chunks against the type mapper, numbered event listeners, the sampler of time spent in
 * Lua and the profiler's native hooks. The rows of one check share their Lua globals, so a later
 * row builds on what an earlier one left behind. Time passes in frames when a test calls
 * engine.Step.
 */
#include "host/lua/LuaEvent.h"
#include "host/lua/LuaQProfiler.h"
#include "tests/support/LuaTest.h"

using LuaInterface::LuaEvent;
using LuaInterface::wLua;

namespace {

using LuaServicesTest = LuaTest<>;

TEST_F(LuaServicesTest, ScriptsAskForTypesAndMayNameThemAnew) {
    // Clear undoes the naming, and lookups then raise an error until FinishAddingClassType has run
    // again. The type is kept in the global t beforehand, because the emptied mapper can't supply
    // it.
    check({
        {"M = LuaStringToTypeMapper "
         "return M.GetTypeByName('LuaEvent').FullName, M.GetTypeByName('Nothing'), "
         "M.IsValidTypeShortName('LuaEvent')",
         "LuaInterface.LuaEvent, nil, true"},
        {"M.RequireTypeByName('Nothing')", "The class name Nothing is not found!", error},
        {"M.GetTypeByName(nil)", "ArgumentNullException", error},
        {"M.AddClassType(M.GetTypeByName('LuaEvent'))", "can not AddClassType after FinishAddingClassType",
         error},
        {"M.FinishAddingClassType()", "can not FinishAddingClassType multiple times", error},
        {"t = M.GetTypeByName('LuaEvent') M.Clear() return M.IsValidTypeShortName('LuaEvent')", "false"},
        {"M.GetTypeByName('LuaEvent')", "not all classes have been named yet", error},
        {"M.AddClassType(t) M.FinishAddingClassType() return M.GetTypeByName('LuaEvent') == t", "true"},
    });
}

TEST_F(LuaServicesTest, ScriptsListenToEventsByTheirNumbers) {
    const Ref<LuaEvent> event = make<LuaEvent>();
    lua_State* L = wLua::L->L();
    LuaInterface::LuaStatic::AddSceneNode2Lua(L, event.get());
    lua_setglobal(L, "event");
    // The nil listener still takes number 2, and the freed number 1 isn't given out again, so the
    // third call gets 3. Removing the unknown 9 does no harm.
    check({{"calls = 0 function count() calls = calls + 1 end "
            "first, second = event:AddListener(count), event:AddListener(nil) "
            "event:RemoveListener(first) event:RemoveListener(9) return first, second, "
            "event:AddListener(count)",
            "1, 2, 3"}});
    event->Invoke(0);
    EXPECT_EQ(run("return calls"), "1");
}

TEST_F(LuaServicesTest, TheSamplerTellsWhatEachFrameSpentInLua) {
    // Steps first, so that the script falls into the frame just begun. An empty script skips
    // DoString and leaves its frame without Lua.
    const auto frame = [&](const char* script) {
        engine.Step(0.01f);
        if (*script) wLua::L->DoString(script);
    };
    frame("LuaCodeSampler.StartRecord()");
    check({{"return (LuaCodeSampler.GetRecordedData())", "-1"}});
    frame("local stop = os.clock() + 0.01 while os.clock() < stop do end");
    frame("");
    frame("LuaCodeSampler.GetRecordedData()");
    frame("LuaCodeSampler.StopRecord()");
    frame("nobody = 'counts this'");
    // Entry 2 is the 0.01 s loop and entry 3 the frame without a script, hence its 0. What runs
    // after StopRecord adds no entry.
    check({
        {"frames, overhead, times, lua, calls = LuaCodeSampler.GetRecordedData() "
         "return frames, #times, table.concat(calls, ' '), lua[2] >= 0.01, lua[2] < 1, lua[3], times[3] >= "
         "0.01",
         "4, 5, 1 1 0 1 1, true, true, 0, true"},
        {"return overhead > 0", "true"},
    });
}

TEST_F(LuaServicesTest, TheProfilerIsUpdatedAtTheEndOfEachFrame) {
    static std::string calls;
    calls.clear();
    LuaQProfiler::native = {.listen = [](int port) { return port == 80; },
                            .update = [](int, float) { calls += 'u'; },
                            .updatePeriod = [](int) { calls += 'p'; },
                            .shutdown = [] { calls += 's'; }};
    // listen refuses port 1, so of the three steps just the one between Start(80) and Shutdown
    // adds a 'u'.
    run("LuaQProfiler.Start(1)");
    engine.Step(0.01f);
    run("LuaQProfiler.Start(80)");
    engine.Step(0.01f);
    run("LuaQProfiler.Shutdown()");
    engine.Step(0.01f);
    run("LuaQProfiler.Update()");
    EXPECT_EQ(calls, "pusp");
    // The hooks are static and would otherwise stay in place for later tests.
    LuaQProfiler::native = {};
}

} // namespace
