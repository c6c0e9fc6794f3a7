/*
 * Runs a bonus effect by key presses: T starts the burst, which switches its directions on one
 * after the other, and R brings the background back and resets the directions. A text of the nodes
 * that are on is compared after set numbers of frames, and the log is watched for children that
 * can't be found.
 */
#include "effects/motion/Fx_Bonus.h"

#include "engine/Engine.h"

#include <gtest/gtest.h>

using namespace OmbraEngine;

namespace {

TEST(Fx_Bonus, PlaysItsDirectionsInTurnAndPutsThemBack) {
    Engine engine;
    const auto inactive = [](const std::string& name, Transform* parent = nullptr) {
        SceneNode* node = SceneNode::Create(name, parent);
        node->SetActive(false);
        return node;
    };
    Fx_Bonus& bonus = *SceneNode::Create()->AddComponent<Fx_Bonus>();
    bonus.backGroundFx = inactive("back");
    bonus.fx1 = inactive("burst");
    // The fifth direction gets no children, so it appears without dots and makes the effect log
    // what it misses.
    for (int i = 0; i < 5; ++i) {
        Transform* direction = bonus.directionObjs.emplace_back(inactive(std::to_string(i)))->transform();
        for (const auto* names : {&bonus.missleObjectName, &bonus.fxObjectName})
            for (const std::string& name : *names)
                if (i < 4) inactive(name, direction);
    }
    const auto shown = [&] { // a direction with a dot for each child that is on
        std::string text = bonus.backGroundFx->activeSelf() ? "back" : "";
        if (bonus.fx1->activeSelf()) text += "burst";
        for (const Weak<SceneNode>& node : bonus.directionObjs)
            if (node->activeSelf())
                text += ' ' + *node->name() + std::string(node->branch(false).size() - 1, '.');
        return text;
    };
    std::string log;
    const auto heard = Log::received().add([&](const LogEntry& entry) { log += entry.text + '\n'; });

    engine.input.pressKey(KeyCode::T);
    // The counts add up: the first direction is on at frame 11 but not at 10, the second at 18 but
    // not at 17. The later ones follow faster.
    const std::pair<int, std::string_view> cases[]{// after so many more frames of a sixteenth of a second
                                                   {10, "burst"},
                                                   {1, "burst 0.."},
                                                   {6, "burst 0.."},
                                                   {1, "burst 0.. 1.."},
                                                   {5, "burst 0.. 1.. 2.."},
                                                   {2, "burst 0.. 1.. 2.. 3.."},
                                                   {2, "burst 0.. 1.. 2.. 3.. 4"}};
    for (const auto& [frames, expected] : cases) {
        for (int i = 0; i < frames; ++i) engine.Step(0.0625f);
        EXPECT_EQ(shown(), expected);
    }
    EXPECT_TRUE(log.starts_with("can't find missle Bottom   ")) << log;
    Log::received().remove(heard);

    bonus.directionObjs[0]->transform()->setLocalPosition({1, 2, 3});
    engine.input.pressKey(KeyCode::R);
    engine.Step(0.0625f);
    // The direction is switched on by hand to show that the reset also turned off its children: no
    // dots follow the 0.
    bonus.directionObjs[0]->SetActive(true);
    EXPECT_EQ(shown(), "back 0");
    EXPECT_EQ(bonus.directionObjs[0]->transform()->localPosition(), Vector3{});
}

} // namespace
