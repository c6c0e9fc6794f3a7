/*
 * Checks three things that react to the state of the screen or platform: the choice of the sleep
 * timeout, the events for changes of size and orientation, and the showing of nodes by platform.
 * Each test gets a new engine, but the manager, the event handler and the forced platform are
 * static. Tests therefore clear them through StopGameCleaner or set them back by hand.
 */
#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "host/StartConfig.h"
#include "host/StopGameCleaner.h"
#include "host/screen/GlobalEventHandler.h"
#include "host/screen/SleepTimeoutManager.h"
#include "host/screen/UIVersionVisibility.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

using namespace OmbraEngine;

namespace {

struct ScreenTest : testing::Test {
    Engine engine;
};

TEST_F(ScreenTest, TheStrongestWishDecidesWhenItSleeps) {
    SleepTimeoutManager& manager = SleepTimeoutManager::Instance();
    struct Wish {
        int priority, seconds;
    };
    // The higher priority wins, whatever its time. Among equals the longer time wins, with -1
    // above 60 and -2 below it. Wishes of negative priority do not count, and -2 remains, as it
    // does when no controller is left.
    const struct {
        Wish a, b;
        int applied;
    } cases[] = {
        {{20000, -1}, {30000, 120}, 120}, {{10000, 60}, {10000, 300}, 300}, {{10000, -2}, {10000, 60}, 60},
        {{10000, 60}, {10000, -1}, -1},   {{10000, 60}, {20000, -2}, -2},   {{-1, 60}, {-5, -1}, -2},
    };
    for (const auto& c : cases)
        for (const bool swapped : {false, true}) {
            const int a = manager.addController(), b = manager.addController();
            manager.setController(swapped ? b : a, c.a.priority, c.a.seconds);
            manager.setController(swapped ? a : b, c.b.priority, c.b.seconds);
            EXPECT_EQ(engine.screen.sleepTimeout, c.applied);
            manager.removeController(a);
            manager.removeController(b);
            EXPECT_EQ(engine.screen.sleepTimeout, -2);
        }

    const int old = manager.addController();
    manager.setController(old, 0, -1);
    StopGameCleaner::ClearAll();
    EXPECT_EQ(engine.screen.sleepTimeout, -2);
    // Ids go on rising after the clearing. An owner that still holds an old one can therefore not
    // change a newer controller by mistake, and its wish is ignored.
    EXPECT_GT(manager.addController(), old);
    manager.setController(old, 0, -1);
    EXPECT_EQ(engine.screen.sleepTimeout, -2);
}

TEST_F(ScreenTest, ItsChangesAreToldOnceTheSizeFirst) {
    const OmbraEngine::Scene map = engine.scenes.CreateScene("map");
    // Makes the handler come into being while this scene is the active one.
    engine.scenes.SetActiveScene(map);
    const Ref<GlobalEventHandler> events = GlobalEventHandler::Instance();
    engine.scenes.UnloadScene(map); // it outlives the scene of its first use
    std::string heard;
    events->OnScreenOrientationChange.add(
        [&](int from, int to) { heard += fmt::format("{}>{} ", from, to); });
    // Fails on purpose: neither the next listener for the size nor those for the orientation may
    // miss their event because of it.
    events->OnScreenResolutionChange.add([](int, int, int, int) { throw std::runtime_error("not ready"); });
    const auto size = events->OnScreenResolutionChange.add(
        [&](int oldWidth, int, int, int newHeight) { heard += fmt::format("{}/{} ", oldWidth, newHeight); });
    engine.Step(0);
    EXPECT_EQ(heard, "");
    engine.screen.height = 1280;
    engine.screen.orientation = OmbraEngine::ScreenOrientation::Portrait;
    engine.Step(0);
    engine.Step(0);
    // The size is told before the orientation although its listener was added later. The second
    // Step adds nothing, as a change is told once.
    EXPECT_EQ(heard, "1280/1280 3>1 ");
    events->OnScreenResolutionChange.remove(size);
    engine.screen.width = 1;
    engine.Step(0);
    EXPECT_EQ(heard, "1280/1280 3>1 ");

    StopGameCleaner::ClearAll();
    engine.Step(0);
    EXPECT_TRUE(events->destroyed());
    EXPECT_FALSE(GlobalEventHandler::Instance()->destroyed());
}

TEST_F(ScreenTest, ShowsWhatIsMeantForThePlatform) {
    SceneNode* node = SceneNode::Create("for phones");
    auto* visibility = SceneNode::Create("panel")->AddComponent<UIVersionVisibility>();
    // The empty entry comes first, so it must be skipped without stopping the walk to the node
    // behind it.
    visibility->ControlledObjects = {nullptr, node};
    visibility->AndroidNormalShow = visibility->WindowsEvaluationShow = true;
    // The first frame runs Start. Further down the test calls it by hand, to have the choice made
    // again.
    engine.Step(0);
    EXPECT_TRUE(node->activeSelf());
    EXPECT_EQ(node->layer(), 5);

    // For Windows just the evaluation flag is set, so the node is hidden and moved to layer 31
    // until evaluation mode is forced.
    VersionMode::ForcedPlatform = VersionMode::WINDOWS;
    visibility->Start();
    EXPECT_FALSE(node->activeSelf());
    EXPECT_EQ(node->layer(), 31);
    VersionMode::ForceEvaluationMode = true;
    visibility->Start();
    EXPECT_TRUE(node->activeSelf());
    // Both are static and would otherwise carry over into later tests.
    VersionMode::ForcedPlatform = VersionMode::DEFAULT;
    VersionMode::ForceEvaluationMode = false;
}

} // namespace
