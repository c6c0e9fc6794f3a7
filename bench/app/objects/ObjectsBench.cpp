/*
 * Times a crowd of nodes under one root: how long a frame takes while 10,000 of them move, and how
 * long it takes to destroy 100,000. The crowd comes from Lua functions that the preload script
 * defines and later chunks call; only the yardstick of the first benchmark builds its nodes in
 * C++, with a minimal component on each.
 */
#include "bench/app/QuietGame.h"
#include "tests/support/Allocations.h"

#include "host/lua/LuaState.h"
#include "world/behaviours/KZMoveBehavior.h"

#include <benchmark/benchmark.h>

using namespace OmbraEngine;

namespace {

// The least that a moving component can do.
struct Stepper final : ScriptBehaviour {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    void Update() override {
        transform()->setPosition(transform()->position() + step * FrameClock::DeltaTime);
    }
    Vector3 step{1, 0, 0};
};
// Defined after the class, because describe needs the complete type; constinit makes sure that it
// is ready before any code runs.
constinit TypeInfo Stepper::Type{describe<Stepper, ScriptBehaviour>("Stepper")};

struct Crowd : QuietGame {
    Crowd() {
        // The functions crowd, walk, wait and nothing are global on purpose: the chunks given to
        // run could not see locals of this script.
        start({{"preload", R"(
            function nothing() end
            StartGame, EarlyTickGame, TickGame, LateTickGame, ReleaseGame = nothing, nothing, nothing, nothing, nothing
            function GetGameDataSendFilter() return {} end
            function crowd(count, equip)
                local root, object = SceneNode.SceneNode('crowd'), {SetDistToHost = nothing}
                for _ = 1, count do
                    local node = SceneNode.SceneNode('one')
                    node:SetParent(root, false)
                    equip(node, GameUtil.AddKZObjectComponent(object, node))
                end
            end
            function walk(_, object) object:AddBehavior(BehaviorType.Move):expand_SetData(1e6, 0, 0, 1) end
            function wait(node) GameUtil.AddTimer(node, 1000, false, nothing) end
            return function() return true end)"}});
    }
    static void run(std::string_view chunk) { LuaInterface::wLua::L->DoString(chunk); }
};

// The frames are so short that no distance is reported but in the first.
void objectsFrame(benchmark::State& state) {
    Crowd game;
    if (state.range(0)) {
        game.run("crowd(10000, walk)");
    } else {
        const SceneNode* root = SceneNode::Create("crowd");
        for (int i = 0; i < 10'000; ++i) SceneNode::Create("one", root->transform())->AddComponent<Stepper>();
    }
    // The first frame, the one that reports a distance, has to pass before the timed loop.
    for (int i = 0; i < 3; ++i) game.engine.Step(1e-6f);
    std::size_t allocated = 0;
    for (auto _ : state) {
        const std::size_t before = allocations;
        game.engine.Step(1e-6f);
        allocated += allocations - before;
    }
    state.counters["allocations per frame"] = double(allocated) / double(state.iterations());
}

// Up to the frame that releases their references.
void objectsDestroyed(benchmark::State& state) {
    Crowd game;
    for (auto _ : state) {
        // Destroying uses the crowd up, so each iteration needs a new one, built off the clock.
        state.PauseTiming();
        game.run(state.range(0) ? "crowd(100000, wait)" : "crowd(100000, nothing)");
        // Clears away the garbage of the building now, so that less of it is left to be collected
        // in the timed part.
        game.run("collectgarbage()");
        game.frame();
        state.ResumeTiming();
        EngineObject::DestroyImmediate(SceneNode::Find("crowd"));
        game.frame();
        game.frame();
    }
}

BENCHMARK(objectsFrame)->ArgName("behaviours")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);
// A fixed count, because the library goes by the timed part alone and would not notice how long
// the building takes.
BENCHMARK(objectsDestroyed)->ArgName("timers")->Arg(0)->Arg(1)->Iterations(3)->Unit(benchmark::kMillisecond);

} // namespace
