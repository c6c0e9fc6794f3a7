/*
 * Drives press controls through Lua scripts on a live canvas and compares what the scripts return
 * with expected text. The rows of a check pair a script with its result and run in order in one
 * Lua state, so globals such as node, b or stick, and a finger left down, carry over from row to
 * row. Listeners attached with listen write to a record that heard() returns and empties, which is
 * how the order of events is tested. The joystick tests share a fixture that builds the pad, and
 * several tests end by requiring an empty log.
 */
#include "bindings/ui/controls/module.h"
#include "tests/support/Pairs.h"
#include "tests/support/UITest.h"
#include "ui/controls/CooldownButton.h"
#include "ui/controls/KeyBinding.h"
#include "ui/controls/VirtualJoystick.h"

using namespace OmbraEngine;

namespace {

using PressesTest = UITest<Bindings::uiControlsModule>;

// A hold ends when the finger leaves for x = 90, and coming back doesn't start another. For the
// long press the frame counts are exact: nine frames and a release make a click, ten are still
// silent, one more gives onPress, and the release after that is silent. A release in the very
// frame that would have made it long counts as a click, even at 90, while a finger that slid to 90
// earlier gets neither event.
TEST_F(PressesTest, HoldsAndLongPressesAreToldFromClicks) {
    // Deactivating the node or switching off the event system in mid-press drops the press, so
    // neither a click nor a long press follows. In the last three rows the state at the press
    // decides: a button that was interactable at down but not at up stays silent, and one that
    // became interactable only before up is still told as refused.
    check({
        {"node = picture('pad') listen(node:AddComponent('Hold'), '', 'onHold') down(0, 0) slide(90, 0) "
         "return "
         "heard()",
         "onHold(true) onHold(false)"},
        {"slide(0, 0) slide(90, 0) return heard()", ""},
        {"up(90, 0) heard() listen(control('Hold2'), '', 'onHold', 'onEnter') down(0, 0) slide(90, 0) up(90, "
         "0) return heard()",
         "onEnter(true) onHold(true) onEnter(false) onHold(false)"},

        {"long = control('LongPress') listen(long, '', 'onPress', 'onClick') down(0, 0) frames(9) up(0, 0) "
         "return heard()",
         "onClick()"},
        {"down(0, 0) frames(10) return heard()", ""},
        {"frames(1) return heard()", "onPress()"},
        {"frames(20) up(0, 0) return heard()", ""},
        {"down(0, 0) frames(10) up(9, 0) return heard()", "onClick()"}, // long in the frame of its release
        {"down(0, 0) frames(10) up(90, 0) return heard()", "onClick()"},
        {"down(0, 0) slide(90, 0) frames(20) up(90, 0) return heard()", ""},
        {"down(0, 0) long.sceneNode:SetActive(false) up(0, 0) long.sceneNode:SetActive(true) frames(20) "
         "return heard()",
         ""},
        {"down(0, 0) system.enabled = false up(0, 0) system.enabled = true return heard()", ""},
        {"local list = canvas.sceneNode:AddComponent('DragTrigger') down(0, 0) frames(10) slide(9, 0) "
         "list.enabled = false up(9, 0) return heard()", // scrolled away in the frame in which it got long
         ""},
        {"long.onClick = long.onPress", "ClickEvent expected", error},
        {"long.onClick = nil long:OnPointerDown() long:OnPointerUp()", "NullReference", error},

        {"b = control('Button') listen(b.sceneNode:AddComponent('UninteractableClick'), 'refused.', "
         "'onClick') "
         "tap(b.sceneNode) return heard()",
         ""},
        {"down(0, 0) b.interactable = false up(0, 0) return heard()", ""},
        {"down(0, 0) b.interactable = true up(0, 0) return heard()", "refused.onClick()"},
    });
}

TEST_F(PressesTest, AKeyIsBoundWhileItsBindingIsEnabled) {
    check({
        {"b = control('Button') listen(b, '', 'onClick') key = b.sceneNode:AddComponent('KeyBinding') "
         "key.keyCode = 97 return KeyBinding.IsBound(97), KeyBinding.IsBound(98)",
         "true, false"},
        {"key.enabled = false return KeyBinding.IsBound(97)", "false"},
    });
    // The last row left the binding disabled and its key unbound. Calling the handlers directly
    // shows that the click path and the submit path both end in the button's onClick. The
    // dereference relies on the first row having added the component.
    UI::KeyBinding& key = *canvas->GetComponentInChildren<UI::KeyBinding>();
    key.OnBindingClick();
    key.OnBindingSubmit();
    check({{"return heard()", "onClick() onClick()"}});

    // Tries the modifier values 0 to 5 in turn and joins the numbers of the active ones, so "04"
    // means that 0 and 4 are active and the other four aren't. The step comes first to give a key
    // pressed just before the call a frame to arrive. Afterwards key.modifier is left at 5.
    const auto activeModifiers = [&] {
        engine.Step(touchFrameSeconds);
        std::string active;
        for (int modifier = 0; modifier < 6; ++modifier) {
            key.modifier = UI::KeyBinding::Modifier(modifier);
            if (key.IsModifierActive()) active += std::to_string(modifier);
        }
        return active;
    };
    // 0 is active with and without a key held. 4 is active while nothing is held, so pressing the
    // right Ctrl key swaps it for 2.
    EXPECT_EQ(activeModifiers(), "04");
    engine.input.pressKey(KeyCode::RightCtrl);
    EXPECT_EQ(activeModifiers(), "02");
}

// With a range of 10 to 20 the bar gains 0.2 a frame and takes its first step at the press itself,
// so after 23 frames it stands at 10 + 24 x 0.2 = 14.8. A submit during the cooldown is told with
// true and doesn't start it anew, so one more frame gives 15. Once full, the bar rests at 20 for a
// while before it drops back to 10.
TEST_F(PressesTest, ACooldownFillsItsSliderFromMinimumToMaximum) {
    // The second submit, after 53 frames, comes while the bar is still full from the first. 19
    // frames later it reads 10 + 20 x 0.2 = 14, which shows that the first run's pending drop to
    // 10 doesn't strike the second. A CooldownTime of 0 keeps the earlier pace, with 24 frames
    // giving 15. Two listener rows end the cooldown, or destroy the whole node, from inside an
    // event that the control's own work has raised.
    check({
        {"node = picture('skill') bar = picture('ProgressBar_CD', picture('Disabled', node), 0, "
         "200):AddComponent('Slider') "
         "bar.maxValue, bar.minValue = 20, 10 b = node:AddComponent('CooldownButton') listen(b, '', "
         "'onClick') "
         "tap(node) frames(23) return heard(), b:IsInteractable(), rounded(bar.value), tint(b.image)",
         "onClick(false), false, 14.8, 0.78/0.5"},
        {"b:OnSubmit() frames(1) return heard(), rounded(bar.value)", "onClick(true), 15"},
        {"frames(28) return b.IsInCooldown, bar.value", "false, 20"},
        {"frames(12) return bar.value, tint(b.image)", "10, 0.96/1"},
        {"b:OnSubmit() frames(53) b:OnSubmit() frames(19) return b.IsInCooldown, rounded(bar.value)",
         "true, 14"},
        {"node:SetActive(false) node:SetActive(true) frames(3) return b.IsInCooldown, bar.value",
         "false, 10"},
        {"b.CooldownTime = 0 b:OnSubmit() frames(24) return rounded(bar.value)", "15"},
        {"b.EnableCooldown = false heard() b:OnSubmit() return heard(), b.IsInCooldown, bar.value",
         "onClick(false), false, 10"},
        {"b.EnableCooldown = true bar:AddOmbraEventListener(bar.onValueChanged, function() "
         "b:StartBtnCooldown(false) end) "
         "b:OnSubmit() bar:RemoveOmbraEventListeners() frames(5) return b.IsInCooldown, bar.value",
         "false, 10"},
        {"bare = control('CooldownButton') bare:OnSubmit() frames(99) return bare.IsInCooldown", "true"},
        {"b:AddOmbraEventListener(b.onClick, function() SceneNode.DestroyImmediate(node) end) b:OnSubmit()",
         ""},
    });
    // The last row destroyed the button inside its own onClick, so an empty log also shows that
    // nothing was reported on the way out of that call.
    EXPECT_EQ(log, std::vector<std::string>());
}

// A pad of 400 x 400, with a group of 200 x 200 and a knob of 60 x 60 in it.
class JoystickTest : public UITest<Bindings::uiControlsModule> {
protected:
    // Leaves pad, group, knob and stick behind as Lua globals for the tests. Half the group's
    // width, 100, is the reach of the knob, so a finger 50 from the centre is an axis of 0.5, and
    // beyond 100 the knob stays at the rim.
    JoystickTest() {
        check({{R"(
            pad = picture('pad', nil, 0, 0, 400, 400)
            local node
            node, group = picture('group', pad, 0, 0, 200, 200)
            _, knob = picture('knob', node, 0, 0, 60, 60)
            stick = pad:AddComponent('VirtualJoystick')
            stick.JoystickGroup = group
            stick.JoystickGraphic = knob
            listen(stick, '', 'onValueChange', 'onPress', 'onClick', 'onContinueForward', 'onSetAutoForward')
            function text(place) return rounded(place.x) .. ' ' .. rounded(place.y) end
            function at(rectangle) return text(rectangle.localPosition) end)",
                ""}});
    }
};

