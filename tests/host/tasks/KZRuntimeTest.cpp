/*
 * Checks that a routine started on the shared KZRuntime advances with the engine's frames until
 * StopGameCleaner clears it, and which scene node the runtime lives on.
 */
#include "host/tasks/KZRuntime.h"
#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "host/StopGameCleaner.h"

#include <gtest/gtest.h>

using namespace OmbraEngine;

namespace {

Routine count(int& frames) {
    for (;; co_await nextFrame()) ++frames;
}

TEST(KZRuntimeTest, RoutinesWithoutAHomeEndWithTheGame) {
    Engine engine;
    int frames = 0;
    KZRuntime::Instance()->StartRoutine(count(frames));
    EXPECT_EQ(KZRuntime::Instance()->name(), "KZRuntime");
    engine.Step(0);
    // Without this the next step would make it 3.
    StopGameCleaner::ClearAll();
    engine.Step(0);
    EXPECT_EQ(frames, 2);

    SceneNode* shared = SceneNode::Create("KZFunction");
    EXPECT_EQ(KZRuntime::Instance()->sceneNode(), shared);
}

} // namespace
