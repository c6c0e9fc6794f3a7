/*
 * Times whole frames of a started game whose Lua callbacks are empty: once with nothing else to
 * do, and once with a number of global timers added beforehand. Both go through QuietGame, so
 * ordinary log lines do not mix with the results.
 */
#include "bench/app/QuietGame.h"
#include "tests/support/Allocations.h"

#include "host/lua/LuaState.h"

#include <benchmark/benchmark.h>

namespace {

constexpr const char* emptyGame = "function GetGameDataSendFilter() return {} end function StartGame() end "
                                  "function EarlyTickGame() end function TickGame() end function "
                                  "LateTickGame() end function ReleaseGame() end "
                                  "return function() return true end";

// What the host itself costs in a frame of a game that does nothing.
void idleFrame(benchmark::State& state) {
    QuietGame game;
    game.start({{"preload", emptyGame}});
    // Read after the start, so that the allocations of starting the game are left out.
    const std::size_t before = allocations;
    for (auto _ : state) game.frame();
    state.counters["allocations per frame"] =
        static_cast<double>(allocations - before) / static_cast<double>(state.iterations());
}

void timersFire(benchmark::State& state) {
    QuietGame game;
    game.start({{"preload", emptyGame}});
    // All the callbacks count up the same local of the chunk, so each does next to nothing itself.
    const std::string chunk =
        "local fired = 0 for i = 1, " + std::to_string(state.range(0)) +
        " do GameUtil.AddGlobalTimer(0.001, false, function() fired = fired + 1 end) end";
    LuaInterface::wLua::L->DoString(chunk);
    for (auto _ : state) game.frame();
    state.SetItemsProcessed(state.iterations() * state.range(0));
}

BENCHMARK(idleFrame);
BENCHMARK(timersFire)->Arg(1000)->Arg(10000)->Arg(100000);

} // namespace
