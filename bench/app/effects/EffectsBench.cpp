/*
 * Times effects in three ways: copying and destroying a template directly, playing and stopping
 * the same effect through the pool, and running frames full of beams and trails. The first two
 * share a bundle that is generated as text, written to the game's folder and loaded by its path.
 * The third needs no game, only an engine and components that it sets up in code.
 */
#include "bench/app/QuietGame.h"
#include "tests/support/Allocations.h"

#include "assets/ResourceManager.h"
#include "effects/FxCacheMan.h"
#include "effects/FxLinkingEffectMan.h"
#include "effects/FxOne.h"
#include "effects/meshes/SimpleTrail.h"
#include "util/object/ReleaseLater.h"

#include <benchmark/benchmark.h>
#include <fmt/format.h>

using namespace OmbraEngine;

namespace {

constexpr const char* blastPath = "fx/blast.ombext";

// A running game, and a template of so many nodes: below its root are particle systems, of which each seventh
// is a key object.
struct GameWithABlast : QuietGame {
    explicit GameWithABlast(std::int64_t nodes = 50) {
        std::string children, systems, keys, priorities;
        // The root counts as one of the nodes, so 50 nodes give 49 children. Those with the
        // numbers 0, 7, 14 and so on up to 42 become key objects, with the priorities 0 to 6.
        for (int i = 0; i < nodes - 1; ++i) {
            children += fmt::format("<child as='node{0}'><component class='ParticleSystem' as='system{0}'/>"
                                    "<component class='ParticleSystemRenderer'/></child>",
                                    i);
            systems += fmt::format("<item value='system{}'/>", i);
            if (i % 7 != 0) continue;
            keys += fmt::format("<item value='node{}'/>", i);
            priorities += fmt::format("<item value='{}'/>", i / 7);
        }
        // The lists refer to the children by the names that their "as" attributes give them, so
        // the numbers in all the strings must agree.
        write(std::string("assets/") + blastPath,
              fmt::format("<bundle name='blast'><asset class='SceneNode'><component class='FxLOD'>"
                          "<particleSystems>{}</particleSystems><allKeySceneNodes>{}</allKeySceneNodes>"
                          "<priorities>{}</priorities></component>{}</asset></bundle>",
                          systems, keys, priorities, children));
        start({{"preload", "function GetGameDataSendFilter() return {} end function StartGame() end "
                           "function EarlyTickGame() end function TickGame() end function LateTickGame() end "
                           "function ReleaseGame() end return function() return true end"}});
        blast = AssetUtility::ResourceManager::Instance().LoadResourceManually(blastPath).asset;
    }
    Ref<EngineObject> blast;
};

void cloneAndDestroy(benchmark::State& state) {
    const GameWithABlast game;
    for (auto _ : state) {
        EngineObject::DestroyImmediate(EngineObject::Instantiate(game.blast.get()));
        // Inside the loop, so that releases which were put off are paid for by the iteration that
        // caused them.
        releaseNow();
    }
}

// With 50 nodes it should cost at most 0.6 of that.
void playAndStop(benchmark::State& state) {
    GameWithABlast game(state.range(0));
    FxCacheMan& pool = FxCacheMan::Instance();
    FxOne* player = pool.RequestFx(blastPath, 0);
    // The effect is not there at once, so frames run until the player has it. The timed loop runs
    // no frames and could not wait for it.
    player->Play(-1);
    while (!player->mFx) game.frame();
    player->Stop();
    for (auto _ : state) {
        player = pool.RequestFx(blastPath, 0);
        player->Play(2);
        player->Stop();
        releaseNow();
    }
}

// So many flickering beams whose targets move, and as many trails. Ten times as many should cost at most 15
// times as much, and no frame should allocate.
void beamsAndTrails(benchmark::State& state) {
    Engine engine;
    SceneNode& eye = *SceneNode::Create();
    eye.setTag("MainCamera");
    eye.AddComponent<Camera>()->transform()->setPosition({0, 0, -40});

    const Ref<Material> light = make<Material>();
    std::vector<Transform*> targets;
    // Each round makes one trail and one beam that ends at that trail's node, so moving one target
    // keeps both busy.
    for (int i = 0; i < state.range(0); ++i) {
        targets.push_back(SceneNode::Create()->AddComponent<SimpleTrail>()->transform());
        auto& beam = *SceneNode::Create()->AddComponent<FxLinkingEffect>();
        beam.material = light;
        beam.numSegments = 16;
        beam.CreateInitialCtrlPoints();
        beam.AddWaveSetting();
        beam.animSettings = {{0}, {1}};
        beam.widthCurve = beam.waveFactorCurve = beam.turbulenceFactorCurve =
            AnimationCurve::Constant(0, 1, 0.1f);
        auto& driver = *beam.sceneNode()->AddComponent<FxLinkingEffectMan>();
        driver.SetAllLinkingEffects({&beam});
        driver.SetLinkingTransforms(beam.transform(), targets.back());
        driver.Play();
    }
    const auto frame = [&] {
        // Three degrees a frame, and 120 frames make the full circle, so the wrap from 357 back to
        // 0 is a step like the others. At frame 30 the turn is 90 degrees and the targets are at
        // (0, 10, 0).
        const Quaternion turn = Quaternion::Euler(0, 0, 3 * float(engine.time.frameCount % 120));
        for (Transform* target : targets) target->setPosition(turn * Vector3{10, 0, 0});
        engine.Step(0.016f);
    };
    for (int i = 0; i < 120; ++i) frame(); // until the trails have their length

    // Read only after the warm-up, since trails that still grow may allocate.
    const std::size_t before = allocations;
    for (auto _ : state) frame();
    const auto allocated = static_cast<double>(allocations - before);
    state.counters["allocations per frame"] = allocated / static_cast<double>(state.iterations());
}

BENCHMARK(cloneAndDestroy);
BENCHMARK(playAndStop)->Arg(4)->Arg(31)->Arg(50);
BENCHMARK(beamsAndTrails)->Arg(100)->Arg(1000);

} // namespace
