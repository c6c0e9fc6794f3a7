#include "app/Lists.h"
#include "engine/Engine.h"
#include "host/lua/LuaHost.h"

#include <benchmark/benchmark.h>

namespace {

// A whole state with every bound class, as each start and restart of the game makes one.
void openAndCloseLua(benchmark::State& state) {
    OmbraEngine::Engine engine;
    for (auto _ : state) {
        LuaInterface::openLua(Lists::modules());
        LuaInterface::closeLua();
    }
}
BENCHMARK(openAndCloseLua)->Unit(benchmark::kMillisecond);

} // namespace
