/*
 * Scrolls a list with simulated touches, a bar, the wheel and pager commands, and compares where
 * the content ends up. The fixture leaves the view, its content and a bar as Lua globals; tests
 * change them by script, move a finger with pull and letGo or with single touches, let frames pass
 * and read the place back. With the original sizes the content's y runs from 0, where its bottom
 * is in view, to -800, where its top is, which is the vertical normalized position times -800.
 */
#include "bindings/ui/controls/module.h"
#include "host/lua/Values.h"
#include "tests/support/Pairs.h"
#include "tests/support/UITest.h"
#include "ui/controls/CenterOnChild.h"
#include "ui/controls/ScrollArrow.h"

using namespace Bindings;
using namespace OmbraEngine;
using namespace OmbraEngine::UI;

namespace {

// A view of 200 x 200 at (100, 100), at the bottom of a content that is 1000 high.
struct Scrolling : UITest<uiControlsModule> {
    // told counts the calls of onValueChanged and toldY keeps the last y, so a test can show that
    // a resting view has fallen silent.
    Scrolling() {
        EXPECT_EQ(run(R"(
            view = with(box(canvas, 100, 100, 200, 200), 'ScrollRect')
            viewport = box(view, 0, 0, 200, 200)
            with(viewport, 'Image')
            content = box(viewport, 0, 0, 200, 1000)
            view:set_viewport(viewport) view:set_content(content) view:set_horizontal(false)
            told = 0
            view:AddOmbraEventListener(view:get_onValueChanged(), function(x, y) told, toldY = told + 1, y end)
            function place() return rounded(content:expand_get_anchoredPosition()) end

            track = box(canvas, 280, 100, 20, 200) -- not in use until a test says so
            bar = with(track, 'Image', 'ScrollBar')
            bar:set_direction(2)
            bar:set_handleRect(box(track, 0, 0, 0, 0)))"),
                  "");
        playFrames(1);
    }
    // Runs after each test of this fixture, so a test that provokes a message has to take it out
    // of log itself.
    ~Scrolling() override { EXPECT_EQ(log, std::vector<std::string>()); }

    // The name must hold a live object of type T, as the result of read is dereferenced at once.
    // The guard puts the Lua stack back, and the reference stays good for as long as the object
    // exists.
    template <class T> T& global(const char* name) {
        lua_State* L = LuaInterface::wLua::L->L();
        const LuaInterface::StackGuard stack(L);
        lua_getglobal(L, name);
        return *LuaInterface::LuaValue<T*>::read(L, -1);
    }
    float contentY() { return global<RectTransform>("content").anchoredPosition().y; }