// A finger at (0, 50) is an axis of 0.5, which the default curve turns into 0.25, and it is told
// again in the next frame although the finger rests. At (200, 0) the axis is cut to 1 and the knob
// to 100. On release the knob is already halfway back, at 50, and six frames later it is at 0. The
// dragged press ends without a click.
TEST_F(JoystickTest, ItTellsItsAxisOnceAFrameAndSpringsBack) {
    // A press belongs to one pointer: the up and the drag of pointer 5 and a nil press change
    // nothing, while a nil drag raises an error. After the release the same nil drag passes
    // quietly, as there is no press for it to move. Setting (3, 4), which has length 5, gives
    // (0.6, 0.8), and an axis with NaN in it leaves the knob at the centre.
    check({
        {"down(10, 0) frames(3) up(10, 0) return heard()", "onPress(true) onPress(false) onClick()"},
        {"down(0, 0) system.enabled = false up(0, 0) system.enabled = true return heard()",
         "onPress(true) onPress(false)"},
        {"down(0, 0) slide(0, 50) frames(1) return heard()",
         "onPress(true) onValueChange(0 0.25) onValueChange(0 0.25)"},
        {"slide(200, 0) return heard(), at(knob)", "onValueChange(1 0), 100 0"},
        {"local other = Tester.pointer() other.pointerId = 5 stick:OnPointerUp(other) stick:OnDrag(other) "
         "stick:OnPointerDown(nil) return stick.IsPressed, at(knob)",
         "true, 100 0"},
        {"stick:OnDrag(nil)", "PointerEventData", error},
        {"up(200, 0) return heard(), at(knob)", "onPress(false), 50 0"},
        {"frames(6) stick:OnDrag(nil) return at(knob)", "0 0"},
        {"stick:expand_set_JoystickAxis(3, 4) local x, y = stick:expand_get_JoystickAxis() return "
         "rounded(x), "
         "rounded(y)",
         "0.6, 0.8"},
        {"stick:expand_SetAxis(0/0, 1/0) return at(knob)", "0 0"},
        {"stick.onPress = nil down(0, 0) up(0, 0) return heard()", "onClick()"},
        {"stick.outputCurve = nil return stick.JoystickAxis", "no output curve", error},
    });
    EXPECT_EQ(log, std::vector<std::string>());
}

