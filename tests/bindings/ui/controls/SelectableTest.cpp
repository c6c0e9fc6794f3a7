/*
 * Plays touches, submits and moves against buttons and toggles and compares what scripts hear and
 * what the screen shows. A row given to check runs a chunk of Lua and compares its returned values
 * as text; with the error mark, it expects a message containing that text instead. Rows of one
 * test run in order and share their globals, so a row builds on the selection, tint and toggle
 * values its predecessors left. Calling heard() hands over the events gathered since the last call
 * and empties the list. Several tests clone stored bundles, and an empty log at the end shows that
 * nothing was reported on the side.
 */
#include "bindings/engine/animation/module.h"
#include "bindings/ui/controls/module.h"
#include "engine/animation/Animation.h"
#include "engine/animation/Animator.h"
#include "tests/support/Bundle.h"
#include "tests/support/UITest.h"
#include "ui/controls/Button.h"
#include "ui/controls/Toggle.h"
#include "ui/controls/ToggledObjects.h"
#include "ui/text/Text.h"

#include <fmt/format.h>

using namespace OmbraEngine;

namespace {

using SelectableTest = UITest<Bindings::engineAnimationModule, Bindings::uiControlsModule>;

// A click needs press and release on the same button: pressing at 0 and letting go at 90 gives no
// event. OnSubmit works without event data, while OnPointerClick demands it and ignores button 1.
// Making the button non-interactable silences both ways and also leaves nothing selected.
// Assigning nil to onClick drops the old listeners, yet the property reads back as an event. The
// last listener destroys the button from inside its own event, so OnSubmit must survive losing its
// object, and so must the nine frames after it.
TEST_F(SelectableTest, ATouchOnAButtonReachesTheScript) {
    check({
        {"b = control('Button') listen(b, '', 'onClick') tap(b.sceneNode) return heard()", "onClick()"},
        {"return system.currentSelectedSceneNode == b.sceneNode", "true"},
        {"down(0, 0) slide(90, 0) up(90, 0) return heard()", ""},
        {"b:OnSubmit(nil) return heard()", "onClick()"},
        {"local right = Tester.pointer() right.button = 1 b:OnPointerClick(right) return heard()", ""},
        {"b:OnPointerClick(nil)", "PointerEventData", error},
        {"b.onClick = control('Toggle', 'other', 300).onClick", "ButtonClickedEvent expected", error},
        {"b.interactable = false tap(b.sceneNode) b:OnSubmit() return heard(), "
         "system.currentSelectedSceneNode",
         ", nil"},
        {"b.interactable = true b.onClick = nil tap(b.sceneNode) return heard(), b.onClick ~= nil", ", true"},
        {"b:AddOmbraEventListener(b.onClick, function() SceneNode.DestroyImmediate(b.sceneNode) end) "
         "b:OnSubmit() frames(9) return b:IsDestroyed()",
         "true"},
    });
    // The errors expected above are raised to the calling script. Destroying the button in the
    // middle of a submit must not add an entry here either.
    EXPECT_EQ(log, std::vector<std::string>());
}

// tint gives brightness and alpha as text, such as 0.78/0.5 for a disabled button. A colour change
// fades: one frame after the press the value lies between 1 and 0.78, and after the seven frames
// of look() it has arrived. Disabling the component resets the tint at once, without a frame.
TEST_F(SelectableTest, TheTintFollowsTheState) {
    // Comparisons here are between strings: '0.78/1' < '0.9' holds, but '0.96/1' < '0.9' does not,
    // so the submit row proves a pressed tint and not a highlighted one. Its two looks show that
    // the flash ends by itself and stays ended. A CanvasGroup on a parent disables the button
    // until it is moved out of that parent. An unknown transition, 9, is kept as given but paints
    // nothing, so the disabled tint remains although the button is interactable again.
    check({
        {"panel = picture('panel') b = picture('b', panel):AddComponent('Button') "
         "function look() frames(7) return tint(b.image) end return look()",
         "1/1"},
        {"down(0, 0) frames(1) local on = tint(b.image) return on ~= '1/1' and on ~= '0.78/1', look()",
         "true, 0.78/1"},
        {"slide(90, 0) return look()", "0.96/1"},
        {"up(90, 0) system:SetSelectedSceneNode_2(nil) return look()", "1/1"},
        {"b:OnPointerEnter(nil) return look()", "0.96/1"},
        {"b.enabled = false return tint(b.image), #Selectable.get_allSelectables()", "1/1, 0"},
        {"b.enabled = true b:OnSubmit() frames(4) return tint(b.image) < '0.9', look(), look()",
         "true, 1/1, 1/1"},
        {"group = panel:AddComponent('CanvasGroup') group.interactable = false return b:IsInteractable(), "
         "look()",
         "false, 0.78/0.5"},
        {"b.transform:SetParent(canvas.transform, false) return b:IsInteractable(), look()", "true, 1/1"},
        {"b.sceneNode:SetActive(false) b.interactable = false b.sceneNode:SetActive(true) return "
         "tint(b.image)",
         "0.78/0.5"},
        {"b.transition = 9 b.interactable = true return b.transition, look()", "9, 0.78/0.5"},
        {"b.colors = nil", "OmbraEngine.UI.ColorBlock expected, got nil", error},

        // Hidden by who hears of the selection, in the middle of the press.
        {"local node = picture('closing', nil, 300) local chosen = node:AddComponent('SelectTrigger') "
         "system:AddOmbraEventListener(chosen.onTrigger, function() node:SetActive(false) end) "
         "b = node:AddComponent('Button') down(300, 0) up(300, 0) system:SetSelectedSceneNode_2(nil) "
         "node:SetActive(true) return look()",
         "1/1"},
    });
}

// Each search starts from the selectable's own position and looks along its own axes, so turning
// middle by 90 degrees makes its right point up, at above. The zero vector, not-a-number and
// infinity give nil.
TEST_F(SelectableTest, TheSelectionMovesToTheNearestAndStraightest) {
    // From middle at 0, near at (150, 20) beats far at (400, 0) although it lies slightly off the
    // line; once near is not interactable, the move goes on to far. Moves 4 and -7 name no
    // direction and leave the selection alone. The nodes above and twin share one place, so the
    // order of enabling decides: above wins first, but disabling and enabling it puts it behind
    // twin.
    check({
        {"middle, near, far = control('Button', 'middle'), control('Button', 'near', 150, 20), "
         "control('Button', 'far', 400) "
         "above, twin = control('Button', 'above', 0, 300), control('Button', 'twin', 0, 300) "
         "function name(found) return found and found.name end "
         "return name(middle:FindSelectableOnRight()), name(middle:FindSelectableOnUp()), "
         "middle:FindSelectableOnLeft(), middle:FindSelectableOnDown(), middle:expand_FindSelectable(0, 0, "
         "0)",
         "near, above, nil, nil, nil"},
        {"near.interactable = false middle:OnMove(move(2)) return system.currentSelectedSceneNode.name",
         "far"},
        {"far:OnMove(move(4)) far:OnMove(move(-7)) return system.currentSelectedSceneNode.name", "far"},
        {"middle.transform.localEulerAngles = v3(0, 0, 90) return name(middle:FindSelectableOnRight())",
         "above"},
        {"above.enabled = false above.enabled = true return name(middle:FindSelectableOnRight())", "twin"},
        {"return middle:expand_FindSelectable(0/0, 1/0, 0)", "nil"},
        {"middle:OnMove(nil)", "AxisEventData", error},
    });
}

// A stored panel: each of its buttons shows its state in another way.
constexpr std::string_view panelText = R"(<bundle name="panel">
  <asset class="SceneNode" name="panel">
    <component class="RectTransform"/>
    <child name="swap">
      <component class="RectTransform" anchoredPosition="-200 0"/><component class="Image"/>
      <component class="Button" m_Transition="2">
        <m_SpriteState pressedSprite="dented"/>
        <m_Navigation mode="4" left="box"/>
        <onClick><m_PersistentCalls><m_Calls>
          <item m_Target="box" m_MethodName="set_isOn" m_Mode="6"><m_Arguments m_BoolArgument="1"/></item>
        </m_Calls></m_PersistentCalls></onClick>
      </component>
    </child>
    <child name="box">
      <component class="RectTransform" anchoredPosition="0 200"/><component class="Image"/>
      <component class="Toggle" as="box">
        <m_Navigation mode="2"/><m_Colors normalColor="0.25 0 0 0.25" colorMultiplier="2"/>
      </component>
    </child>
    <child name="clips">
      <component class="RectTransform"/><component class="Image"/><component class="Animation"/>
      <component class="Button" m_Transition="4" m_BlendSpeed="2.5"><m_AnimationTriggers pressedTrigger="Down"/></component>
    </child>
    <child name="machine">
      <component class="RectTransform" anchoredPosition="200 0"/><component class="Animator" controller="looks"/>
      <component class="Button" m_Transition="3"/>
    </child>
  </asset>
  <asset class="Sprite" as="dented" name="dented"/>
  <asset class="AnimatorController" as="looks">
    <parameters>
      <item name="Normal" kind="9"/><item name="Highlighted" kind="9"/>
      <item name="Pressed" kind="9"/><item name="Disabled" kind="9"/>
    </parameters>
  </asset>
</bundle>)";

