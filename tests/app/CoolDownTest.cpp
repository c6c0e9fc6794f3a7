/*
 * Starts cooldowns through Lua calls and checks what two images then show. One scripted batch
 * tries the numbers and the complaints about wrong arguments, and ends by starting cooldown 7. The
 * later assertions and frames build on that state, so the order of steps matters. The scripts can
 * say dial and icon because the nodes are handed over first.
 */
#include "tests/support/GameTest.h"
#include "ui/graphics/Image.h"

using namespace OmbraEngine;

namespace {

using CoolDownTest = GameTest;

TEST_F(CoolDownTest, AnImageShowsASlotWhileTheGameCountsItDown) {
    start({{"preload", R"(
        local function nothing() end
        StartGame, EarlyTickGame, TickGame, LateTickGame, ReleaseGame = nothing, nothing, nothing, nothing, nothing
        function GetGameDataSendFilter() return {} end
        return function() return true end)"}});
    UI::Image& dial = *SceneNode::Create("dial")->AddComponent<UI::Image>();
    UI::Image& icon = *SceneNode::Create("icon")->AddComponent<UI::Image>();
    give("dial", dial.sceneNode());
    give("icon", icon.sceneNode());
    check({
        {"GameUtil.AddCoolDownData(1, 2500, 1000) return GameUtil.GetCoolDownData(1)", "1, 1"},
        {"GameUtil.UpdateCoolDownData(1, 4000) return GameUtil.GetCoolDownData(1)", "4, 4"},
        {"GameUtil.ClearCoolDownData() return GameUtil.GetCoolDownData(1)", "0, 0"},
        {"GameUtil.AddCoolDownComponent(dial, 7, 1)", "AddCoolDownComponent: param 3 must be boolean"},
        {"GameUtil.AddCoolDownComponent(dial, 7, true, 4)",
         "AddCoolDownComponent: param 4 must be scenenode"},
        {"GameUtil.AddCoolDownComponent(dial, 7, true, newproxy())", "Lua traceback:", error},
        {"GameUtil.AddCoolDownData(7, 1000, 4000) dial:SetActive(false) GameUtil.AddCoolDownComponent(dial, "
         "7, true, icon)",
         ""},
    });
    EXPECT_EQ(dial.imageType(), UI::Image::ImageType::Filled);
    // The fill is the remaining share, set before a frame has passed: 1000 of 4000 is 0.25.
    EXPECT_EQ(dial.fillAmount(), 0.25f);
    EXPECT_EQ(icon.color().toColor32(), (Color32{110, 110, 110, 255}));

    // With false the dial shows the elapsed share, and the 4 that was refused above passes. Five
    // frames take about 500 off the 1000, so the fill is 1 - 500/4000 = 0.875.
    check({{"GameUtil.AddCoolDownComponent(dial, 7, false, 4, 5)", ""}});
    for (int i = 0; i < 5; ++i) frame();
    EXPECT_NEAR(dial.fillAmount(), 0.875f, 0.03f);
    // Twelve frames in all outlast the cooldown.
    for (int i = 0; i < 7; ++i) frame();
    EXPECT_EQ(dial.fillAmount(), 1);
    EXPECT_EQ(icon.color(), Color::white());
}

} // namespace