// The group jumps to the finger for a press and goes home afterwards, also when the pad is
// deactivated or the group is replaced in between. Home is kept relative to the anchors: at (150,
// 150) from the corner, growing the pad to 600 x 600 puts that corner at (-300, -300), so home
// reads (-150, -150) from the centre.
TEST_F(JoystickTest, ItComesToTheFingerAndHidesWithoutOne) {
    // While the group is away, a move by someone else has to be told apart from a new home. (150,
    // 80), set while the pad is inactive, becomes home, but the (200, 80) that follow sets from
    // onValueChange doesn't. reopen lifts the finger while the pad is inactive and then empties
    // the record, so whatever it returns as heard comes from the activation.
    check({
        {"stick.IsRelocation, stick.IsAutoHide, stick.enabled = true, true, false stick.enabled = true "
         "return group.sceneNode.activeSelf",
         "false"},
        {"down(150, -20) return group.sceneNode.activeSelf, at(group), at(knob)", "true, 150 -20, 0 0"},
        {"up(150, -20) return group.sceneNode.activeSelf, at(group), heard()",
         "false, 0 0, onPress(true) onPress(false)"},
        {"stick.ClickRadius = 15 down(20, 0) up(20, 0) return heard():find('onClick')", "nil"},

        // However it is hidden, it is at home when it is shown, and home stays at its corner of the pad.
        {"function reopen() pad:SetActive(false) up(150, -20) heard() pad:SetActive(true) return at(group), "
         "heard() end down(150, -20) return reopen()",
         "0 0, "},
        {"down(150, -20) stick.IsAutoForward = true stick.IsAutoForward = false return reopen()", "0 0, "},
        {"group.anchorMin, group.anchorMax, group.anchoredPosition = v2(), v2(), v2(150, 150) reopen() "
         "pad.transform.sizeDelta = v2(600, 600) down(0, 0) up(0, 0) return at(group)",
         "-150 -150"},

        // A layout editor may give it another home, also while a finger has it.
        {"group.anchoredPosition = v2(90, 60) down(0, 0) up(0, 0) return text(group.anchoredPosition)",
         "90 60"},
        {"down(0, 0) pad:SetActive(false) group.anchoredPosition = v2(150, 80) pad:SetActive(true) "
         "return text(group.anchoredPosition)",
         "150 80"},

        // A script that lets it follow the finger doesn't.
        {"function follow() group.anchoredPosition = v2(200, 80) end "
         "stick:AddOmbraEventListener(stick.onValueChange, follow) "
         "down(0, 0) slide(90, 0) up(90, 0) return text(group.anchoredPosition)",
         "150 80"},
        {"down(0, 0) slide(90, 0) pad:SetActive(false) pad:SetActive(true) "
         "return text(group.anchoredPosition)",
         "150 80"},
        {"down(0, 0) slide(90, 0) stick.IsAutoForward = true up(90, 0) stick.IsAutoForward = false frames(1) "
         "return text(group.anchoredPosition)",
         "150 80"},
        {"local _, spare = picture('spare', pad, 40, 40) down(0, 0) stick.JoystickGroup = spare up(0, 0) "
         "stick.JoystickGroup = group return text(group.anchoredPosition), at(spare)",
         "150 80, 40 40"},

        // It stays out while it goes forward by itself after a press.
        {"down(0, 0) stick.IsAutoForward = true up(0, 0) frames(1) return group.sceneNode.activeSelf, "
         "at(group)",
         "true, 0 0"},
        {"stick.IsAutoForward = false frames(1) return group.sceneNode.activeSelf, "
         "text(group.anchoredPosition)",
         "false, 150 80"},
        {"local once = true stick:AddOmbraEventListener(stick.onPress, function() "
         "if once then once = false pad:SetActive(false) pad:SetActive(true) end end) "
         "down(0, 0) up(0, 0) return group.sceneNode.activeSelf",
         "false"},
        {"stick:AddOmbraEventListener(stick.onPress, function() SceneNode.DestroyImmediate(pad) end) down(0, "
         "0) up(0, 0)",
         ""},
    });
    EXPECT_EQ(log, std::vector<std::string>());
}