// Covers what a stored button brings along: a sprite swap, a saved click listener, explicit
// navigation, clips and animator triggers. References between the panel's nodes must lead to the
// clone's nodes, while a shared asset such as the sprite stays the bundle's own.
TEST_F(SelectableTest, StoredButtonsSwapSpritesPlayClipsAndLeadIntoTheirClone) {
    // Except for SceneNode, the list holds the type of each asset and component class named in the
    // text; a class added there belongs here too.
    const TestBundle bundle(panelText,
                            {&RectTransform::Type, &UI::Image::Type, &UI::Button::Type, &UI::Toggle::Type,
                             &Sprite::Type, &Animation::Type, &Animator::Type, &AnimatorController::Type});
    SceneNode* panel = bundle.clone();
    // The panel has to sit under the canvas before the first press, since down(-200, 0) aims at
    // the anchoredPosition stored for swap.
    panel->transform()->SetParent(canvas->transform(), false);
    give("panel", panel);
    // The search returns the first Image it meets. The panel has none itself, so this is the one
    // on swap, its first child.
    const UI::Image& swapped = *panel->GetComponentInChildren<UI::Image>();
    check({{"function part(name) return panel:FindDirect(name):GetComponent('Selectable') end down(-200, 0)",
            ""}});
    EXPECT_EQ(swapped.overrideSprite(), bundle.find<Sprite>("dented"));
    check({{"up(-200, 0) return part('box').isOn, tint(part('box').image)", "true, 0.5/0.5"}});
    // The pointer is still over the button, but no highlighted sprite is stored, so the release
    // falls back to no override.
    EXPECT_EQ(swapped.overrideSprite(), nullptr);
    // The click set isOn on the clone's box, as the row above read; the stored box must stay off.
    EXPECT_FALSE(bundle.find<UI::Toggle>("box")->isOn());

    // Mode 4 follows the stored links alone: swap leads left to box, and right to nothing although
    // other buttons lie there. Mode 2 searches vertically, so box finds clips below but nothing to
    // its left. Handing swap's navigation to machine carries the link to box along. Disabling
    // machine must also clear the Normal trigger, or two states would wait in the animator at
    // once.
    check({
        {"return part('swap'):FindSelectableOnLeft() == part('box'), part('swap'):FindSelectableOnRight()",
         "true, nil"},
        {"return part('box'):FindSelectableOnLeft(), part('box'):FindSelectableOnDown().name", "nil, clips"},
        {"local m = part('machine') m.navigation = part('swap').navigation return "
         "m:FindSelectableOnLeft().name",
         "box"},
        {"local m = part('machine') m.interactable = false return m.animator:GetBool('Normal'), "
         "m.animator:GetBool('Disabled')",
         "false, true"},
        {"part('clips').animationComp:AddClip(AnimationClip.AnimationClip(), 'Down')", ""},
    });
    // The state is put halfway by hand so the blend can be measured: at m_BlendSpeed 2.5 the
    // missing 0.5 takes 0.5 / 2.5 = 0.2 s. The five frames below cover half of that, 0.1 s, which
    // adds 0.25 and gives 0.75.
    AnimationState& dent = *panel->GetComponentInChildren<Animation>()->State("Down");
    dent.layer = 1, dent.enabled = true, dent.weight = 0.5f; // the other half takes 0.2 s at this speed
    check({{"part('clips'):OnPointerEnter() part('clips'):OnPointerDown(Tester.pointer()) frames(5)", ""}});
    EXPECT_NEAR(dent.weight, 0.75f, 1e-3f);
    // ClampForever holds the clip's last pose, so a button that stays pressed goes on looking
    // pressed after the clip has run out.
    EXPECT_EQ(dent.wrapMode, WrapMode::ClampForever);
    // The Animation has no clip for the highlighted state that OnPointerEnter brings; that must
    // pass without a message.
    EXPECT_EQ(log, std::vector<std::string>());
}

