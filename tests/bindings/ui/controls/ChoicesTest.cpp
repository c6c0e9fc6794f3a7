/*
 * Checks a slider, a toggle and a drop-down list by driving them with Lua scripts, simulated
 * fingers and direct calls, then comparing the events and layout that result with expected text.
 * Each fixture builds its widget in the constructor and leaves script globals such as s and d
 * behind. The rows of a check() work on that one widget in turn, so a row starts from what the
 * rows before it left and cannot be moved alone.
 */
#include "bindings/ui/controls/module.h"
#include "tests/support/Bundle.h"
#include "tests/support/Pairs.h"
#include "tests/support/UITest.h"
#include "ui/controls/DropDown.h"
#include "ui/controls/OtherEventListenner.h"
#include "ui/controls/Slider.h"
#include "ui/controls/Toggle.h"

using namespace OmbraEngine;

namespace {

// A track of 200 x 20, with a handle 20 wide.
class SliderTest : public UITest<Bindings::uiControlsModule> {
protected:
    SliderTest() {
        // The listener is added after maxValue and the two rectangles are set, so the tests hear
        // only their own changes. anchors() gives anchorMin and anchorMax as four rounded numbers,
        // which show where the slider has put a rectangle.
        check({{R"(
            node = picture('slider', nil, 0, 0, 200, 20)
            _, fill = picture('fill', node, 0, 0, 0, 0)
            _, handle = picture('handle', node, 0, 0, 20, 0)
            s = node:AddComponent('Slider')
            s.fillRect, s.handleRect, s.maxValue = fill, handle, 10
            listen(s, '', 'onValueChanged')
            function anchors(r) return table.concat({rounded(r.anchorMin.x), rounded(r.anchorMin.y), rounded(r.anchorMax.x), rounded(r.anchorMax.y)}, ' ') end)",
                ""}});
    }
};

TEST_F(SliderTest, ItsValueStaysBetweenItsEndsAndIsShown) {
    // The second 2.6 is silent because nothing changes. With whole numbers 2.6 becomes 3, 1e30 is
    // held to 10, the new maximum pulls that down to 8, and not-a-number ends as 0. A quarter of 0
    // to 8 is 2, drawn from 0.75 to 1 once the direction is reversed. Equal or infinite ends must
    // still give finite anchors.
    check({
        {"s.value = 2.6 s.value = 2.6 return heard(), anchors(fill), anchors(handle)",
         "onValueChanged(2.6), 0 0 0.26 1, 0.26 0 0.26 1"},
        {"s.wholeNumbers = true s.value = 1e30 s.maxValue = 8 s.value = 0/0 return heard()",
         "onValueChanged(3) onValueChanged(10) onValueChanged(8) onValueChanged(0)"},
        {"s.normalizedValue = 0.25 s.direction = 1 return s.value, anchors(fill)", "2, 0.75 0 1 1"},
        {"s:SetDirection(2, true) return anchors(fill), node.transform.sizeDelta, handle.sizeDelta",
         "0 0 1 0.25, Vector2(20, 200), Vector2(0, 20)"},
        {"s.minValue = 8 return s.normalizedValue, anchors(fill)", "0, 0 0 1 0"},
        {"s.minValue, s.maxValue = -1/0, 1/0 s.normalizedValue = 0.5 frames(1) return anchors(handle)",
         "0 0 1 0"},
        {"s.minValue, s.maxValue = 0, 8", ""},
    });
    UI::Slider& slider = *canvas->GetComponentInChildren<UI::Slider>();
    UI::Image& picture = *slider.fillRect()->sceneNode()->GetComponent<UI::Image>();
    // For a filled image the slider leaves the anchors whole and writes its share to fillAmount
    // instead: 6 / 8 = 0.75.
    picture.setImageType(UI::Image::ImageType::Filled);
    check({{"s.value = 6 return anchors(fill)", "0 0 1 1"}});
    EXPECT_EQ(picture.fillAmount(), 0.75f);
}

