#include "bindings/LuaHost.h"
#include "engine/Engine.h"

#include <benchmark/benchmark.h>

namespace {

// A whole state with every bound class, as each start and restart of the game makes one.
void openAndCloseLua(benchmark::State& state) {
    OmbraEngine::Engine engine;
    for (auto _ : state) {
        Bindings::openLua();
        Bindings::closeLua();
    }
}
BENCHMARK(openAndCloseLua)->Unit(benchmark::kMillisecond);

} // namespace
