/*
 * Times the camera in a town of box colliders at three depths: the physics casts alone, one
 * LateTick of the camera, and a whole frame with or without a finger on the screen. Each benchmark
 * builds its own Town, whose constructor starts the game, places the boxes, sets up the camera and
 * runs it for a while before anything is measured.
 */
#include "bench/app/QuietGame.h"
#include "tests/support/Allocations.h"

#include "engine/physics/BoxCollider.h"
#include "engine/physics/Physics.h"
#include "world/camera/MainCamera.h"

#include <benchmark/benchmark.h>

using namespace OmbraEngine;

namespace {

// A hero in a town of 1,000 houses, with a wall between him and the camera.
struct Town : QuietGame {
    Town() {
        start({{"preload", R"(
            local function nothing() end
            StartGame, EarlyTickGame, TickGame, LateTickGame, ReleaseGame = nothing, nothing, nothing, nothing, nothing
            OnDragScreen, OnMainCameraTargetDistanceChanged = nothing, nothing
            function GetGameDataSendFilter() return {} end
            return function() return true end)"}});
        // A grid of 40 by 25 with steps of 20: x runs from -390 to 390 and z from -250 to 230. The
        // houses nearest to the origin are centred 10 away on both axes, so the place of the hero
        // stays free.
        for (int i = 0; i < 1000; ++i)
            box({float(i % 40) * 20 - 390, 2, float(i / 40) * 20 - 250}, {4, 4, 4});
        box({0, 2, -5}, {9, 4, 1});
        camera = MainCamera::Instance();
        camera->host = SceneNode::Create();
        camera->ControledCamObject = SceneNode::Create();
        camera->CurCam = camera->ControledCamObject->AddComponent<Camera>();
        camera->SetCameraParam(8, 80, -10);
        for (int i = 0; i < 100; ++i) frame();
    }

    static void box(Vector3 centre, Vector3 size) {
        SceneNode* node = SceneNode::Create();
        node->setLayer(OmbraAssist::LayerDef::Building);
        node->transform()->setPosition(centre);
        node->AddComponent<BoxCollider>()->setSize(size);
    }

    MainCamera* camera;
};

void cameraCastsAlone(benchmark::State& state) {
    const Town town;
    Physics& physics = enginePart<Physics>();
    const int water = MainCamera::WaterPlaneRaycastMask,
              scenery = MainCamera::SupportPlaneRaycastMask | water;
    const Vector3 pivot{0, 1.02f, 0}, look = town.camera->GetCameraParam().direction();
    // The ray down starts at a height of 5 and is cast over 5, so it ends at height 0. The start
    // of lensBack is moved forward by 0.1, the same as the third extent of its box.
    const Ray down({0, 5, 0}, {0, -1, 0}), back(pivot, -look), lensBack(pivot + look * 0.1f, -look);
    const Quaternion turn = Quaternion::LookRotation(-look);
    for (auto _ : state) {
        // Without DoNotOptimize the compiler could drop casts whose results nobody reads.
        benchmark::DoNotOptimize(physics.Raycast(down, 5, water));
        benchmark::DoNotOptimize(physics.SphereCast(back, 0.5f, 8, scenery));
        benchmark::DoNotOptimize(physics.BoxCast(lensBack, {0.308f, 0.173f, 0.1f}, turn, 8, scenery));
        benchmark::DoNotOptimize(physics.Raycast(back, 8, scenery));
    }
}

void cameraLateTick(benchmark::State& state) {
    const Town town;
    for (auto _ : state) town.camera->LateTick(0.1f);
    state.counters["distance"] = town.camera->targetDistance();
}

// A whole frame, without a finger and with one that drags to and fro.
void cameraFrame(benchmark::State& state) {
    Town town;
    std::size_t allocated = 0;
    const auto frameWith = [&](TouchPhase phase, float x) {
        if (state.range(0)) town.engine.input.setTouches({{.position{x, 300}, .phase = phase}});
        // Read after the touches are set, so that only the frame's own allocations count.
        const std::size_t before = allocations;
        town.frame();
        allocated += allocations - before;
    };
    // A drag has to begin before it can move; what this first frame allocates is thrown away by
    // the reset below.
    frameWith(TouchPhase::Began, 600);
    allocated = 0;
    int step = 0;
    // The first x is 650, the next 600 and so on, so the finger moves by 50 in every frame.
    for (auto _ : state) frameWith(TouchPhase::Moved, ++step % 2 ? 650 : 600);
    state.counters["allocations per frame"] = double(allocated) / double(state.iterations());
}

BENCHMARK(cameraCastsAlone);
BENCHMARK(cameraLateTick);
BENCHMARK(cameraFrame)->ArgName("fingers")->Arg(0)->Arg(1);

} // namespace
