/*
 * Plays fingers, the mouse and keys into an event system over a small layout and compares the
 * events that reach Lua listeners, in order. Listeners append "node:kind" to the Lua table heard;
 * a test moves the input, steps frames and then takes that text, which empties the table. A
 * raycaster of its own finds the nodes under a pointer. Later tests interfere from inside
 * listeners, by destroying nodes or by switching the system off in the middle of a press.
 */
#include "bindings/engine/module.h"
#include "bindings/engine/ui/module.h"
#include "bindings/ui/module.h"
#include "engine/KeyCode.h"
#include "gameutil/GameUtil.h"
#include "host/StopGameCleaner.h"
#include "tests/support/LuaTest.h"
#include "tests/support/Pairs.h"
#include "tests/support/Touch.h"

using namespace OmbraEngine;
using namespace OmbraEngine::EventSystems;

namespace {

// Hits every active rectangle below its node, the later ones in front.
struct RectRaycaster : BaseRaycaster {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    // Without a camera, pointer positions are compared with the rectangles directly in screen
    // coordinates.
    Camera* eventCamera() override { return nullptr; }
    void Raycast(const PointerEventData& pointer, std::vector<RaycastResult>& results) override {
        // Depth grows in the order of the branch, so a child lies in front of its parent: at (200,
        // 200) the list gets 1 and the button 2.
        int depth = 0;
        for (SceneNode* node : sceneNode()->branch(false))
            if (auto* rectangle = node->GetComponent<RectTransform>())
                if (RectTransformUtility::RectangleContainsScreenPoint(*rectangle, pointer.position, nullptr))
                    results.push_back({.sceneNode = node, .module = this, .depth = ++depth});
    }
};
// constinit makes the compiler refuse an initialisation at run time, so the type is complete
// before other static objects are set up.
constinit TypeInfo RectRaycaster::Type{describe<RectRaycaster, BaseRaycaster>("Test.RectRaycaster")};

// A list of 300 x 300 around (200, 200) with a button of 100 x 100 in its middle, and a slot at (600, 200).
class UIEventsTest : public LuaTest<Bindings::engineModule, Bindings::engineUiModule, Bindings::uiModule> {
protected:
    void SetUp() override {
        GameUtil::Register(LuaInterface::wLua::L->L());
        SceneNode* screen = SceneNode::Create("screen");
        screen->AddComponent<RectRaycaster>();
        list = box("list", screen, {200, 200}, 300);
        button = box("button", list, {}, 100);
        slot = box("slot", screen, {600, 200}, 100);
        give("system", addEventSystem());
        // The chunk below stores the current input module in a global, so a frame is played first.
        frame();
        // on adds a new trigger with each call and returns it, so that a test can disable or
        // destroy it later. hear goes through on for each word, which means that a kind named
        // twice gets two listeners.
        ASSERT_EQ(run(R"(
            module, heard = system.currentInputModule, {}
            destroy = package.loaded['OmbraEngine.Object'].DestroyImmediate
            function on(node, kind, listener)
                local trigger = node:AddComponent(kind .. 'Trigger')
                trigger:AddOmbraEventListener(trigger.onTrigger, listener)
                return trigger
            end
            function hear(node, kinds)
                for kind in kinds:gmatch('%S+') do
                    on(node, kind, function() heard[#heard + 1] = node.name .. ':' .. kind end)
                end
            end
            function hookUp(listener) system:AddOmbraEventListener(GameUtil.GetGameExecuteEvent(), listener) end
        )"),
                  "");
    }

    // The position is relative to the parent: {} puts the button in the middle of the list, at
    // (200, 200) on the screen. The node also becomes a Lua global of the same name.
    SceneNode* box(const char* name, SceneNode* parent, Vector2 position, float side) {
        SceneNode* node = SceneNode::Create(name, parent->transform());
        RectTransform* rectangle = node->AddComponent<RectTransform>();
        rectangle->setSizeDelta({side, side});
        rectangle->setAnchoredPosition(position);
        give(name, node);
        return node;
    }
    void frame(float seconds = 0.02f) { engine.Step(seconds); }
    // Empties the table as it reads it, so each comparison covers what has happened since the last
    // one. A call whose result is dropped discards the events so far.
    std::string heard() { return run("local text = table.concat(heard, ' ') heard = {} return text"); }

    SceneNode *list, *button, *slot;
};

TEST_F(UIEventsTest, AFingerEntersPressesClicksDragsAndDrops) {
    run(R"(
        hear(button, 'PointerEnter PointerExit PointerDown PointerUp PointerClick')
        hear(list, 'PointerEnter PointerExit InitializePotentialDrag BeginDrag Drag EndDrag')
        hear(slot, 'Drop')
    )");
    const std::string press =
        "button:PointerEnter list:PointerEnter button:PointerDown list:InitializePotentialDrag ";
    // The exits come after the click, because a lifted finger no longer hovers over anything.
    const std::string click =
        press + "button:PointerUp button:PointerClick button:PointerExit list:PointerExit";
    tap(button);
    EXPECT_EQ(heard(), click);
    // A drag starts at a distance of 5, so 4 still counts as a tap.
    drag(button, {4, 0}); // less than the threshold
    EXPECT_EQ(heard(), click);
    drag(button, {5, 0}, 1); // the list takes the finger from its button
    EXPECT_EQ(
        heard(),
        press + "list:BeginDrag button:PointerUp list:Drag list:EndDrag button:PointerExit list:PointerExit");
    // Four steps of 100 lead to x = 300, 400, 500 and 600. The first leaves the button, which ends
    // at 250, and starts the drag; the second leaves the list, which ends at 350. The last is over
    // the slot, which gets the Drop before the list gets its EndDrag. The button had its PointerUp
    // when the drag began and gets no click.
    drag(button, {400, 0}, 4);
    EXPECT_EQ(heard(), press +
                           "button:PointerExit list:BeginDrag button:PointerUp list:Drag list:PointerExit "
                           "list:Drag list:Drag list:Drag slot:Drop list:EndDrag");
    EXPECT_TRUE(log.empty());
}

TEST_F(UIEventsTest, ALastStepIsDraggedBeforeItsRelease) {
    // The listener runs on each press, so the global isLoose decides case by case whether the
    // threshold applies.
    run(R"(hear(button, 'PointerUp PointerClick') hear(list, 'BeginDrag Drag EndDrag') hear(slot, 'Drop')
           on(list, 'InitializePotentialDrag', function(e) e.useDragThreshold = not isLoose end))");
    const std::string taken = "list:BeginDrag button:PointerUp list:Drag ";
    const std::string clicked = "button:PointerUp button:PointerClick";
    // In the first case, the release at 400 is itself a step: it brings a second Drag and only
    // then the Drop. In the second, the finger first moves in the step that lifts it, and 20 is
    // enough to begin a drag there. In the third, 4 without a threshold would be a drag, but as it
    // comes with the release it remains a click. In the last, a move of 1 has already begun the
    // drag, so the release adds one more Drag.
    const struct {
        float moved, released; // so far from the press
        const char* isLoose;   // it is dragged without a threshold
        std::string heard;
    } cases[]{
        {20, 400, "false", taken + "list:Drag slot:Drop list:EndDrag"},
        {0, 20, "false", taken + "list:EndDrag"},
        {0, 4, "true", clicked}, // a tap that trembles
        {1, 4, "true", taken + "list:Drag list:EndDrag"},
    };
    for (const auto& [moved, released, isLoose, expected] : cases) {
        SCOPED_TRACE(fmt::format("{} {} {}", moved, released, isLoose));
        run(fmt::format("isLoose = {}", isLoose));
        touch({200, 200}, TouchPhase::Began);
        touch({200 + moved, 200}, TouchPhase::Moved);
        touch({200 + released, 200}, TouchPhase::Ended);
        EXPECT_EQ(heard(), expected);
        // The finger must be gone before the mouse plays the same case, because the mouse isn't
        // followed while there are touches.
        engine.input.setTouches({});

        engine.input.setMousePosition({200, 200});
        engine.input.pressMouseButton(0);
        frame();
        engine.input.setMousePosition({200 + moved, 200});
        frame();
        engine.input.setMousePosition({200 + released, 200});
        // Released in the same frame as the last move, like the finger that ends at a new
        // position.
        engine.input.releaseMouseButton(0);
        frame();
        EXPECT_EQ(heard(), expected) << "by the mouse";
    }

    // A cancelled finger ends its drag without a further Drag, although its position has jumped to
    // (0, 0).
    touch({200, 200}, TouchPhase::Began);
    touch({220, 200}, TouchPhase::Moved);
    touch({0, 0}, TouchPhase::Canceled);
    EXPECT_EQ(heard(), taken + "list:EndDrag");
}

TEST_F(UIEventsTest, AClickEndsOnTheNodeWhereItBeganAndEachFingerHasItsOwn) {
    run("hear(list, 'PointerClick') hear(slot, 'PointerClick')");
    // Pressed on the slot and let go over the list: the nodes differ, so neither is clicked.
    drag(slot, {-400, 0});
    EXPECT_EQ(heard(), "");
    // The button has no click listener, so the press counts for the list. The finger ends at x =
    // 300, outside the button but still on the list, and the click is valid.
    drag(button, {100, 0}); // from the child that hands its click up
    EXPECT_EQ(heard(), "list:PointerClick");

    // Finger 3 stays on the button, 4 is lifted and 5 lies on nothing, hence true, false, false.
    // The call without a number asks about the mouse.
    touch({200, 200}, TouchPhase::Began, 3);
    touch({600, 200}, TouchPhase::Began, 4);
    touch({900, 900}, TouchPhase::Began, 5);
    touch({600, 200}, TouchPhase::Ended, 4);
    EXPECT_EQ(heard(), "slot:PointerClick");
    EXPECT_EQ(
        run("local over = system.IsPointerOverSceneNode_2 "
            "return over(system, 3), over(system, 4), over(system, 5), system:IsPointerOverSceneNode()"),
        "true, false, false, false");
}

TEST_F(UIEventsTest, ASimulatedFingerReachesUnderItsOwnWidget) {
    // A simulated finger passes through a node with this tag to what lies behind it, while the
    // real tap below still clicks the button.
    button->setTag("FingerSimulator");
    run("hear(button, 'PointerClick') hear(list, 'PointerClick')");
    tap(button);
    // Lets a frame pass between the real tap and the simulated finger.
    frame();
    for (const TouchPhase phase : {TouchPhase::Moved, TouchPhase::Ended}) { // a new one presses in any phase
        InputEx::SetSimuTouches({{.position = {200, 200}, .phase = phase}});
        frame();
    }
    InputEx::SetSimuTouches({});
    EXPECT_EQ(heard(), "button:PointerClick list:PointerClick");
}

TEST_F(UIEventsTest, WhoseEndIsMissedIsLetGoWithoutAClick) {
    run("hear(slot, 'PointerDown PointerUp PointerClick') "
        "hear(list, 'PointerDown BeginDrag Drag EndDrag Drop PointerClick')");
    // The list given is all there is for that frame: a finger left out of it is gone without
    // having reported an end.
    const auto play = [&](std::vector<SimuTouch> touches) {
        InputEx::SetSimuTouches(std::move(touches));
        frame();
        return heard();
    };
    // With y fixed at 200, an x of 600 is on the slot, 200 on the list and 900 on nothing.
    const auto finger = [](float x, TouchPhase phase) {
        return SimuTouch{.position = {x, 200}, .phase = phase};
    };
    using enum TouchPhase;
    EXPECT_EQ(play({finger(600, Began)}), "slot:PointerDown");
    EXPECT_EQ(play({}), "slot:PointerUp");

    // Fingers are known by their place in the list: what the second held is let go when the first has gone.
    EXPECT_EQ(play({finger(900, Began), finger(600, Began)}), "slot:PointerDown");
    EXPECT_EQ(play({finger(900, Ended), finger(600, Stationary)}), "");
    // The finger at 600 has moved up to the first place and so has a new number. What the second
    // place held is let go without a click, and the same finger presses again as a new one.
    EXPECT_EQ(play({finger(600, Stationary)}), "slot:PointerUp slot:PointerDown");
    // Real touches come before simulated ones, so this one pushes the finger at 600 back to the
    // second place, with the same effect.
    engine.input.setTouches({{.fingerId = 7, .position = {900, 900}, .phase = Began}});
    EXPECT_EQ(play({finger(600, Stationary)}), "slot:PointerUp slot:PointerDown");
    EXPECT_EQ(play({finger(600, Ended)}), "slot:PointerUp slot:PointerClick");
    engine.input.setTouches({{.fingerId = 7, .position = {900, 900}, .phase = Ended}});
    play({});

    // One that begins elsewhere isn't the one that had the number before.
    EXPECT_EQ(play({finger(600, Began)}), "slot:PointerDown");
    // Began under a number that is still held means a new finger: the slot is let go without a
    // click before the list is pressed.
    EXPECT_EQ(play({finger(200, Began)}), "slot:PointerUp list:PointerDown");
    EXPECT_EQ(play({finger(200, Ended)}), "list:PointerClick");
    play({});

    // One that is still reported keeps what it holds, wherever it goes and whatever is over.
    EXPECT_EQ(play({finger(200, Began)}), "list:PointerDown");
    EXPECT_EQ(play({finger(600, Moved)}), "list:BeginDrag list:Drag");
    // The first finger lies over the slot too but still drags the list. The second gets its own
    // press there and, once left out, its own PointerUp.
    EXPECT_EQ(play({finger(600, Stationary), finger(600, Began)}), "slot:PointerDown");
    EXPECT_EQ(play({finger(600, Stationary)}), "slot:PointerUp");
    EXPECT_EQ(play({finger(600, Ended)}), "list:EndDrag");
    play({});

    engine.input.setMousePosition({600, 200});
    engine.input.pressMouseButton(0);
    EXPECT_EQ(play({}), "slot:PointerDown");
    // A finger that appears doesn't yet end what the mouse holds. When the button is released
    // while the finger is there, the slot is let go, but without a click.
    EXPECT_EQ(play({finger(900, Began)}), "");
    engine.input.releaseMouseButton(0);
    EXPECT_EQ(play({finger(900, Stationary)}), "slot:PointerUp");
    EXPECT_EQ(play({finger(900, Ended)}) + play({}), "");
    EXPECT_EQ(log, std::vector<std::string>());
}

TEST_F(UIEventsTest, TheMouseHoversCountsClicksAndScrolls) {
    // Each click is written as pointer id, button and click count, so "-1/0/2" is the second click
    // in a row with the left button.
    run(R"(
        hear(button, 'PointerEnter PointerExit')
        on(button, 'PointerClick', function(e) heard[#heard + 1] = e.pointerId .. '/' .. e.button .. '/' .. e.clickCount end)
        on(list, 'Scroll', function(e) heard[#heard + 1] = 'scroll' .. e.scrollDelta.y end)
    )");
    // Pressing and releasing within one frame is enough for a whole click.
    const auto click = [&](int which, float after) {
        engine.input.pressMouseButton(which);
        engine.input.releaseMouseButton(which);
        frame(after);
    };
    engine.input.setMousePosition({200, 200});
    click(0, 0.1f);
    click(0, 0.1f);
    click(1, 0.1f);
    // This left click comes 0.1 + 0.25 = 0.35 s after the one before it, and its count starts
    // again at 1. The right click in between has the id -2 and its own count.
    click(0, 0.25f);
    // The mouse is over the button, which has no listener for scrolling, so the event goes up to
    // the list.
    engine.input.scroll({0, -2});
    frame();
    EXPECT_EQ(heard(), "button:PointerEnter -1/0/1 -1/0/2 -2/1/1 -1/0/1 scroll-2");
    EXPECT_EQ(run("return system:IsPointerOverSceneNode()"), "true");

    // A locked cursor hovers over nothing: the button is left and the click that follows isn't
    // delivered.
    engine.screen.cursor.lockState = CursorLockMode::Locked;
    click(0, 0.1f);
    EXPECT_EQ(heard(), "button:PointerExit");
}

TEST_F(UIEventsTest, KeysGoToTheSelectionAndRepeatWhileHeld) {
    // Selecting the same node twice gives one Select.
    run(R"(
        hear(button, 'Select Deselect Submit Cancel')
        on(button, 'Move', function(e) heard[#heard + 1] = e.moveDirection end)
        system:SetSelectedSceneNode_2(button)
        system:SetSelectedSceneNode_2(button)
    )");
    // Holds the key for the given number of frames of 0.06 s, then plays one more frame in which
    // it is up.
    const auto hold = [&](const char* key, int frames) {
        engine.input.pressKey(Input::key(key));
        for (int i = 0; i < frames; ++i) frame(0.06f);
        engine.input.releaseKey(Input::key(key));
        frame();
    };
    // The ninth frame comes 8 x 0.06 = 0.48 s after the first, too early for a repeat, so there is
    // a single move.
    hold("right", 9);
    EXPECT_EQ(heard(), "button:Select 2");
    // The moves fall in frames 1, 10, 12 and 14.
    hold("down", 14); // at once, after 0.54 s, and after each 0.12 s from then on
    EXPECT_EQ(heard(), "3 3 3 3");
    // Submit and Cancel don't repeat, though the keys are held for two frames.
    hold("return", 2);
    hold("escape", 2);
    EXPECT_EQ(heard(), "button:Submit button:Cancel");

    // Without a submit button, Return does nothing; without navigation events, neither do the
    // arrows.
    run("module.submitButton = nil");
    hold("return", 1);
    run("system.sendNavigationEvents = false");
    hold("up", 1);
    tap(button); // on what is selected: it stays so
    EXPECT_EQ(heard(), "");
    tap(slot);
    EXPECT_EQ(heard(), "button:Deselect");
    EXPECT_TRUE(log.empty());
}

TEST_F(UIEventsTest, TheHookHearsEveryDeliveryUntilTheGameStops) {
    // The list gets two click listeners, and the hook is told before each of them. The slot's
    // trigger is disabled, so its listener, which would raise an error, must not be reached.
    run(R"(
        hear(list, 'PointerClick PointerClick')
        on(slot, 'PointerClick', error).enabled = false
        hookUp(function(name, handler, data)
            if name == 'PointerClick' or name == 'Deselect' then heard[#heard + 1] = name .. '>' .. (handler and handler.name or '') end
        end)
    )");
    tap(button);
    EXPECT_EQ(heard(), "PointerClick>list list:PointerClick PointerClick>list list:PointerClick");
    // A simulated click stays with the node it is given: the button doesn't pass it up to the
    // list, and the slot's disabled trigger doesn't count. The hook still hears of both, without a
    // handler.
    run("GameUtil.SimuPointerClick(slot) GameUtil.SimuPointerClick(button) system:SetSelectedSceneNode(slot, "
        "nil)");
    EXPECT_EQ(heard(), "PointerClick> PointerClick> Deselect>");
    // Clearing removes the hook but leaves the list's own two listeners, which still answer below.
    StopGameCleaner::ClearAll();
    run("GameUtil.SimuPointerClick(list)");
    EXPECT_EQ(heard(), "list:PointerClick list:PointerClick");
}

TEST_F(UIEventsTest, ListenersMayDestroyAnythingAtAnyStepAndLeaveNoFunctionBehind) {
    const std::string kinds[]{"PointerEnter", "PointerDown", "InitializePotentialDrag",
                              "BeginDrag",    "Drag",        "PointerUp",
                              "PointerClick", "EndDrag",     "PointerExit"};
    // Covers the loss of the pressed node and the loss of the event system, each with four moves
    // before the release and with none, where the whole move comes with the release.
    for (const auto& [victim, steps] : {std::pair("panel", 4), {"panel", 0}, {"events", 4}, {"events", 0}})
        for (const std::string& kind : kinds) {
            SCOPED_TRACE(fmt::format("{} in {} after {} steps", victim, kind, steps));
            // The previous round may have destroyed the event system, so each round starts with a
            // new one.
            EngineObject::DestroyImmediate(SceneNode::Find("EventSystem"));
            give("events", addEventSystem()->sceneNode());
            SceneNode* panel = box("panel", slot, {}, 80);
            // The listener holds probe as an upvalue, while kept refers to it weakly. Once the
            // chunk has ended, probe can be collected as soon as the listener is, which shows
            // whether anything still holds the function. The listener also calls Process from
            // within a delivery before it destroys the victim, so the module must cope with being
            // entered again.
            run(std::string("victim, kind = ") + victim + ", '" + kind + R"('
                local probe = newproxy()
                kept = setmetatable({probe}, {__mode = 'v'})
                hear(panel, 'PointerDown Drag')
                on(panel, kind, function()
                    events:GetComponent('StandaloneInputModule'):Process()
                    destroy(victim)
                    return probe
                end)
            )");
            drag(panel, {20, 0}, steps);
            EXPECT_EQ(run("return victim.isnil"), "true");
            // If the event system was the victim, the panel and its triggers are still there and
            // would keep the listener alive.
            run("if victim ~= panel then destroy(panel) end");
            // Dropped references have to be released from the Lua registry before the collection,
            // or the listener would still be reachable.
            LuaInterface::LuaRegistryRef::releaseDropped();
            EXPECT_EQ(run("collectgarbage() return kept[1]"), "nil");
            ASSERT_EQ(log, std::vector<std::string>());
        }
}

TEST_F(UIEventsTest, SwitchedOffUnderAFingerItEndsEachPressAndEachDragOnce) {
    run(R"(hear(button, 'PointerDown PointerUp PointerClick') hear(list, 'BeginDrag Drag EndDrag')
           hear(slot, 'PointerDown BeginDrag Drag PointerUp PointerClick Drop EndDrag PointerExit'))");
    // The slot is both pressed and dragged here, so it keeps its press through the drag and gets
    // PointerUp afterwards.
    const std::string dragged = "slot:PointerDown slot:BeginDrag slot:Drag slot:PointerUp ";
    const std::string ended = "slot:EndDrag slot:PointerExit";
    // The list drags what was pressed on the button, so the button is let go as soon as the drag
    // begins.
    const std::string scrolled = "button:PointerDown list:BeginDrag button:PointerUp list:Drag list:EndDrag";
    // Switched off before the click, the slot gets no click but still its PointerUp, EndDrag and
    // PointerExit. Once the click has been delivered, it isn't repeated, and no Drop follows. With
    // the list, switching off in BeginDrag doesn't cut the step short: the button's PointerUp and
    // one Drag still come before EndDrag.
    const struct {
        SceneNode* pressed;
        const char *node, *kind; // the event whose listener switches it off
        std::string heard;
    } cases[]{
        {slot, "slot", "PointerDown", "slot:PointerDown slot:PointerUp slot:PointerExit"},
        {slot, "slot", "InitializePotentialDrag", "slot:PointerDown slot:PointerUp slot:PointerExit"},
        {slot, "slot", "Drag", dragged + ended},
        {slot, "slot", "PointerUp", dragged + ended},
        {slot, "slot", "PointerClick", dragged + "slot:PointerClick " + ended},
        {slot, "slot", "EndDrag", dragged + "slot:PointerClick " + ended},
        {button, "button", "PointerUp", scrolled},
        {button, "list", "BeginDrag", scrolled},
    };
    for (const auto& [pressed, node, kind, expected] : cases) {
        run(fmt::format("switch = on({}, '{}', function() system.enabled = false end)", node, kind));
        for (const int steps : {1, 0}) { // before the one in which it is let go
            drag(pressed, {20, 0}, steps);
            EXPECT_EQ(heard(), expected) << node << " in " << kind << " after " << steps;
            // The next round needs a working system again.
            run("system.enabled = true");
        }
        // Removes the listener that switches off, so that it can't act in the cases after this
        // one.
        run("destroy(switch)");
    }

    frame();
    touch({600, 200}, TouchPhase::Began, 3);
    touch({200, 200}, TouchPhase::Began, 4);
    touch({250, 200}, TouchPhase::Moved, 4);
    // Drops the events of the two presses and the drag, so that the next comparison holds just
    // what switching off brings.
    heard();
    run("system.enabled = false");
    EXPECT_EQ(heard(), "slot:PointerUp slot:PointerExit list:EndDrag");

    // The fingers that come later in the same frame press nothing anew.
    run("system.enabled = true on(slot, 'PointerClick', function() system.enabled = false end)");
    frame();
    engine.input.setTouches({{.fingerId = 3, .position = {600, 200}, .phase = TouchPhase::Began},
                             {.fingerId = 4, .position = {200, 200}, .phase = TouchPhase::Began}});
    frame();
    // Finger 3 clicks the slot, whose listener switches the system off while finger 4 is still to
    // be handled. The button gets its PointerUp but no second PointerDown, although its finger is
    // still reported.
    engine.input.setTouches({{.fingerId = 3, .position = {600, 200}, .phase = TouchPhase::Ended},
                             {.fingerId = 4, .position = {200, 200}, .phase = TouchPhase::Stationary}});
    frame();
    EXPECT_EQ(heard(),
              "slot:PointerDown button:PointerDown slot:PointerUp slot:PointerClick button:PointerUp "
              "slot:PointerExit");
    EXPECT_EQ(log, std::vector<std::string>());
}

TEST_F(UIEventsTest, RecordsCrossAsTheyAre) {
    // The values are stored in told during the drag, because the event keeps changing afterwards,
    // while pointer keeps the event itself for the rows below.
    run("on(button, 'Drag', function(e) pointer = e told = {e.pressPosition.x, e.position.x, e.delta.x, "
        "e.draggedObject.name, e.rawPressedObject, #e.hoveredObjects, e:IsMoving(), e.dragging} end)"
        "on(button, 'Move', function(e) axis = e end) system:SetSelectedSceneNode_2(button)");
    engine.input.pressKey(Input::key("up"));
    frame();
    drag(button, {20, 0});
    // The drag of 20 ran in steps of 5, hence the last delta. A destroyed node leaves a nil in its
    // place in hoveredObjects instead of shifting the others. A refused assignment changes
    // nothing: after the list with system in it, the third entry is still the button.
    check({
        {"return unpack(told, 1, 8)", "200, 220, 5, button, nil, 3, true, true"},
        {"pointer.hoveredObjects = {list, slot, button} destroy(slot) "
         "local all = pointer.hoveredObjects return all[1].name, all[2], all[3].name",
         "list, nil, button"},
        {"pointer.hoveredObjects = {list, system}", "SceneNode expected", error},
        {"return pointer.hoveredObjects[3].name", "button"},
        {"pointer.pressRaycast = nil", "RaycastResult expected", error},
        {"local hits = {pointer.currentRaycast} system:RaycastAll(pointer, hits) return #hits, "
         "pointer.pressCamera",
         "1, nil"},
        {"system:RaycastAll(nil, {})", "PointerEventData", error},
        {"system:RaycastAll(axis, {})", "PointerEventData expected", error},
        {"GameUtil.SimuPointerClick(system)", "SceneNode expected", error},
    });
    // Gives the fields that hold nodes a value to be set to.
    const char* nodes = "enteredObject = list, rawPressedObject = list, draggedObject = list, pressedObject "
                        "= list, hoveredObjects = {list}";
    EXPECT_EQ(run(eachPair(PointerEventData::Type, "pointer",
                           {.values = nodes, .skipped = "currentRaycast pressRaycast lastPressedObject"})),
              "");
    EXPECT_EQ(run(eachPair(AxisEventData::Type, "axis")), "");
    EXPECT_EQ(run(eachPair(StandaloneInputModule::Type, "module")), "");
    EXPECT_EQ(run(eachPair(EventSystem::Type, "system",
                           {.values = "firstSelectedSceneNode = list", .skipped = "current"})),
              "");
}

TEST_F(UIEventsTest, OnlyTheCurrentSystemWorks) {
    // The first system stays current when a second is added, and a tap is still delivered once.
    give("second", addEventSystem());
    run("hear(button, 'PointerClick') second.firstSelectedSceneNode = slot");
    tap(button);
    EXPECT_EQ(heard(), "button:PointerClick");
    // Setting current to nil is ignored. The second system has no input module until it has been
    // made current.
    check({
        {"EventSystem.current = nil return EventSystem.current == system, second.currentInputModule",
         "true, nil"},
        {"return second:ToString()", "<b>Selected:</b>\n\n\nNo module\n"},
        {"EventSystem.current = second return EventSystem.current == second", "true"},
    });
    // In its first frame as the current one, the second system selects its firstSelectedSceneNode.
    frame();
    // Disabling the second system makes the first current again and clears the second's selection.
    // As the first has lost its module, the tap below reaches nobody.
    check({
        {"return second.currentSelectedSceneNode.name", "slot"},
        {"second.enabled = false module.enabled = false "
         "return EventSystem.current == system, second.currentInputModule, second.currentSelectedSceneNode",
         "true, nil, nil"},
    });
    tap(button);
    EXPECT_EQ(heard(), "");
}

TEST_F(UIEventsTest, ComponentsOwnTheirEventsAndHandlers) {
    // After the assignment, twin and click share one event, so twin's OnClick adds another '!'.
    // The event outlives click, but the listener added through click doesn't: after
    // destroy(click), got stays "2!!". In the same way, the listener that system added to twin's
    // event is gone once system is destroyed, so 'kept' doesn't appear. A component returns the
    // same handler each time, and a different component has its own.
    check({
        {"click = slot:AddComponent('ColliderClickComponent') "
         "click:AddOmbraEventListener(click.onClickEx, function(kind) got = kind end) "
         "click:AddOmbraEventListener(click.onClick, function() got = got .. '!' end) "
         "click:OnClickEx(2) click:OnClick() return got",
         "2!"},
        {"click.onClick = on(slot, 'Select', print).onTrigger", "ColliderClickedEvent expected", error},
        {"twin = list:AddComponent('ColliderClickComponent') twin.onClick = click.onClick twin:OnClick() "
         "return got",
         "2!!"},
        {"click.onClick = nil return click.onClick", "nil"},
        {"click:OnClick()", "NullReferenceException", error},
        {"destroy(click) twin:OnClick() return got", "2!!"},
        {"local own = system:GetLuaOmbraEventHandlerImpl() "
         "return own == system:GetLuaOmbraEventHandlerImpl(), own == module:GetLuaOmbraEventHandlerImpl()",
         "true, false"},
        {"system:AddOmbraEventListener(twin.onClick, function() got = 'kept' end) "
         "destroy(system.sceneNode) twin:OnClick() return got, system:IsDestroyed(), "
         "system:IsActive()",
         "2!!, true, false"},
    });
}

} // namespace
