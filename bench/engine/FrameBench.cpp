/*
 * Times the engine's handling of many small components: a whole frame that updates them, the same
 * updates called straight from a list, and building and destroying a tree of them. The difference
 * between the first two is what the engine adds to the calls.
 */
#include "engine/Engine.h"
#include "engine/SceneNode.h"

#include <benchmark/benchmark.h>

using namespace OmbraEngine;

namespace {

struct Counter : ScriptBehaviour {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    void Update() override { ++count; }
    std::int64_t count = 0;
};
constinit TypeInfo Counter::Type{describe<Counter, ScriptBehaviour>("Bench.Counter")};

// One updating component on each of so many active nodes.
struct Crowd {
    explicit Crowd(std::int64_t size) {
        for (std::int64_t i = 0; i < size; ++i)
            counters.push_back(SceneNode::Create()->AddComponent<Counter>());
        // An untimed first step, so that the timed ones meet components that have already been
        // through a frame.
        engine.Step(0.016f);
    }
    Engine engine;
    // Plain pointers that own nothing; they are valid only while the nodes live.
    std::vector<Counter*> counters;
};

void wholeFrame(benchmark::State& state) {
    Crowd crowd(state.range(0));
    for (auto _ : state) crowd.engine.Step(0.016f);
    state.SetItemsProcessed(state.iterations() * state.range(0));
}

// The yardstick: the same calls through a plain list of pointers.
void plainVirtualCalls(benchmark::State& state) {
    Crowd crowd(state.range(0));
    const std::vector<ScriptBehaviour*> components(crowd.counters.begin(), crowd.counters.end());
    for (auto _ : state)
        for (ScriptBehaviour* component : components) component->Update();
    state.SetItemsProcessed(state.iterations() * state.range(0));
}

void createAndDestroy(benchmark::State& state) {
    Engine engine;
    for (auto _ : state) {
        SceneNode* top = SceneNode::Create();
        for (std::int64_t i = 0; i < state.range(0); ++i)
            SceneNode::Create({}, top->transform())->AddComponent<Counter>();
        // One call takes the whole tree. The step after it is timed too, so that work left for the
        // end of the frame counts.
        EngineObject::Destroy(top);
        engine.Step(0.016f);
    }
    state.SetItemsProcessed(state.iterations() * state.range(0));
}

BENCHMARK(plainVirtualCalls)->Arg(10000)->Arg(100000);
BENCHMARK(wholeFrame)->Arg(10000)->Arg(100000);
BENCHMARK(createAndDestroy)->Arg(10000)->Arg(100000);

} // namespace
