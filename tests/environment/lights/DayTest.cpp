/*
 * Runs a TimeOfDay clock and checks what follows it: lamps under a map_4_5_LightController, and
 * sun, fog and stars. addLamp makes a glowing renderer and a particle system below the given
 * nodes, addController hands these nodes to the controller, and lampsAt sets an hour, lets the
 * engine run and writes one letter per lamp. In the lamp tests the day's speed is 0, so the hour
 * stays put while the lamps change.
 */
#include "effects/ParticleToggle.h"
#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "engine/rendering/MeshRenderer.h"
#include "engine/rendering/RenderSettings.h"
#include "environment/lights/map_4_5_LightController.h"
#include "environment/sky/TimeOfDay.h"

#include <gtest/gtest.h>

using namespace OmbraEngine;

namespace {

struct DayTest : testing::Test {
    Engine engine;
    SceneNode* map = SceneNode::Create("map");
    TimeOfDay* day = map->AddComponent<TimeOfDay>();
    std::vector<std::pair<Renderer*, ParticleSystem*>> lamps;

    void addLamp(const char* glow, const char* particles, SceneNode* glowsBelow, SceneNode* particlesBelow) {
        Renderer* renderer = SceneNode::Create(glow, glowsBelow->transform())->AddComponent<MeshRenderer>();
        renderer->setSharedMaterial(make<Material>().get());
        renderer->sharedMaterial()->SetColor("_EmissionColor", Color::white());
        SceneNode* node = SceneNode::Create(particles, particlesBelow->transform());
        lamps.emplace_back(renderer, node->AddComponent<ParticleSystem>());
        node->AddComponent<ParticleToggle>();
    }
    void addController(SceneNode* surface, SceneNode* moving) {
        // The map is switched off so that the controller gets both fields before it starts.
        map->SetActive(false);
        auto* controller = map->AddComponent<map_4_5_LightController>();
        controller->emitSurface = surface;
        controller->dynamicObjs = moving;
        map->SetActive(true);
    }
    // Six steps of 0.3 seconds, 1.8 in all, pass before the look. The colours are compared
    // exactly, so a lamp still between black and white shows as '?'.
    std::string lampsAt(float hour) { // a letter each: all lit, all dark, or in between
        for (int i = 0; i < 4; ++i) {
            day->setTime(hour);
            engine.Step(0.3f);
        }
        engine.Step(0.3f);
        engine.Step(0.3f);
        std::string shown;
        for (const auto& [renderer, particles] : lamps)
            shown += renderer->emissiveColor == Color::white() && particles->emissionEnabled    ? 'X'
                     : renderer->emissiveColor == Color::black() && !particles->emissionEnabled ? '.'
                                                                                                : '?';
        return shown;
    }
};

TEST_F(DayTest, LampsOfAllKindsComeOnAndGoOffAtTheirHours) {
    SceneNode *surface = SceneNode::Create("surface"), *moving = SceneNode::Create("moving");
    addLamp("x21N_emitCandle_2", "fx_huopenhuo_2", surface, moving);
    addLamp("x21N_emitCandle_1", "fx_huopenhuo_1", surface, moving);
    addLamp("x21N_emitHama_1", "fx_ghostFire_1", surface, moving);
    addLamp("x21N_emitFrog_1", "x21xiaohama_1", surface, moving);
    addLamp("x21N_emitBigFrog", "x21N_emitwater_1", surface, surface);
    day->speed = 0;
    addController(surface, moving);
    engine.Step(0.3f);
    // The letters follow the order of the addLamp calls: at 18.1 only x21N_emitCandle_1 burns, and
    // at 3.6 x21N_emitFrog_1 is out again while x21N_emitBigFrog still burns. 24 must give the
    // same as 23.95, so midnight puts nothing out.
    for (const auto& [hour, expected] : {std::pair{18.f, "....."},
                                         {18.1f, ".X..."},
                                         {20.1f, "XXX.."},
                                         {23.95f, "XXXXX"},
                                         {24.f, "XXXXX"},
                                         {3.6f, "XXX.X"},
                                         {6.f, "X...."},
                                         {7.3f, "....."}})
        EXPECT_EQ(lampsAt(hour), expected) << hour;
}

TEST_F(DayTest, WhatAMapLacksIsPassedOver) {
    SceneNode* surface = SceneNode::Create("surface");
    addLamp("x21N_emitBigFrog", "x21N_emitwater_1", surface, surface);
    // This node has a lamp's name but neither renderer nor particles, and the controller gets no
    // moving node; the complete lamp must still come on.
    SceneNode::Create("x21N_emitCandle_1", surface->transform());
    day->speed = 0;
    addController(surface, nullptr);
    engine.Step(0.3f);
    EXPECT_EQ(lampsAt(23.95f), "X");
}

TEST_F(DayTest, TheClockWrapsAndSunFogAndStarsFollowIt) {
    day->sun = SceneNode::Create("sun")->AddComponent<Light>();
    day->starryRenderer = SceneNode::Create("stars")->AddComponent<MeshRenderer>();
    // The keys are fractions of a day: the curve rises from 0 at six o'clock (0.25) to 2 at noon
    // (0.5).
    day->sunIntensity = day->fogDensity = AnimationCurve::Linear(0.25f, 0, 0.5f, 2);
    day->starryCurve = AnimationCurve::Linear(0, 1, 0.25f, 0);
    day->latitude = 120;
    day->speed = 0;
    engine.Step(0.1f);
    EXPECT_EQ(day->sun->intensity, 2);
    EXPECT_LT((day->sun->transform()->forward() - Vector3{0.5f, -0.866f, 0}).length(), 1e-3f);
    EXPECT_FALSE(day->starryRenderer->sceneNode()->activeSelf());

    day->setTime(23.9f);
    day->speed = 1;
    // 23.9 plus 0.2 seconds at one hour a second is 24.1, which wraps to 0.1.
    engine.Step(0.2f);
    EXPECT_NEAR(day->time(), 0.1f, 1e-4f);
    EXPECT_TRUE(day->starryRenderer->sceneNode()->activeSelf());
    EXPECT_EQ(enginePart<RenderSettings>().fogDensity, 0.1f); // as it was at noon

    // Wrapping a hair below 0 gives 24 - 1e-9, which a float rounds to 24 itself, outside the day;
    // the time has to stay below that. The infinite hour after it must leave the clock as it was.
    day->setTime(-1e-9f);
    day->setTime(INFINITY);
    EXPECT_TRUE(day->time() > 23.9f && day->time() < 24);
}

} // namespace