TEST_F(SliderTest, FingersAndKeysMoveIt) {
    // Ten units lie on 200, so x = 0 is 5 and 20 further is 6. At 10 the handle's middle is at
    // 100, and a finger at 95 holds it 5 off: moved to 55, the middle is at 60, which is 8.
    // Reversed, 80 is 20 from the starting end and gives 1. A move along the slider changes its
    // value even with a button on that side; a move across selects the neighbour.
    check({
        {"down(0, 0) slide(20, 300) slide(500, 0) up(500, 0) return heard()",
         "onValueChanged(5) onValueChanged(6) onValueChanged(10)"},
        {"down(95, 0) slide(55, 0) up(55, 0) return heard()", "onValueChanged(8)"}, // held off its middle
        {"s.direction = 1 down(80, 0) up(80, 0) return heard()", "onValueChanged(1)"},
        {"control('Button', 'left', -300, -1) control('Button', 'above', 0, 200) s:OnMove(move(0)) "
         "s:OnMove(move(1)) "
         "return heard(), s:FindSelectableOnLeft(), system.currentSelectedSceneNode.name",
         "onValueChanged(2), nil, above"},
        {"s.interactable = false down(0, 0) slide(9, 0) up(9, 0) s:OnMove(move(0)) return heard()", ""},
        {"s:OnDrag(nil)", "PointerEventData", error},
    });
}

TEST_F(SliderTest, AListenerForwardsEachControlToItsOwnCallback) {
    SceneNode& node = *canvas->GetComponentInChildren<UI::Slider>()->sceneNode();
    UI::Toggle& toggle = *node.AddComponent<UI::Toggle>();
    OtherEventListenner& listener = *node.AddComponent<OtherEventListenner>();
    std::string heard;
    listener.slidervalueChangeAction = [&](SceneNode* from) { heard += "slid " + *from->name(); };
    // The toggle is switched on before its action is set, so only the later switch to off is
    // heard.
    toggle.setIsOn(true);
    listener.togglevalueChangeAction = [&](SceneNode*) { heard += ", toggled"; };
    run("s.value = 1");
    toggle.setIsOn(false);
    EXPECT_EQ(heard, "slid slider, toggled");
}

// 160 x 30. Its list hangs below it, at most 150 high; an entry is 20 high, with margins of 4.
constexpr std::string_view dropDownText = R"(<bundle name="choice">
  <asset class="SceneNode" name="choice">
    <component class="RectTransform" sizeDelta="160 30"/><component class="Image"/>
    <component class="DropDown" template="list" captionText="caption" itemText="label" value="1">
      <options><item text="red"/><item text="green"/><item text="blue"/></options>
    </component>
    <child name="caption"><component class="RectTransform" sizeDelta="160 30"/><component class="Text" as="caption"/></child>
    <child name="template">
      <component class="RectTransform" as="list" anchorMin="0 0" anchorMax="1 0" pivot="0.5 1" sizeDelta="0 150"/>
      <child name="content">
        <component class="RectTransform" anchorMin="0 1" anchorMax="1 1" pivot="0.5 1" sizeDelta="0 28"/>
        <child name="item">
          <component class="RectTransform" anchorMin="0 0.5" anchorMax="1 0.5" sizeDelta="0 20"/>
          <component class="Image"/><component class="Toggle"/>
          <child name="label"><component class="RectTransform" sizeDelta="100 20"/><component class="Text" as="label"/></child>
        </child>
      </child>
    </child>
  </asset>
</bundle>)";

class DropDownTest : public UITest<Bindings::uiControlsModule> {
protected:
    DropDownTest() {
        choice.transform()->SetParent(canvas->transform(), false);
        give("d", &choice);
        run("listen(d, '', 'onValueChanged') frames(1) function list() return d.sceneNode:FindDirect('List') "
            "end");
    }
    // Searches the whole canvas, so the entries of an open list follow the caption. The brackets
    // make an empty text visible as [].
    std::string shown() const { // all texts that can be seen
        std::string all;
        for (const UI::Text* text : canvas->GetComponentsInChildren<UI::Text>())
            all += "[" + std::string(text->text()) + "]";
        return all;
    }

    TestBundle bundle{
        dropDownText,
        {&RectTransform::Type, &UI::Image::Type, &UI::Text::Type, &UI::Toggle::Type, &UI::DropDown::Type}};
    // Must stay below bundle: members are initialised in the order of their declaration, and this
    // one is cloned from it.
    UI::DropDown& choice = *bundle.clone()->GetComponent<UI::DropDown>();
};

