/*
 * Measures what map content costs at rest, when it comes and goes, and when it is batched. Culling
 * areas and grass are set up by their own benchmarks and handed to playRestingFrames, which adds
 * the camera, lets the scene settle and counts allocations. The other two time the making and
 * destroying of grass patches, and static batching run to its end. Each makes its Engine before
 * any node.
 */
#include "tests/support/Allocations.h"

#include "engine/Engine.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/MeshFilter.h"
#include "engine/rendering/MeshRenderer.h"
#include "environment/grass/InteractiveGrass.h"
#include "environment/map/CullingArea.h"
#include "environment/map/StaticBatching.h"
#include "util/object/ReleaseLater.h"

#include <benchmark/benchmark.h>

using namespace OmbraEngine;

namespace {

// With a camera that rests at the origin. No frame should allocate.
void playRestingFrames(benchmark::State& state, Engine& engine) {
    SceneNode& eye = *SceneNode::Create();
    eye.setTag("MainCamera");
    eye.AddComponent<Camera>();
    for (int i = 0; i < 3; ++i) engine.Step(0.016f);

    // Taken after the three warm-up frames, so whatever they allocate is not counted.
    const std::size_t before = allocations;
    for (auto _ : state) engine.Step(0.016f);
    const auto allocated = static_cast<double>(allocations - before);
    // A mean, so a single allocation in every tenth frame would show as 0.1.
    state.counters["allocations per frame"] = allocated / static_cast<double>(state.iterations());
}

// So many renderers in 100 areas. With 10,000 a frame should cost at most 1.5 times what it does with 100.
void cameraAmongAreas(benchmark::State& state) {
    Engine engine;
    for (int i = 0; i < 100; ++i) {
        SceneNode& house = *SceneNode::Create(std::to_string(i));
        // Inactive while it is put together, so that the area only becomes active once its
        // triggers, objects and renderers are in place.
        house.SetActive(false);
        house.transform()->setPosition({5.0f * float(i), 0, 0});
        auto& area = *house.AddComponent<CullingArea>();
        area.triggers = {house.AddComponent<BoxCollider>()};
        area.innerObjs = {&house};
        // One renderer per house for 100, a hundred per house for 10,000; the number of areas
        // stays the same.
        for (int n = 0; n < state.range(0) / 100; ++n)
            SceneNode::Create({}, house.transform())->AddComponent<MeshRenderer>();
        house.SetActive(true);
    }
    playRestingFrames(state, engine);
}

void grassAtRest(benchmark::State& state) {
    Engine engine;
    const Ref<Mesh> blades = make<Mesh>();
    // Opposite corners of a box of 5 by 1 by 5, as wide as the spacing of the patches.
    blades->setVertices({{0, 0, 0}, {5, 1, 5}});
    for (int i = 0; i < state.range(0); ++i) {
        SceneNode& patch = *SceneNode::Create();
        // A grid of 32 columns around the camera: patch 0 lies at -80, -80 and patch 528 at the
        // origin.
        patch.transform()->setPosition({5.0f * float(i % 32 - 16), 0, 5.0f * float(i / 32 - 16)});
        patch.AddComponent<MeshFilter>()->sharedMesh = blades;
        patch.AddComponent<MeshRenderer>();
        patch.AddComponent<InteractiveGrass>();
    }
    playRestingFrames(state, engine);
}

// One search of each patch among all others would make 5,000 of them stall the frame in which they come.
void grassComesAndGoes(benchmark::State& state) {
    Engine engine;
    for (auto _ : state) {
        // A common parent lets one call destroy all the patches.
        SceneNode& map = *SceneNode::Create();
        for (int i = 0; i < state.range(0); ++i)
            SceneNode::Create({}, map.transform())->AddComponent<InteractiveGrass>();
        EngineObject::DestroyImmediate(&map);
        // Inside the timed loop, so its cost counts as part of their going.
        releaseNow();
    }
}

// A map of so many nodes, in houses of the second number of them, with a material for each 50.
void batchABigMap(benchmark::State& state) {
    for (auto _ : state) {
        state.PauseTiming();
        // On the heap, so that it can be torn down below while the clock is paused.
        auto engine = std::make_unique<Engine>();
        SceneNode& map = *SceneNode::Create();
        const Ref<Mesh> mesh = make<Mesh>();
        std::vector<Ref<Material>> materials;
        // Gives 400 materials for 20,000 nodes. The node count must be at least 50, or the
        // remainder below would divide by zero.
        for (int i = 0; i < state.range(0) / 50; ++i)
            materials.emplace_back(make<Material>())->setName(std::to_string(i));
        SceneNode* house = nullptr;
        for (int i = 0; i < state.range(0); ++i) {
            // True for node 0, so a house exists before the first node needs one. The two cases
            // make 200 houses and a single one.
            if (i % state.range(1) == 0) {
                house = SceneNode::Create("house " + std::to_string(i), map.transform());
                house->AddComponent<CullingArea>()->innerObjs = {house};
            }
            SceneNode& node = *SceneNode::Create(std::to_string(i), house->transform());
            node.setStatic(true);
            node.AddComponent<MeshFilter>()->sharedMesh = mesh;
            // Neighbours get different materials: a house of 100 nodes holds no material twice,
            // while the single house of 20,000 holds each 50 times.
            node.AddComponent<MeshRenderer>()->setSharedMaterial(materials[i % materials.size()].get());
        }
        state.ResumeTiming();
        // Steps the routine until it reports its end, so the time is that of the whole batching
        // and not of one frame's share.
        for (TaskRoutine batching = KZOmbraHelper::StaticBatching(&map, {}); batching.step();) {
        }
        state.PauseTiming();
        engine.reset();
        state.ResumeTiming();
    }
}

BENCHMARK(grassComesAndGoes)->Arg(5000)->Unit(benchmark::kMillisecond);
BENCHMARK(batchABigMap)->Args({20000, 100})->Args({20000, 20000})->Unit(benchmark::kMillisecond);
BENCHMARK(cameraAmongAreas)->Arg(100)->Arg(10000);
BENCHMARK(grassAtRest)->Arg(1000);

} // namespace
