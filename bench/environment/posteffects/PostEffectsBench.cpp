/*
 * Times whole engine frames for a camera with bloom, with bloom in a reduced viewport, or with a
 * blend of two colour tables. frameWith makes the engine and a camera and lets the equip function
 * attach and set up the effect before the first step.
 */
#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/Light.h"
#include "environment/posteffects/BloomRenderer.h"
#include "environment/posteffects/CcPsRenderer.h"

#include <benchmark/benchmark.h>

using namespace OmbraEngine;
using namespace OmbraStandardAssets::CinematicEffects;

namespace {

// A frame at 1280 x 720 that nobody looks at.
void frameWith(benchmark::State& state, void (*equip)(Camera&)) {
    Engine engine;
    // Has to come before equip, since twoTables loads one of these assets.
    PostEffectAssets::add();
    equip(*SceneNode::Create()->AddComponent<Camera>());
    for (auto _ : state) engine.Step(0.016f);
}

void bloom(Camera& camera) {
    BloomRenderer& renderer = *camera.sceneNode()->AddComponent<BloomRenderer>();
    renderer.sunLight = SceneNode::Create()->AddComponent<Light>();
    renderer.currentSettings->enableBloom = true;
}

void bloomBetweenBlackBars(Camera& camera) {
    // Leaves a tenth of the height free at each edge: 72 of 720 rows, with 576 between.
    camera.viewportRect = {0, 0.1f, 1, 0.8f};
    bloom(camera);
}

void twoTables(Camera& camera) {
    CcPsRenderer& renderer = *camera.sceneNode()->AddComponent<CcPsRenderer>();
    renderer.lutTextureA = Engine::current().resources.Load<Texture2D>(PostEffectAssets::standardTable);
    renderer.lutTextureB = make<Texture2D>(PostEffectAssets::tableWidth, PostEffectAssets::tableHeight);
    // Halfway, so that neither table has the full weight.
    renderer.lutBlend = 0.5f;
    renderer.setEnabled(true);
}

BENCHMARK_CAPTURE(frameWith, bloom, bloom);
BENCHMARK_CAPTURE(frameWith, bloomBetweenBlackBars, bloomBetweenBlackBars);
BENCHMARK_CAPTURE(frameWith, twoTables, twoTables);

} // namespace