// glide moves x by 10 a frame and writes back the y it finds. When a press interrupts such a
// slide, home is not where the press found the group but where the slide arrives: pressed at -60
// and carried on to 0, it is 0. The finger's y of 40 must not slip into home, which keeps its y of
// 0.
TEST_F(JoystickTest, HomeIsWhereASlideEndsThatWasUnderWayWhenItWasPressed) {
    // A slide may also add to the present place. Nine steps of 10 from -90 end at 0, although the
    // press in the fourth step has put the group under the finger, so such steps have to count as
    // distances and not as places. The contrast is a group moved once to 30: a glide that begins
    // during the press leaves its home at 30, and so does sliding the pad instead of the group.
    check({
        {"stick.IsRelocation = true "
         "function glide(from, to) for x = from, to, 10 do "
         "group.anchoredPosition = v2(x, group.anchoredPosition.y) frames(1) end end "
         "function press(x, y) Tester.expand_finger(0, x, y) end " // without a frame of rest before
         "function home() return text(group.anchoredPosition) end",
         ""},
        {"glide(-90, -60) press(120, 40) glide(-50, 0) up(120, 40) return home()", "0 0"},
        {"glide(-90, -60) press(120, 40) up(120, 40) glide(-50, -40) press(0, 40) glide(-30, 10) up(0, 40) "
         "return home()",
         "10 0"},
        {"glide(-90, -60) press(120, 40) glide(-50, -40) pad:SetActive(false) pad:SetActive(true) "
         "glide(-30, 0) down(0, 40) up(0, 40) return home()",
         "0 0"},
        {"glide(-90, -60) press(120, 40) stick.IsAutoForward = true up(120, 40) glide(-50, 20) "
         "stick.IsAutoForward = false frames(1) return home()",
         "20 0"},
        {"glide(-90, -60) press(120, 40) glide(-50, 0) frames(5) up(120, 40) glide(20, 60) frames(1) "
         "down(0, 40) up(0, 40) return home()",
         "60 0"},

        // In auto-forward it slides away for a while, and its home stays.
        {"group.anchoredPosition = v2(30, 0) frames(3) press(120, 40) stick.IsAutoForward = true up(120, 40) "
         "local x = group.anchoredPosition.x glide(x, x + 50) for i = 4, 0, -1 do "
         "group.anchoredPosition = v2(x + 10 * i, group.anchoredPosition.y) frames(1) end "
         "stick.IsAutoForward = false frames(1) return home()",
         "30 0"},
        // It may also slide by steps from where it is.
        {"group.anchoredPosition = v2(-90, 0) frames(3) for i = 1, 9 do group.anchoredPosition = "
         "v2(group.anchoredPosition.x + 10, group.anchoredPosition.y) if i == 4 then press(120, 40) else "
         "frames(1) end end up(120, 40) return home()",
         "0 0"},

        // What is moved once, and what stands on a panel that slides, has its home already.
        {"group.anchoredPosition = v2(30, 0) press(120, 40) glide(70, 90) up(120, 40) return home()", "30 0"},
        {"for x = 0, 50, 10 do pad.transform.anchoredPosition = v2(x, 0) if x == 20 then press(120, 40) else "
         "frames(1) end end up(120, 40) return home()",
         "30 0"},

        // A script that lets it follow the finger, or keeps it on the screen, changes nothing.
        {"stick:AddOmbraEventListener(stick.onPress, function(isHeld) "
         "if isHeld then group.anchoredPosition = v2(120, 99) end end) "
         "glide(-90, -60) press(120, 40) glide(-50, 0) up(120, 40) return home()",
         "0 0"},
        {"stick:AddOmbraEventListener(stick.onValueChange, function() group.anchoredPosition = v2(99, 99) "
         "end) "
         "glide(-90, -60) press(120, 40) slide(90, 40) glide(-50, 0) slide(90, 0) slide(80, 0) up(80, 0) "
         "return home()",
         "0 0"},
    });
    EXPECT_EQ(log, std::vector<std::string>());
}