// The click hides the window from inside its own event, and on reopening the button must play the
// clip of its present state, not the Pressed one it was hidden with. Both component orders are
// tried because the button may be enabled before or after the Animation it plays on. As playing()
// joins the names of the running clips, a single name also proves that the others have stopped.
TEST_F(SelectableTest, AClipShowsTheStateThatAWindowOpensIn) {
    for (const char* order : {"'Button', 'Animation'", "'Animation', 'Button'"}) {
        // Just the first piece goes through fmt::format; the appended script holds Lua tables,
        // whose braces would be taken for format fields.
        run(fmt::format("shown, _, image = picture('b') with(image, {}) ", order) + R"(
            b, player = shown:GetComponent('Button'), shown:GetComponent('Animation')
            b.transition = 4
            for _, name in ipairs{'Normal', 'Highlighted', 'Pressed'} do player:AddClip(AnimationClip.AnimationClip(), name) end
            b:AddOmbraEventListener(b.onClick, function() shown:SetActive(false) end)
            function playing() frames(15) local all = ''
                for _, name in ipairs{'Normal', 'Highlighted', 'Pressed'} do if player:IsPlaying(name) then all = all .. name end end
                return all
            end)");
        check({{"down(0, 0) return playing()", "Pressed"},
               {"up(0, 0) shown:SetActive(true) return playing()", "Highlighted"}});
        // Both rounds press at (0, 0), so the first button has to be gone at once, before the
        // second is made there.
        run("SceneNode.DestroyImmediate(shown)");
    }
}