    // The first move only begins the drag. The finger stays down.
    void pull(float by) {
        // The first move of 20 isn't scrolled, so the four equal steps after it move an unhindered
        // content by exactly the given distance. Lifting is left to letGo, because holding still
        // before it turns a flick into a plain drag.
        touch({150, 200}, TouchPhase::Began);
        touch({150, 220}, TouchPhase::Moved);
        for (int step = 1; step <= 4; ++step) touch({150, 220 + by * float(step) / 4}, TouchPhase::Moved);
        m_finger = {150, 220 + by};
    }
    void letGo() { touch(m_finger, TouchPhase::Ended); }

private:
    Vector2 m_finger;
};

TEST_F(Scrolling, PropertiesReadBack) {
    const auto make = [](const char* type) {
        return fmt::format("with(box(canvas, 0, 0, 9, 9), '{}')", type);
    };
    EXPECT_EQ(run(eachPair(
                  ScrollRect::Type, make("ScrollRect"),
                  {.values = "content = content, viewport = viewport, horizontalScrollBar = bar, "
                             "verticalScrollBar = bar, onValueChanged = view:get_onValueChanged()",
                   .skipped = "normalizedPosition horizontalNormalizedPosition verticalNormalizedPosition"})),
              "");
    EXPECT_EQ(run(eachPair(ScrollBar::Type, make("ScrollBar"),
                           {.values = "handleRect = content, onValueChanged = bar:get_onValueChanged()"})),
              "");
    run("node = canvas.sceneNode");
    // curChildIndex is left out because it is checked against the number of children, and the
    // object made here has none.
    EXPECT_EQ(run(eachPair(CenterOnChild::Type, make("CenterOnChild"), {.skipped = "curChildIndex"})), "");
    EXPECT_EQ(
        run(eachPair(ScrollArrow::Type, make("ScrollArrow"),
                     {.values = "LeftArrow = node, RightArrow = node, TopArrow = node, BottomArrow = node"})),
        "");
}

// Of the 1000 units 800 are hidden, so 0.25 is y = -200. Scaled by 0.5, the content is 500 high
// and hides 300, so 1 is -300. NaN and infinity leave the place as it was.
TEST_F(Scrolling, PositionsAreFractionsOfWhatIsHidden) {
    check({
        {"view:expand_set_normalizedPosition(1, 0.25) return place()", "0, -200"},
        {"return view:expand_get_normalizedPosition()", "0, 0.25"},
        {"content:expand_set_localScale(1, 0.5, 1) view:set_verticalNormalizedPosition(1) return place()",
         "0, -300"},
        {"for _, bad in ipairs{0/0, 1/0} do view:set_verticalNormalizedPosition(bad) end return place()",
         "0, -300"},
        {"viewport:expand_set_sizeDelta(0, 0) return view:expand_get_normalizedPosition()", "0, 0"},
        {"view:OnDrag(nil)", "PointerEventData", error},
        {"view:set_onValueChanged(bar:get_onValueChanged())", "ScrollRectEvent", error},
        {"view:set_content(nil) return view:IsActive(), view:get_verticalNormalizedPosition()", "false, 0"},
    });
}

TEST_F(Scrolling, AFlickCarriesOnAndComesToRest) {
    pull(-80);
    EXPECT_EQ(run("return place()"), "0, -80");
    letGo();
    playFrames(5);
    EXPECT_LT(contentY(), -100);
    playFrames(300);
    // Comparing told as well shows that no more events come once the view rests, not just that the
    // place is steady.
    const std::string atRest = run("return told, place()");
    playFrames(3);
    EXPECT_EQ(run("return told, place()"), atRest);
    EXPECT_EQ(run("return toldY == view:get_verticalNormalizedPosition(), view:expand_get_velocity()"),
              "true, 0, 0");

    run("view:set_verticalNormalizedPosition(0) view:set_inertia(false)");
    pull(-80);
    letGo();
    playFrames(5);
    EXPECT_FLOAT_EQ(contentY(), -80);
}

TEST_F(Scrolling, AFlickGoesOnFromItsLastStep) {
    // Plays one place a frame and ends the touch at the last one, so the final move and the
    // release share a frame. The test for the last place compares addresses, which needs the loop
    // to go over the list by reference.
    const auto flick = [&](std::initializer_list<float> places, float seconds) {
        run("view:set_verticalNormalizedPosition(0)");
        TouchPhase phase = TouchPhase::Began;
        for (const float& y : places) {
            if (&y == places.end() - 1) phase = TouchPhase::Ended;
            engine.input.setTouches({{.position = {150, y}, .phase = phase}});
            engine.Step(seconds);
            phase = TouchPhase::Moved;
        }
        engine.input.setTouches({});
        playFrames(5);
        return contentY();
    };
    EXPECT_LT(flick({250, 230, 170}, 0.1f), -100);
    EXPECT_EQ(flick({250, 150}, 0.1f), 0); // the first step only begins the drag

    // The last one took a part of its frame only.
    const float steady = flick({290, 270, 250, 230, 210, 210}, 0.02f);
    EXPECT_LT(flick({290, 270, 250, 230, 210, 209}, 0.02f), steady);
    // The finger alone accounts for 60 of the difference, from 210 to 150. Asking for more than 65
    // shows that the last step also raised the speed.
    EXPECT_LT(flick({290, 270, 250, 230, 210, 150}, 0.02f), steady - 65);

    run("local trigger = with(view, 'EndDragTrigger') "
        "view:AddOmbraEventListener(trigger:get_onTrigger(), function() view:StopMovement() end)");
    // With the movement stopped at the end of the drag, what is left is the dragged distance, 170
    // - 230 = -60.
    EXPECT_NEAR(flick({250, 230, 170}, 0.1f), -60, 1e-3);
}

TEST_F(Scrolling, TheFingerThatBeganLastHasTheList) {
    run("view:set_inertia(false)");
    pull(-40);
    touch({150, 250}, TouchPhase::Began, 1);
    // Finger, y, phase and expected place. Finger 1 only begins its drag at 270, then moves the
    // list by 260 - 270 = -10. What finger 0 does in between, its release included, changes
    // nothing.
    const std::tuple<int, float, TouchPhase, float> steps[]{
        {1, 270, TouchPhase::Moved, -40}, {1, 260, TouchPhase::Moved, -50}, {0, 170, TouchPhase::Moved, -50},
        {0, 170, TouchPhase::Ended, -50}, {1, 250, TouchPhase::Moved, -60}, {1, 250, TouchPhase::Ended, -60}};
    for (const auto& [finger, y, phase, place] : steps) {
        touch({150, y}, phase, finger);
        EXPECT_NEAR(contentY(), place, 1e-3) << finger << " at " << y;
    }
}

TEST_F(Scrolling, EachMovementTypeHasItsEdge) {
    // A pull of 100 past the end goes all the way and stays for type 0, gives way to 40 and
    // returns for type 1, and doesn't move the content for type 2.
    const std::tuple<int, float, float> cases[]{{0, 100, 100}, {1, 40, 0}, {2, 0, 0}}; // pulled, and at rest
    for (const auto& [type, pulled, rests] : cases) {
        run(fmt::format(
            "view:set_movementType({}) view:set_inertia(false) view:set_verticalNormalizedPosition(0)",
            type));
        pull(100);
        EXPECT_NEAR(contentY(), pulled, 1e-3) << type;
        letGo();
        playFrames(60);
        EXPECT_NEAR(contentY(), rests, 1e-3) << type;
    }

    EventSystems::PointerEventData wheel(nullptr);
    // The loop above leaves type 2 set, so turning by -100 from -30 stops at the edge, 0, instead
    // of reaching 70.
    for (const auto& [turn, place] : {std::pair(30.0f, -30.0f), {-100, 0}}) {
        wheel.scrollDelta = {0, turn};
        global<ScrollRect>("view").OnScroll(wheel);
        EXPECT_FLOAT_EQ(contentY(), place);
    }
}

TEST_F(Scrolling, ABarFollowsAndLeads) {
    // The bar's size is the visible part, 200 / 1000 = 0.2, which makes the handle 40 of the
    // track's 200.
    run("view:set_verticalScrollBar(bar) view:set_verticalNormalizedPosition(0.5)");
    playFrames(1);
    check({
        {"return rounded(bar:get_value(), bar:get_size(), bar:get_handleRect():expand_get_rect())",
         "0.5, 0.2, 0, 0, 20, 40"},
        {"bar:set_value(0) return place()", "0, 0"},
    });
    tap(Vector2{290, 250}); // a page
    EXPECT_NEAR(contentY(), -200, 0.01);
    // After the page the value is 0.25 and the handle covers 140 to 180, so 145 grips it. It can
    // travel 160, so 80 adds 0.5, and 0.75 is y = -600.
    drag(Vector2{290, 145}, {0, 80}); // by the handle, near its edge
    EXPECT_NEAR(contentY(), -600, 0.01);
    check({
        {"bar:set_numberOfSteps(3) bar:set_value(0.4) return bar:get_value(), place()", "0.5, 0, -400"},
        {"view:set_verticalScrollBar(nil) bar:set_value(1) return place()", "0, -400"},
    });
}

TEST_F(Scrolling, TheViewportTakesTheRoomOfAHiddenBar) {
    run("view:set_verticalScrollBar(bar) view:set_verticalScrollBarVisibility(2) "
        "view:set_verticalScrollBarSpacing(5)");
    // A shown bar costs its width of 20 and the spacing of 5, leaving 175. The heights 150 and 201
    // lie on either side of the view's 200, where the bar hides and comes back.
    for (const auto& [height, expected] :
         {std::pair(1000, "true, 175"), {150, "false, 200"}, {201, "true, 175"}}) {
        run(fmt::format("content:expand_set_sizeDelta(100, {})", height));
        playFrames(1);
        EXPECT_EQ(run("return bar:get_sceneNode():get_activeSelf(), viewport:get_rect().width"), expected);
    }
    playFrames(2);
    const std::string told = run("return told");
    playFrames(3);
    EXPECT_EQ(run("return told"), told);

    // A window scaled to zero must not upset the layout: the viewport still gives up 20 + 5 units.
    // The last script then destroys the canvas from the bar's own event, while the view is passing
    // on its position.
    run(R"(window = box(canvas, 0, 0, 400, 400)
           view:get_transform():SetParent(window) track:SetParent(window)
           window:expand_set_localScale(0, 0, 0) content:expand_set_sizeDelta(100, 1000))");
    playFrames(1);
    EXPECT_EQ(run("return rounded(viewport:expand_get_offsetMax())"), "-25, 0");

    run(R"(bar:AddOmbraEventListener(bar:get_onValueChanged(), function() destroy(canvas.sceneNode) end)
           view:set_verticalNormalizedPosition(1))");
    playFrames(2);
    EXPECT_EQ(run("return view:IsDestroyed()"), "true");
}

TEST_F(Scrolling, APagerSettlesOnAChild) {
    // The listener calls ForceCenter from inside onCenterChange, so the pager has to bear being
    // called again from its own event. The eleventh child is inactive and doesn't count as a page.
    run(R"(for i = 1, 10 do box(content, 0, 0, 1, 1) end
           box(content, 0, 0, 1, 1):get_sceneNode():SetActive(false)
           pager, heard = with(view, 'CenterOnChild'), ''
           view:AddOmbraEventListener(pager:get_onCenterChange(), function(i) heard = heard .. i pager:ForceCenter(i) end)
           view:AddOmbraEventListener(pager:get_onAdjustEnd(), function() heard = heard .. '.' end))");
    // A page's place is its index divided by the number of children less MoveCount. With 10
    // children and a MoveCount of 3 the last index is 7, so moving on from 6 stops there, and
    // going back to 4 gives 4 / 7 = 0.57.
    const std::pair<const char*, const char*> steps[]{
        {"pager:set_curChildIndex(9)", "9., 1"},
        {"pager:set_curChildIndex(9) pager:set_curChildIndex(10)", ", 1"},
        {"pager:ForceCenter(9)", "., 1"},
        {"pager:set_MoveCount(3) pager:ForceCenter(6) pager:MoveNext() pager:MoveNext()", "67., 1"},
        {"pager:MovePrev()", "4., 0.57"},
        {"pager:MovePrev() pager:MovePrev() pager:set_MoveCount(2)", "10., 0"},
    };
    for (const auto& [step, expected] : steps) {
        run(std::string("heard = '' ") + step);
        playFrames(50);
        EXPECT_EQ(run("return heard, rounded(view:get_verticalNormalizedPosition())"), expected) << step;
    }
    // Takes the expected message out of log, which would otherwise fail the destructor's check.
    EXPECT_EQ(std::exchange(log, {}),
              std::vector<std::string>{"invalid curChildIndex 10, value should >= 0 and < 10"});

    pull(-130); // a child is 100 units of scrolling
    playFrames(60);
    letGo();
    playFrames(50);
    EXPECT_NEAR(contentY(), -100, 0.01);
    // Released at once, the same pull goes on by the MoveCount of 2, from page 1 to 3, where the
    // held one settled on the nearest page.
    pull(-130); // the same as a flick
    letGo();
    EXPECT_EQ(run("return pager:get_curChildIndex()"), "3");
    run("pager:ForceCenterImmediately(8)");
    playFrames(1);
    EXPECT_NEAR(contentY(), -800, 0.01);

    // Hidden in mid-swipe, it is on a page when it is shown. A slip of the finger leaves it there, also when
    // twice as many pages follow.
    pull(60);
    run("view:get_sceneNode():SetActive(false)");
    letGo();
    run("view:get_sceneNode():SetActive(true)");
    playFrames(50);
    EXPECT_NEAR(contentY(), -800, 0.01);
    run("pager:set_enabled(false)"); // only switched on in mid-swipe, it settles all the same
    pull(40);
    run("pager:set_enabled(true)");
    letGo();
    playFrames(50);
    EXPECT_NEAR(contentY(), -800, 0.01);
    run("for i = 1, 10 do box(content, 0, 0, 1, 1) end content:expand_set_sizeDelta(200, 2000)");
    pull(10);
    playFrames(60);
    letGo();
    EXPECT_EQ(run("return pager:get_curChildIndex()"), "8");

    // When the present page has gone, the way back begins at the last one.
    for (const bool swipes : {false, true}) {
        // With five pages left, child 4 is the last. Going back by the MoveCount of 2 leads to
        // child 2, at y = -200. The swipe gets there too: from the end at -300 it reaches -170,
        // and -200 is the nearest page.
        run(R"(function keep(pages)
                   for i = 0, 20 do content:GetChild(i):get_sceneNode():SetActive(i < pages) end
                   content:expand_set_sizeDelta(200, 100 * pages)
               end
               keep(20) pager:ForceCenterImmediately(15))");
        playFrames(1);
        run("keep(5)");
        playFrames(60);
        if (swipes) {
            pull(130);
            playFrames(60);
            letGo();
        } else {
            run("pager:MovePrev()");
        }
        playFrames(50);
        EXPECT_NEAR(contentY(), -200, 0.01) << swipes;
    }

    // Counts below 1 or above the number of children must still leave an index of at least 0.
    // Messages about refused indices are allowed here and removed after each round.
    for (const char* moveCount : {"-2^31", "0", "11"}) {
        run(fmt::format("pager:set_MoveCount({})", moveCount));
        pull(-900);
        letGo();
        EXPECT_EQ(run("pager:MovePrev() pager:MoveNext() return pager:get_curChildIndex() >= 0"), "true");
        std::erase_if(log, [](const std::string& line) { return line.starts_with("invalid curChildIndex"); });
    }
}

TEST_F(Scrolling, ArrowsShowAwayFromTheEnds) {
    run(R"(arrows, sides = with(view, 'ScrollArrow'), {'Left', 'Right', 'Top', 'Bottom'}
           for _, side in ipairs(sides) do arrows['set_' .. side .. 'Arrow'](arrows, SceneNode.SceneNode(side)) end)");
    // The vertical arrows go by the position value: at 0 the Bottom arrow shows, at 1 the Top one.
    // Horizontally it is Right at 0 and Left at 1, once the content, at 333, is wider than the
    // view. In between, both of a pair show.
    const std::pair<const char*, const char*> steps[]{
        {"", "Bottom"},
        {"view:set_verticalNormalizedPosition(1)", "Top"},
        {"content:expand_set_sizeDelta(333, 777) view:expand_set_normalizedPosition(0, 0.5)",
         "RightTopBottom"},
        {"view:expand_set_normalizedPosition(1, 1)", "LeftTop"},
    };
    for (const auto& [step, expected] : steps) {
        run(step);
        playFrames(1);
        EXPECT_EQ(run(R"(local shown = ''
                         for _, side in ipairs(sides) do shown = shown .. (SceneNode.Find(side) and side or '') end
                         return shown)"),
                  expected);
    }
}

} // namespace
