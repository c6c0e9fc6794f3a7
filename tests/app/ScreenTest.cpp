/*
 * Plays touches on a panel built by a script and checks which events, listeners and pictures come
 * of them. A gesture is a Lua coroutine that TickGame resumes, so that each phase of a touch gets
 * a frame of its own. The listeners write names into the global heard, leaving out a repetition of
 * the last one, and the tests compare that list. Other tests cover values written by animation
 * clips, the scale of the root, and touches across a restart.
 */
#include "tests/support/GameTest.h"
#include "tests/support/Touch.h"
#include "tests/support/Widgets.h"
#include "ui/graphics/Image.h"
#include "ui/root/GUIRoot.h"

namespace {

// A panel with a button, a list and a button that closes it. `act` plays a function, a frame at each touch.
constexpr const char* panelScript = R"(
    local function nothing() end
    GetGameDataSendFilter, EarlyTickGame, LateTickGame, ReleaseGame = nothing, nothing, nothing, nothing
    function TickGame() if acting then assert(coroutine.resume(acting)) end end
    function act(what) acting = coroutine.create(function() what() acting = nil end) end

    heard, functions = {}, setmetatable({}, {__mode = 'k'})
    local function listen(widget, event, name, andThen)
        local function listener()
            if heard[#heard] ~= name then heard[#heard + 1] = name end
            if andThen then andThen() end
        end
        functions[listener] = true
        widget:AddOmbraEventListener(event, listener)
    end
    local function part(name, y, class)
        local widget = with(box(panel, 0, y, 200, 100), 'Image', class)
        widget:get_sceneNode():set_name(name)
        return widget
    end

    function StartGame()
        local root = GUIRoot.GetZARNRootObj()
        root:AddComponent('GraphicRaycaster')
        panel = box(root, 100, 100, 200, 300):get_sceneNode()
        panel:set_name('panel')
        button, list, close = part('button', 0, 'Button'), part('list', 100, 'ScrollRect'), part('close', 200, 'Button')
        list:set_content(box(list, 0, -900, 200, 1000))
        list:set_inertia(false)
        listen(button, button:get_onClick(), 'click')
        listen(list, list:get_onValueChanged(), 'scroll')
        listen(close, close:get_onClick(), 'close', function() SceneNode.DestroyImmediate(panel) end)
    end

    function finger(widget, ...) -- presses in its middle, moves up to each of these heights, and lets go
        local middle = widget:get_transform():TransformPoint(v3(100, 50, 0))
        local at, touch = GUIRoot.GetZARNCamera():WorldToScreenPoint(middle), SimuTouch.SimuTouch()
        local function put(phase, up)
            touch:set_phase(phase)
            touch:expand_set_position(at.x, at.y + up)
            InputEx.SetSimuTouches{touch}
            coroutine.yield()
        end
        local began, moved, ended, last = 0, 1, 3, 0
        put(began, 0)
        for _, up in ipairs{...} do put(moved, up) last = up end
        put(ended, last)
        InputEx.SetSimuTouches(nil)
        coroutine.yield()
    end
    return function() return true end
)";

struct ScreenTest : GameTest {
    ScreenTest() {
        // Both scripts form a single chunk, with widgetScript first, so that what it defines is
        // there when the panel's code runs.
        start({{"preload", std::string(widgetScript) + panelScript}});
        frame();
    }
    // Runs the action as a coroutine and returns what the listeners noted. Ten frames must be
    // enough to finish it: a drag over three heights yields six times and so needs seven. If it is
    // still under way, acting is returned in place of the list, and the comparison fails.
    std::string heardAfter(const std::string& action) {
        EXPECT_EQ(run("heard = {} act(function() " + action + " end)"), "");
        for (int i = 0; i < 10; ++i) frame();
        return run("return acting or table.concat(heard, ' ')");
    }
};

TEST_F(ScreenTest, AScriptTapsDragsAndClosesItsPanel) {
    // Notes each event that has a handler as kind:name. deliveries empties the list as it returns
    // it, so each call covers one gesture only.
    run(R"(hooked = {}
           GUIRoot.GetZARNEventSystem():AddOmbraEventListener(GameUtil.GetGameExecuteEvent(), function(kind, handler)
               if handler then hooked[#hooked + 1] = kind .. ':' .. handler:get_name() end
           end)
           function deliveries() local all = table.concat(hooked, ' ') hooked = {} return all end)");
    log.clear();
    EXPECT_EQ(heardAfter("finger(button)"), "click");
    EXPECT_EQ(run("return deliveries()"), "PointerEnter:button PointerDown:button Select:button "
                                          "PointerUp:button PointerClick:button PointerExit:button");
    // The finger goes down in the middle of the list, 50 units below its upper edge. At a scale of
    // 720 / 640 = 1.125, 65 pixels are about 58 units, so the second move already lies over the
    // close button. It is entered but gets no click, since the press belongs to the list, which
    // goes on receiving the drag. The three moves change the list's value, yet scroll is noted
    // once.
    EXPECT_EQ(heardAfter("finger(list, 20, 65, 110)"), "scroll");
    EXPECT_EQ(run("return deliveries()"),
              "Deselect:button InitializePotentialDrag:list BeginDrag:list Drag:list PointerEnter:close "
              "Drag:list Drag:list EndDrag:list PointerExit:close");
    // Dragging counts from the first move: 110 - 20 = 90 pixels, divided by 1.125 gives 80 units,
    // from -900 to -820.
    EXPECT_EQ(run("return rounded(list:get_content():expand_get_anchoredPosition())"),
              "0, -820"); // 90 pixels

    // The listener destroys the whole panel, its own button included, while the click is still
    // being delivered.
    EXPECT_EQ(heardAfter("finger(close)"), "close");
    // functions has weak keys, so it is empty only if nothing holds on to the listeners of the
    // destroyed widgets.
    EXPECT_EQ(run("collectgarbage() return next(functions)"), "nil");
    EXPECT_EQ(log, std::vector<std::string>());
}

TEST_F(ScreenTest, WhatAClipWritesIntoAWidgetShowsInTheSameFrame) {
    // Each curve has the same value at both ends, so it doesn't matter at which time the clip is
    // sampled.
    run(R"(
        function drive(widget, property, value) -- a clip that holds the property there
            local animation, clip = with(widget, 'Animation'), AnimationClip.AnimationClip()
            clip:SetCurve('', widget:GetType(), property, AnimationCurve.Linear(0, value, 1, value))
            animation:AddClip(clip, 'clip')
            animation:Play_4('clip')
        end
        local function withHandle(class)
            local widget = with(box(panel, 0, 0, 100, 20), class)
            widget.handleRect = box(widget, 0, 0, 10, 10)
            return widget
        end
        slider, bar = withHandle 'Slider', withHandle 'ScrollBar'
        bar.size = 0.5
        slider:AddOmbraEventListener(slider.onValueChanged, function(value) told = value end)
        wide = with(box(panel, 0, 0, 100, 20), 'LayoutElement', 'ContentSizeFitter')
        wide.horizontalMode = 2
        tall = with(box(panel, 0, 0, 100, 20), 'AspectRatioFitter')
        tall.mode = 1
        drive(slider, 'value', 0.75) drive(bar, 'value', 0.5)
        drive(wide.sceneNode:GetComponent('LayoutElement'), 'preferredWidth', 70)
        drive(tall, 'ratio', 0.5) drive(button.image, 'm_Color.g', 0.2))");
    // A single frame must do for both the animation and all that follows from it; a second one
    // would hide a delay.
    frame();
    // The bar's handle covers half of it, so value 0.5 puts its start at 0.5 * (1 - 0.5) = 0.25,
    // while the slider's handle sits at the value itself. A ratio of 0.5 turns the width of 100
    // into a height of 200.
    check({
        {"return told, slider.handleRect.anchorMin.x, bar.handleRect.anchorMin.x", "0.75, 0.75, 0.25"},
        {"return wide.transform.rect.width, tall.transform.rect.height", "70, 200"},
    });
    const auto* picture =
        SceneNode::Find("/ZARNRoot/Canvas/panel/button")->GetComponent<OmbraEngine::UI::Image>();
    // The colour is read from the mesh and not from the widget, to show that the picture was
    // rebuilt as well.
    EXPECT_EQ(picture->canvasRenderer()->mesh->colors[0].g, 0.2f);
}

TEST_F(ScreenTest, TheRootScalesWithTheScreenExceptOnADesktop) {
    EXPECT_EQ(GUIRoot::GetZARNRoot()->scaleFactor(), 720 / 640.0f);
    application->config.Platform = VersionMode::WINDOWS;
    // The root is built anew here, so that it is set up under the changed platform.
    run("GUIRoot.Release() GUIRoot.Init()");
    frame();
    EXPECT_EQ(GUIRoot::GetZARNRoot()->scaleFactor(), 1);
}

TEST_F(ScreenTest, ATouchArrivesAgainAfterARestart) {
    for (int game = 0; game < 2; ++game) {
        run("heard = {}");
        // Looked up in each round, because the button of the former game went with its root.
        const SceneNode* button = SceneNode::Find("/ZARNRoot/Canvas/panel/button");
        ASSERT_TRUE(button);
        tap(button);
        EXPECT_EQ(run("return unpack(heard)"), "click");

        touch(middleOf(button), TouchPhase::Began); // it stays down through the stop
        application->StopGame();
        playUntilStarted();
        EXPECT_FALSE(GUIRoot::GetZARNRoot() || SceneNode::Find("/ZARNRoot") ||
                     SceneNode::Find("/EventSystem"));
        // The finger is lifted between the games. The tap in the second round then shows that the
        // interrupted touch left nothing behind that blocks a new one.
        engine.input.setTouches({});
        application->RestartGame();
        playUntilStarted();
        frame();
    }
}

} // namespace