TEST_F(SelectableTest, SavedListenersNameWhatIsObvious) {
    // Builds one saved listener. The mode picks which stored argument is passed: 3 the int, 5 the
    // string and 6 the bool.
    const auto call = [](const char* target, const char* method, int mode, const char* argument) {
        return fmt::format("<item m_Target='{}' m_MethodName='{}' m_Mode='{}'><m_Arguments {}/></item>",
                           target, method, mode, argument);
    };
    // The third call offers a bool to set_fontSize, which takes an Int32. It must neither change
    // the 31 set by the call before it nor keep the fourth call from disabling the picture.
    const TestBundle bundle(
        "<bundle><asset class='SceneNode'><component class='Button'><onClick><m_PersistentCalls><m_Calls>" +
            call("label", "set_text", 5, "m_StringArgument='pressed'") +
            call("label", "set_fontSize", 3, "m_IntArgument='31'") +
            call("label", "set_fontSize", 6, "m_BoolArgument='1'") +
            call("picture", "set_enabled", 6, "m_BoolArgument='0'") +
            "</m_Calls></m_PersistentCalls></onClick></component>"
            "<child name='l'><component class='Text' as='label'/></child>"
            "<child name='p'><component class='Image' as='picture'/></child></asset></bundle>",
        {&UI::Button::Type, &UI::Text::Type, &UI::Image::Type});
    SceneNode* node = bundle.clone();
    // Two clicks run the list twice, yet the log holds one entry afterwards: the call that cannot
    // be matched is reported once and not per click.
    for (int clicks = 2; clicks > 0; --clicks) node->GetComponent<UI::Button>()->OnSubmit(nullptr);
    const UI::Text& label = *node->GetComponentInChildren<UI::Text>();
    EXPECT_EQ(label.text(), "pressed");
    EXPECT_EQ(label.fontSize(), 31);
    EXPECT_FALSE(node->GetComponentInChildren<UI::Image>()->enabled());
    // An ASSERT, so that the test stops before log[0] is read from an empty log.
    ASSERT_EQ(log.size(), 1u);
    EXPECT_TRUE(logged("finds no set_fontSize") && logged("set_fontSize(Int32)")) << log[0];
}