TEST_F(DropDownTest, ATapOpensTheListAndAnotherChooses) {
    EXPECT_EQ(shown(), "[green]");
    // Three entries of 20 and two margins of 4 make 68. The list hangs from -15, the choice's
    // lower edge, so blue, the third entry, spans -59 to -79 and a finger at -70 picks index 2.
    check({{"listen(control('Button', 'cover', 0, -90), 'cover.', 'onClick') tap(d.sceneNode) d:Show() "
            "return list().transform.sizeDelta.y, system.currentSelectedSceneNode.name",
            "68, Option 1"}});
    EXPECT_EQ(shown(), "[green][red][green][blue]");
    check({{"down(0, -70) up(0, -70) frames(1) return heard(), list(), canvas.transform.childCount, "
            "system.currentSelectedSceneNode.name",
            "onValueChanged(2), nil, 2, choice"}});
    EXPECT_EQ(shown(), "[blue]");

    // Picking the current entry closes the list without an event. A finger at -120 is below the
    // list but on the cover button, which gets it only once the list is closed. With the choice at
    // -330 the list opens upwards, from -315 to -247, so -260 hits red and -280 green. The last
    // row destroys the choice from its own event, which leaves the button as the canvas's only
    // child.
    check({
        {"d:OnSubmit() down(0, -70) up(0, -70) return heard(), list()", ", nil"},
        {"d:Show() down(0, -120) up(0, -120) return heard(), list()", ", nil"}, // the blocker takes it
        {"down(0, -120) up(0, -120) return heard()", "cover.onClick()"},
        {"d:Show() d.sceneNode:SetActive(false) frames(1) d.sceneNode:SetActive(true) return "
         "canvas.transform.childCount",
         "2"},
        {"d.transform.anchoredPosition = v2(0, -330) d:Show() down(0, -260) up(0, -260) return heard()",
         "onValueChanged(0)"},
        {"d:AddOmbraEventListener(d.onValueChanged, function() SceneNode.DestroyImmediate(d.sceneNode) end) "
         "d:Show() down(0, -280) up(0, -280) frames(1) return heard(), canvas.transform.childCount",
         "onValueChanged(1), 1"},
    });
    EXPECT_EQ(log, std::vector<std::string>());
}

TEST_F(DropDownTest, ScriptsChangeTheOptions) {
    // A value past the end is held to the last option, so 99 becomes 4 and the 4 after it is
    // silent. A table with one bad entry is refused whole: 'more' is not added either.
    check({
        {"d:AddOptions_2{'gold', 7} d.value = 99 d.value = 4 return heard(), #d.options",
         "onValueChanged(4), 5"},
        {"d.options = {d.options[1], 'no record'}", "userdata expected, got string", error},
        {"d:AddOptions_2{'more', {}}", "string expected", error},
        {"return #d.options", "5"},
    });
    EXPECT_EQ(shown(), "[7]");
    // The nil counts as an option without a text, so the list has three entries, and the caption
    // shows the last one, red, once it is refreshed.
    run("d.options = {d.options[3], nil, d.options[1]}");
    EXPECT_EQ(shown(), "[]");
    run("d:RefreshShownValue() d:Show()");
    EXPECT_EQ(shown(), "[red][blue][][red]");
    run("d:OnCancel() d:ClearOptions() d.value = 0 d:Show()");
    EXPECT_EQ(shown(), "[]");

    check({{"d:Hide() frames(1) d.itemText = d.captionText d:Show() d.template = nil d:Show() return list(), "
            "heard()",
            "nil, "}});
    EXPECT_TRUE(logged("must lie on or below the template's toggle"));
    EXPECT_TRUE(logged("it has no template"));
}

TEST_F(DropDownTest, EachPropertyOfTheChoicesIsItsOwn) {
    // filled() gives each new drop-down two options, since the value is held to the options there
    // are and would otherwise have nowhere to move.
    run("_, rectangle, image = picture('part') other = control('Toggle') "
        "function filled() local new = control('DropDown') new:AddOptions_2{'a', 'b'} return new end");
    EXPECT_EQ(run(eachPair(UI::Toggle::Type, "control('Toggle')",
                           {.values = "group = with(canvas, 'ToggleGroup'), graphic = image, "
                                      "onClick = other.onClick, onValueChanged = other.onValueChanged, "
                                      "onValueTrue = other.onValueTrue, onValueFalse = other.onValueFalse"})),
              "");
    EXPECT_EQ(run(eachPair(UI::Slider::Type, "control('Slider')",
                           {.values = "fillRect = rectangle, handleRect = rectangle, "
                                      "onValueChanged = control('Slider').onValueChanged",
                            .linked = "minValue value normalizedValue"})),
              "");
    EXPECT_EQ(
        run(eachPair(UI::DropDown::Type, "filled()",
                     {.values = "template = rectangle, captionText = d.captionText, itemText = d.itemText, "
                                "captionImage = image, itemImage = image, options = d.options, "
                                "onValueChanged = d.onValueChanged"})),
        "");
}

} // namespace