// With a ForwardTime of 0.5, 22 frames of holding upwards are too few and 42 are enough for the
// offer. Moving to (50, 86), some 30 degrees off straight up, takes it back. Once auto-forward is
// on and the finger lifted, the knob stands at (0, 50) instead of springing back to the centre.
TEST_F(JoystickTest, HeldForwardItOffersToGoOnByItself) {
    // onValueChange and onPress are set to nil first so that they don't crowd the record. A press
    // at (150, 150) that slides out to (600, 0) steers without ending auto-forward. A finger that
    // takes the knob at (0, 50) may stray 40 sideways, but 60 ends it, as do a press at (0, -80)
    // and clearing EnableAutoForward.
    check({
        {"stick.onValueChange, stick.onPress, stick.ForwardTime = nil, nil, 0.5 down(0, 90) frames(22) "
         "return heard()",
         ""},
        {"frames(20) return heard()", "onContinueForward(true)"},
        {"slide(50, 86) frames(40) return heard()", "onContinueForward(false)"},
        {"stick.IsAutoForward = true up(50, 86) frames(40) return heard(), at(knob)",
         "onSetAutoForward(true), 0 50"},
        {"down(150, 150) slide(600, 0) local axis = stick.JoystickAxis up(600, 0) return text(axis)", "1 0"},
        {"down(150, 150) up(150, 150) down(0, 50) slide(40, 50) return heard(), at(knob)", ", 0 50"},
        {"slide(60, 50) up(60, 50) return heard()", "onSetAutoForward(false)"},
        {"down(0, 0.5) frames(40) up(0, 0.5) down(0, 0.0005) up(0, 0.0005) frames(40) return heard()",
         "onClick() onClick()"}, // no axis is no way forward
        {"stick.IsAutoForward = true heard() down(0, -80) return heard(), at(knob)",
         "onSetAutoForward(false), 0 -80"},
        {"stick.IsAutoForward = true heard() stick.EnableAutoForward = false return heard()",
         "onSetAutoForward(false)"},
    });
}