// Switching one toggle on first switches the other off, so listeners hear the old one's events
// before the new one's. Switching off the last one that is on gets refused, but its events still
// come, with true. SetAllTogglesOff goes past that rule without changing allowAllOff.
TEST_F(SelectableTest, TogglesInAGroupKeepOneOn) {
    // A disabled toggle is outside the rule, so a and b can both be on, and enabling a again does
    // not settle it; NotifyToggleOn(a) does, by switching b off. Joining with group = group while
    // on, however, switches a off at once. In the last row b's listener destroys a between b's
    // events and a's own, so a is heard with its click but with no value events.
    check({
        {"group = with(canvas, 'ToggleGroup') a, b = control('Toggle', 'a'), control('Toggle', 'b', "
         "200) "
         "for _, t in ipairs{a, b} do listen(t, t.name .. '.', 'onClick', 'onValueChanged', 'onValueTrue', "
         "'onValueFalse') end "
         "a.group, b.group = group, group a.isOn = false return heard(), group:IsAnyToggleOn()",
         ", false"},
        {"tap(a.sceneNode) return heard()", "a.onClick() a.onValueChanged(true) a.onValueTrue(true)"},
        {"b.isOn = true return heard()",
         "a.onValueChanged(false) a.onValueFalse(false) b.onValueChanged(true) b.onValueTrue(true)"},
        {"b.isOn = false return heard(), b.isOn", "b.onValueChanged(true) b.onValueTrue(true), true"},
        {"group:SetAllTogglesOff() return heard(), #group:GetTogglesOn(), group.allowAllOff",
         "b.onValueChanged(false) b.onValueFalse(false), 0, false"},
        {"group.allowAllOff = true a:OnSubmit() heard() a:OnSubmit() return heard()",
         "a.onClick() a.onValueChanged(false) a.onValueFalse(false)"},
        {"a.interactable = false tap(a.sceneNode) return heard()", ""},
        {"a.enabled = false a.isOn, b.isOn = true, true a.enabled = true return #group:GetTogglesOn()", "2"},
        {"group:NotifyToggleOn(a) heard() return a.isOn, b.isOn", "true, false"},
        {"b.group = nil b.isOn = true heard() b.group = group return heard()",
         "a.onValueChanged(false) a.onValueFalse(false)"},
        {"group:NotifyToggleOn(control('Toggle', 'stranger', 400))", "is no member of the group", error},
        {"group:NotifyToggleOn(nil)", "null is no member", error},
        {"a.interactable = true b:AddOmbraEventListener(b.onValueFalse, function() "
         "SceneNode.DestroyImmediate(a.sceneNode) end) "
         "tap(a.sceneNode) return heard()",
         "a.onClick() b.onValueChanged(false) b.onValueFalse(false)"},
    });
    EXPECT_EQ(log, std::vector<std::string>());
}

TEST_F(SelectableTest, NodesFollowAToggle) {
    // The nodes are stored the wrong way round for a toggle that is off, page shown and cover
    // hidden, so the first check proves that the follower sets them itself.
    const TestBundle bundle(R"(<bundle name="tab"><asset class="SceneNode">
        <component class="RectTransform"/><component class="Toggle"/>
        <component class="ToggledObjects">
          <activate><item value=""/><item value="page"/></activate><deactivate><item value="cover"/></deactivate>
        </component>
        <child as="page" name="page"/><child as="cover" name="cover" active="0"/>
      </asset></bundle>)",
                            {&RectTransform::Type, &UI::Toggle::Type, &UI::ToggledObjects::Type});
    SceneNode* tab = bundle.clone();
    UI::ToggledObjects& follower = *tab->GetComponent<UI::ToggledObjects>();
    give("tab", tab);
    run("t = tab:GetComponent('Toggle') "
        "function shown() return tab:FindDirect('page').activeSelf, tab:FindDirect('cover').activeSelf end");
    check({{"return shown()", "false, true"}, {"frames(1) t.isOn = true return shown()", "true, false"}});
    // While disabled the follower misses the change to off, and the nodes keep what they last
    // showed.
    follower.setEnabled(false);
    check({{"t.isOn = false return shown()", "true, false"}});
    // Enabling must read the toggle's present value; waiting for the next event would leave page
    // shown for a toggle that is off.
    follower.setEnabled(true);
    check({{"return shown()", "false, true"}});
    EXPECT_EQ(log, std::vector<std::string>());
}

