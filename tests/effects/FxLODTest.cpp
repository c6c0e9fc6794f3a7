/*
 * Switches a small tree of particle systems on and off through FxLOD and ParticleToggle and checks
 * after each step which systems emit and how often each was cleared. The steps share one tree, so
 * each expected text builds on the one before.
 */
#include "effects/FxLOD.h"

#include "effects/ParticleToggle.h"
#include "engine/Engine.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

using namespace OmbraEngine;

namespace {

TEST(FxLOD, StartsStopsAndClearsParticleSystemsAndTrails) {
    Engine engine;
    SceneNode& root = *SceneNode::Create();
    const auto addSystem = [](const SceneNode& parent) {
        return SceneNode::Create({}, parent.transform())->AddComponent<ParticleSystem>();
    };
    // The second system hangs under the listed one and is in none of the lists below, so its sign
    // shows which calls reach children.
    ParticleSystem *listed = addSystem(root), *below = addSystem(*listed->sceneNode()),
                   *key = addSystem(root);
    const TrailRenderer& trail = *key->sceneNode()->AddComponent<TrailRenderer>();
    ParticleToggle& toggle = *root.AddComponent<ParticleToggle>();
    FxLOD& lod = *root.AddComponent<FxLOD>();
    lod.particleSystems = {listed, key};
    lod.allKeySceneNodes = {key->sceneNode()};
    // Three belongs to the key node: enabling at level 2 leaves its system off, enabling at level
    // 3 starts it.
    lod.priorities = {3};

    // For each system whether it emits and how often it was cleared; then the same count of the trail.
    const std::pair<std::function<void()>, std::string_view> cases[]{
        {[] {}, "+0 +0 +0 0"},
        {[&] { lod.TurnEnable(true, 2, 1, {}); }, "+1 +0 -0 0"},
        {[&] { lod.TurnEnable(false, 2, 1, {}); }, "-2 +0 -1 0"},
        {[&] { lod.TurnEnable(true, 3, 1, {}); }, "+3 +0 +2 0"},
        {[&] { toggle.TurnOn(false); }, "-3 -0 -2 0"},
        {[&] { toggle.TurnOn(true), lod.ClearTrail(); }, "+3 +0 +2 1"},
        {[&] { lod.Stop(); }, "-3 -0 -2 1"},
        {[&] { root.SetActive(false), listed->Play(); }, "-3 -0 -2 1"},
        {[&] { below->playOnAwake = false, root.SetActive(true); }, "+3 -0 +2 1"},
    };
    for (const auto& [step, expected] : cases) {
        step();
        std::string seen;
        for (const ParticleSystem* system : {listed, below, key})
            seen += fmt::format("{}{} ", system->isEmitting() ? '+' : '-', system->clearCount());
        EXPECT_EQ(seen + std::to_string(trail.clearCount()), expected);
    }
}

} // namespace
