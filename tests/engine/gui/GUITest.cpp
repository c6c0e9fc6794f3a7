/*
 * Plays a mouse over two overlapping buttons and a slider, and checks that a press belongs to one
 * control until its release. The panel counts what its controls report in OnGUI, and the test
 * moves the mouse between engine steps and reads the totals.
 */
#include "engine/gui/GUI.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"

#include <gtest/gtest.h>

using namespace OmbraEngine;

namespace {

struct SmallPanel final : GUIBehaviour {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    int clicks = 0, coveredClicks = 0;
    float height = 7;

    void OnGUI() override {
        // Both buttons have the same rectangle, and the first one drawn takes the press, so the
        // second count must stay 0.
        clicks += GUI::Button({0, 0, 100, 30}, "first");
        GUI::setColor(Color::green());
        coveredClicks += GUI::Button({0, 0, 100, 30}, "covered");
        height = GUI::VerticalSlider({200, 0, 30, 100}, height, 1, 3);
    }
};
constinit TypeInfo SmallPanel::Type{describe<SmallPanel, ScriptBehaviour>("SmallPanel")};

TEST(GUI, TheMouseWorksTheControlOnWhichItWasPressed) {
    Engine engine;
    SmallPanel* panel = SceneNode::Create("panel")->AddComponent<SmallPanel>();
    const auto dragMouse = [&](Vector2 from, Vector2 to) {
        // Input counts y from the bottom and the GUI from the top, so 10 becomes 710 on a screen
        // 720 high.
        engine.input.setMousePosition({from.x, 720 - from.y});
        engine.input.pressMouseButton(0);
        engine.Step(0.1f);
        engine.input.setMousePosition({to.x, 720 - to.y});
        engine.Step(0.1f);
        engine.input.releaseMouseButton(0);
        engine.Step(0.1f);
        engine.Step(0.1f);
        return std::tuple(panel->clicks, panel->coveredClicks, panel->height);
    };
    // Pressed on the button but released elsewhere: no click.
    EXPECT_EQ(dragMouse({10, 10}, {210, 10}), std::tuple(0, 0, 7.0f));
    EXPECT_EQ(dragMouse({10, 10}, {90, 20}), std::tuple(1, 0, 7.0f));
    // The slider follows the mouse beyond its own edges: y 25 of 100 on a range from 1 to 3 gives
    // 1.5. The release over the button is no click.
    EXPECT_EQ(dragMouse({210, 90}, {10, 25}), std::tuple(1, 0, 1.5f));
    EXPECT_EQ(dragMouse({210, 90}, {210, 500}), std::tuple(1, 0, 3.0f));

    ASSERT_EQ(GUI::drawn().size(), 3u);
    // White again, so the green set by the panel did not last into the next frame.
    EXPECT_EQ(GUI::drawn()[0].color, Color::white());
    EXPECT_EQ(GUI::drawn()[1].color, Color::green());
    EXPECT_THROW(GUI::Label({}, "too late"), InvalidOperationException);

    panel->setEnabled(false);
    EXPECT_EQ(dragMouse({10, 10}, {10, 10}), std::tuple(1, 0, 3.0f));
    EXPECT_TRUE(GUI::drawn().empty());
}

} // namespace