TEST_F(SelectableTest, StoredCirclesComeToAnEnd) {
    const auto sets = [](std::string event, const char* value) { // each call makes two more
        const std::string call = fmt::format(
            "<item m_Target='t' m_MethodName='set_isOn' m_Mode='6'><m_Arguments m_BoolArgument='{}'/></item>",
            value);
        return fmt::format("<{0}><m_PersistentCalls><m_Calls>{1}{1}</m_Calls></m_PersistentCalls></{0}>",
                           event, call);
    };
    // The node own stands in both lists and also carries the follower, so switching it disables
    // and enables the very component that is switching; it must settle as active. The toggle t
    // answers true with two calls to switch off and false with two to switch on. The calls can
    // double at each level, so a limit on depth alone would not help: 30 levels would mean about
    // 2^30 calls.
    const TestBundle bundle(R"(<bundle><asset class="SceneNode" as="own"><component class="Toggle"/>
          <component class="ToggledObjects">
            <activate><item value="own"/></activate><deactivate><item value="own"/></deactivate>
          </component>
        </asset><asset class="SceneNode"><component class="Toggle" as="t">)" +
                                sets("m_onValueTrue", "0") + sets("m_onValueFalse", "1") +
                                "</component></asset></bundle>",
                            {&UI::Toggle::Type, &UI::ToggledObjects::Type});
    const SceneNode* own = bundle.clone();
    run("frames(1)");
    EXPECT_TRUE(own->activeSelf());
    EXPECT_EQ(log, std::vector<std::string>());

    UI::Toggle& toggle = *bundle.clone(1)->GetComponent<UI::Toggle>();
    // Negating the present value makes each round a real change, whatever value the broken circle
    // left. One round may add one entry, however many calls it cut short.
    for (const std::size_t errors : {1, 2}) {
        toggle.setIsOn(!toggle.isOn());
        EXPECT_EQ(log.size(), errors);
    }
    EXPECT_TRUE(logged("call each other"));
}

TEST_F(SelectableTest, ACloneHasItsOwnTriggers) {
    run("control('Button')");
    UI::Button* button = canvas->GetComponentInChildren<UI::Button>();
    button->animationTriggers()->pressedTrigger = "Down";
    const UI::Button* clone = as<UI::Button>(EngineObject::Instantiate(button));
    // Changing the original after cloning tells a copy from a shared object: a shared one would
    // now read Other in the clone as well.
    button->animationTriggers()->pressedTrigger = "Other";
    EXPECT_EQ(clone->animationTriggers()->pressedTrigger, "Down");
}

// The second number of tint is the mark's alpha, 0 while off. Switching on fades it: partway after
// two frames, complete after seven. Setting toggleTransition to 0 makes later changes immediate,
// which the final check relies on, as it reads the tint without a frame in between.
TEST_F(SelectableTest, TheCheckMarkFollowsTheValueAgainstAnAnimation) {
    check({
        {"t = control('Toggle') mark = select(3, picture('mark', t.sceneNode)) t.graphic = mark frames(1) "
         "return "
         "tint(mark)",
         "1/0"},
        {"t.isOn = true frames(2) local midway = tint(mark) frames(5) return midway > '1/0' and midway < "
         "'1/1', tint(mark)",
         "true, 1/1"},
        {"listen(t, '', 'onValueChanged') t.toggleTransition = 0", ""},
    });
    UI::Toggle& toggle = *canvas->GetComponentInChildren<UI::Toggle>();
    // Value and mark agree here, so the notice must stay silent.
    UIListener::tell(toggle, &UIListener::onAnimated);
    check({{"return heard()", ""}});
    // Sets the mark to off behind the toggle's back while the value is on. On the next notice the
    // toggle must go by its value: it shows the mark again and announces true.
    toggle.graphic->canvasRenderer()->color.a = 0;
    UIListener::tell(toggle, &UIListener::onAnimated);
    check({{"return heard(), tint(mark)", "onValueChanged(true), 1/1"}});
}

} // namespace