// The same axis of 0.5 gives 0.25 on the first stick and 0.5 on its clone. This fits the axis
// times the curve's value at that point: 0.5 x 0.5 on the untouched curve and 0.5 x 1 at the key
// added to the clone. With a shared curve both would give the same number.
TEST_F(JoystickTest, ACloneHasACurveOfItsOwn) {
    check({{"local twin = pad:Instantiate():GetComponent('VirtualJoystick') twin.outputCurve:AddKey(0.5, 1) "
            "stick:expand_SetAxis(0.5, 0) twin:expand_SetAxis(0.5, 0) "
            "return stick.JoystickAxis.x, twin.JoystickAxis.x",
            "0.25, 0.5"}});
}

TEST_F(PressesTest, EachPropertyIsItsOwn) {
    // picture returns a node and its rectangle, and select(2, ...) keeps the rectangle. Both
    // globals must exist before eachPair runs, because the values below name them.
    run("other, rectangle = control('VirtualJoystick'), select(2, picture('part'))");
    // JoystickAxis is left out because it doesn't read back as written: the length is cut to 1 and
    // the curve is applied, so (0.5, 0) comes back as (0.25, 0).
    EXPECT_EQ(
        run(eachPair(
            UI::VirtualJoystick::Type, "control('VirtualJoystick')",
            {.values =
                 "JoystickGroup = rectangle, JoystickGraphic = rectangle, onClick = other.onClick, "
                 "onPress = other.onPress, onValueChange = other.onValueChange, "
                 "onContinueForward = other.onContinueForward, onSetAutoForward = other.onSetAutoForward",
             .skipped = "JoystickAxis outputCurve"})),
        "");
    EXPECT_EQ(run(eachPair(UI::KeyBinding::Type, "control('KeyBinding')")), "");
    EXPECT_EQ(
        run(eachPair(
            UI::CooldownButton::Type, "control('CooldownButton')",
            {.values = "onClick = control('CooldownButton').onClick, CooldownSlider = control('Slider')"})),
        "");
}

} // namespace
