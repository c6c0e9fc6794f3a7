/*
 * Times rays cast straight down while a collider moves or new ones are added, and counts the
 * allocations of frames in which nothing changes. Each benchmark starts from a Floor, which owns
 * the engine and lays the tiles; layARow takes an empty one just for its engine and physics.
 */
#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/Physics.h"
#include "tests/support/Allocations.h"

#include <benchmark/benchmark.h>

using namespace OmbraEngine;

namespace {

// A square of resting tiles, laid row by row.
struct Floor {
    // Rounded up, so 1000 tiles give a side of 32 with 8 tiles in the last row. Without tiles the
    // side is 0, but then the loop that divides by it does not run.
    explicit Floor(std::int64_t tiles) : side(int(std::ceil(std::sqrt(tiles)))) {
        for (int i = 0; i < tiles; ++i) {
            SceneNode* tile = SceneNode::Create();
            tile->transform()->setPosition({float(i % side), 0, float(i / side)});
            tile->AddComponent<BoxCollider>();
        }
        physics.Raycast({}); // places them
    }
    // Has to stand above physics, which is fetched from the engine while the members are
    // initialised.
    Engine engine;
    Physics& physics = enginePart<Physics>();
    int side;
};

// Ten centimetres a step, in a circle over most of the floor.
void castDownAndMove(benchmark::State& state) {
    Floor floor(state.range(0));
    SceneNode* character = SceneNode::Create();
    character->setLayer(1);
    character->AddComponent<CapsuleCollider>();
    const float middle = float(floor.side) / 2, radius = 0.8f * middle;
    double angle = 0;
    for (auto _ : state) {
        // An arc divided by its radius is an angle: with 1000 tiles the radius is 12.8 and a step
        // about 0.0078 radians.
        angle += 0.1 / radius;
        const Vector3 above{middle + radius * float(std::cos(angle)), 3,
                            middle + radius * float(std::sin(angle))};
        const auto hit = floor.physics.Raycast({above, {0, -1, 0}}, 50, 1);
        // The circle must stay over the tiles, as value() needs a hit. Moving the collider here
        // means that the next cast follows a change.
        character->transform()->setPosition(hit.value().point + Vector3::up());
    }
}

// As scripts put things on the ground: with a cast between each and the next.
void layARow(benchmark::State& state) {
    for (auto _ : state) {
        Floor floor(0);
        for (int i = 0; i < state.range(0); ++i) {
            SceneNode* post = SceneNode::Create();
            post->transform()->setPosition({2.0f * float(i), 0, 0});
            post->AddComponent<BoxCollider>();
            floor.physics.Raycast({{2.0f * float(i), 3, 0}, {0, -1, 0}}).value();
        }
    }
    state.SetItemsProcessed(state.iterations() * state.range(0));
}

void restingFrame(benchmark::State& state) {
    Floor floor(state.range(0));
    floor.engine.Step(0.016f);
    // Summed over the whole run, not averaged per frame.
    std::size_t taken = 0;
    for (auto _ : state) {
        const std::size_t before = allocations;
        floor.engine.Step(0.016f);
        taken += allocations - before;
    }
    state.counters["allocations"] = double(taken);
}

BENCHMARK(castDownAndMove)->Arg(1000)->Arg(100000);
BENCHMARK(layARow)->Arg(1000)->Arg(100000);
BENCHMARK(restingFrame)->Arg(10000);

} // namespace
