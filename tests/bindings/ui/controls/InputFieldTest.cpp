/*
 * Drives an input field with taps, keys, an input method and a soft keyboard, and checks its text,
 * its selection and what is drawn. edit() brings the field into a known state; then state() reads
 * the text and selection, shown() the part of the text in the label, and boxes() the caret or
 * selection as rectangles. Positions count UTF-16 units, so an emoji such as 😀 takes two. With the
 * fixed font the label runs from -50 to 50, and ten Latin or five Chinese letters fill a line.
 */
#include "ui/controls/InputField.h"

#include "bindings/ui/controls/module.h"
#include "engine/Event.h"
#include "engine/rendering/Camera.h"
#include "tests/support/Bundle.h"
#include "tests/support/FixedFont.h"
#include "tests/support/Keyboard.h"
#include "tests/support/Pairs.h"
#include "tests/support/UITest.h"
#include "ui/controls/KeyBinding.h"
#include "ui/controls/OtherEventListenner.h"
#include "ui/layout/LayoutElement.h"

using namespace OmbraEngine;
using namespace OmbraEngine::UI;
using namespace Keyboard;
using enum KeyCode;

namespace {

// The label is 100 wide, in the middle of the canvas. A Latin letter is 10 wide, a Chinese one 20, a line 20
// high.
class InputFieldTest : public UITest<Bindings::uiControlsModule> {
protected:
    InputFieldTest() {
        run("node = picture('name', nil, 0, 0, 300, 100) field = node:AddComponent('InputField')");
        field = SceneNode::Find("name")->GetComponent<InputField>();
        label = SceneNode::Create("label", field->transform())->AddComponent<Text>();
        label->setFont(addFixedFont());
        label->setFontSize(20);
        label->rectTransform()->setSizeDelta({100, 20});
        field->setTextComponent(label);
        give("label", label);
    }

    // The caret is set after the tap, because a tap that begins an edit selects the whole text.
    // Updating the label and playing a frame brings what is drawn up to date before the caller
    // looks.
    void edit(std::string_view text, int caret) {
        field->setText(text);
        tap(field->sceneNode());
        field->setCaretPosition(caret);
        field->ForceLabelUpdate();
        playFrame();
    }
    // Twice the height gives room for two lines of 20.
    void editTwoLines(std::string_view text, int caret) {
        field->setLineType(InputField::LineType::MultiLineNewline);
        label->rectTransform()->setSizeDelta({100, 40});
        edit(text, caret);
    }

    std::string state() {
        return run("return field.text, field.selectionAnchorPosition, field.selectionFocusPosition");
    }
    std::string shown() {
        return fmt::format("{} {}-{}", label->text(), field->displayRangeStart(), field->displayRangeEnd());
    }
    // The caret's node stands before the label as the field's first child. Call this only once
    // there is a caret, since otherwise the label is the first child.
    CanvasRenderer* caret() {
        return field->transform()->GetChild(0)->sceneNode()->GetComponent<CanvasRenderer>();
    }
    std::string boxes() { // left, bottom, right and top of each
        std::string all;
        const std::vector<Vector3> corners = caret()->mesh->vertices();
        // Each box has four corners, of which the first and third lie opposite each other.
        for (std::size_t i = 0; i < corners.size(); i += 4)
            all +=
                fmt::format("({} {} {} {})", corners[i].x, corners[i].y, corners[i + 2].x, corners[i + 2].y);
        return all;
    }

    InputField* field;
    Text* label;
    std::string& clipboard = engine.application.clipboard;
};

TEST_F(InputFieldTest, ItsTableAndItsPresets) {
    // A preset sets the details: 8 gives 2, 4 and 1. A detail that does not go with the preset
    // turns contentType into 9, as lineType 2 does after 8, while lineType 1 leaves preset 1
    // alone. The unknown preset -3 leaves the keyboard type at 8, and a negative limit becomes 0.
    check({
        {"field.contentType = 8 return field.inputType, field.keyboardType, field.characterValidation",
         "2, 4, 1"},
        {"field.lineType = 2 return field.contentType, field.multiLine", "9, true"},
        {"field.contentType = 1 field.lineType = 1 return field.contentType, field.inputType", "1, 1"},
        {"field.contentType = 6 return field.lineType, field.keyboardType, field.characterValidation",
         "0, 7, 5"},
        {"field.keyboardType = 8 return field.keyboardType, field.contentType", "8, 9"},
        {"field.contentType = -3 field.characterLimit = -1 return field.keyboardType, field.characterLimit",
         "8, 0"},
        {"return field.onValueChange == field.onValueChanged, field.shouldHideMobileInput", "true, true"},
        {"field.asteriskChar = '#'", "userdata expected", error},
        {"field:ProcessEvent(nil)", "got nil", error},
        {"field:OnDrag(nil)", "PointerEventData", error},
        {"field.interactable = false field:OnDrag(nil) field:OnSelect(nil) frames(1) return field.isFocused",
         "false"},
        {"field.textComponent = nil return field.preferredWidth, field.preferredHeight", "0, 0"},
        {"return pcall(field.get_caretColor, field), (pcall(field.expand_ScreenToLocal, field, 0, 0))",
         "false, false"},
    });
    EXPECT_TRUE(logged("Invalid InputField.keyboardType value set."));
    run(R"(function new() local new = control('InputField') new.textComponent, new.text = label, 'abc' return new end
           other = new())");
    EXPECT_EQ(
        run(eachPair(
            InputField::Type, "new()",
            {.values = "placeholder = label, onEndEdit = other.onEndEdit, "
                       "onConfirmSubmit = other.onEndEdit, onValueChange = other.onValueChange, "
                       "onValueChanged = other.onValueChange, text = 'xyz', "
                       "onDisplayRangeChanged = other.onDisplayRangeChanged",
             .linked = "contentType lineType inputType keyboardType characterValidation multiLine,"
                       "caretPosition selectionAnchorPosition selectionFocusPosition,"
                       "customCaretColor caretColor",
             .skipped = "shouldHideMobileInput textComponent caretColor asteriskChar displayRangeEnd"})),
        "");
}

TEST_F(InputFieldTest, AScriptSetsItsText) {
    run("listen(field, '', 'onValueChanged') function set(text) field.text = text return heard(), "
        "field.caretPosition end");
    // Setting an equal text is silent, yet nil is reported even when the text is already empty.
    // The limit of 4 does not cut the text already there; a new one loses its emoji whole, as only
    // half would fit. The cut comes before the filter: a-b-cde becomes a-b- and then ab. Six
    // letters of 20 are 120 wide; wrapped at 100 and followed by b, they take three lines, 60.
    check({
        {"return set('')", ", 0"},
        {"return set(nil)", "onValueChanged(), 0"},
        {"return set('a\\nb\\tc\\0😀')", "onValueChanged(abc😀), 0"},
        {"field.characterLimit = 4 return field.text, set('abc😀d')", "abc😀, onValueChanged(abc), 0"},
        {"field.contentType = 4 return set('a-b-cde')", "onValueChanged(ab), 2"},
        {"field.enabled = false return set('a-b')", "onValueChanged(a-b), 3"},
        {"field.contentType, field.lineType, field.characterLimit = 0, 2, 0 set('一二三四五六\\nb') "
         "return field.preferredWidth, field.preferredHeight",
         "120, 60"},
    });
    // A returned character replaces the one given and a zero drops it: a and b become x, c is
    // dropped and d is kept.
    field->onValidateInput = [](std::u16string_view, int index, char16_t c) {
        return index < 2 ? u'x' : c == 'd' ? c : u'\0';
    };
    field->setText("abcd");
    EXPECT_EQ(field->text(), "xxd");
}

TEST_F(InputFieldTest, KeysEditIt) {
    field->setText("old");
    tap(field->sceneNode());
    EXPECT_EQ(state(), "old, 3, 0");
    type("one\t two😀\x7f\x03\x01");
    press(LeftShift);
    EXPECT_EQ(state(), "one two, 7, 7");
    // Selects two, from 7 back to 4, and cuts it. On a single line Up takes the caret to 0, so the
    // paste gives twoone with the caret at 3. V with Alt held pastes nothing. Delete and Backspace
    // then take the o on either side, which leaves twne and a space.
    press(Left, {LeftCtrl, LeftShift});
    press(X, {LeftCtrl});
    press(Up);
    press(V, {LeftCtrl});
    press(V, {LeftCtrl, LeftAlt});
    press(Delete);
    press(Backspace);
    press(End, {LeftShift});
    EXPECT_EQ(state(), "twne , 2, 5");

    field->readOnly = true;
    type("x");
    // Nothing can be removed or pasted while the field is read-only, yet X still copies the
    // selection.
    for (const KeyCode key : {Backspace, Delete, V, X}) press(key, {LeftCtrl});
    EXPECT_EQ(state() + clipboard, "twne , 2, 5ne ");

    field->setContentType(InputField::ContentType::Password);
    // Copying from a password field leaves the clipboard empty instead of giving the text away.
    engine.input.queueEvent({.type = EventType::ExecuteCommand, .commandName = "SelectAll"});
    press(C, {LeftCtrl});
    EXPECT_EQ(state() + clipboard, "twne , 5, 0");
    EXPECT_EQ(shown(), "***** 0-5");

    field->readOnly = false;
    // Counts an event only if its text is one longer than the last one counted, so 16382 shows
    // that a paste enters letter by letter with an event for each. The control character and the
    // emoji in front are dropped, and the text stops at 16382 of the 20000 letters.
    run("changes = 0 system:AddOmbraEventListener(field.onValueChanged, function(text) "
        "if #text == changes + 1 then changes = changes + 1 end end)");
    clipboard = "\x01😀" + std::string(20'000, 'a');
    press(V, {LeftCtrl});
    EXPECT_EQ(field->text(), std::string(16382, 'a'));
    EXPECT_EQ(run("return changes"), "16382");
}

TEST_F(InputFieldTest, OneLineScrollsWithTheCaret) {
    // Fifteen letters need 150, so the last ten are shown and the caret stands at the right edge,
    // 50. Eleven steps left take it to 4, and the shown part moves just far enough to begin there.
    edit("abcdefghijklmno", 15);
    EXPECT_EQ(shown(), "fghijklmno 5-15");
    EXPECT_EQ(boxes(), "(50 -10 51 10)");
    for (int i = 0; i < 11; ++i) press(Left);
    EXPECT_EQ(shown(), "efghijklmn 4-14");
    press(End, {LeftShift});
    EXPECT_EQ(boxes(), "(-50 -10 50 10)");
    tap(Vector2(1, 1));
    EXPECT_EQ(shown(), "abcdefghij 0-10");
    EXPECT_EQ(boxes(), "");

    // The new letter is 20 wide, so only eight Latin ones fit beside it: 80 + 20 = 100.
    edit("abcdefghijk", 9);
    type("天");
    EXPECT_EQ(shown(), "bcdefghi天 1-10");

    edit("😀😀😀😀😀😀a", 13);
    EXPECT_EQ(shown(), "😀😀😀😀a 4-13");
}

TEST_F(InputFieldTest, RichTextDoesNotShiftTheCaret) {
    // The tags take up positions but no width. Position 10 lies behind the bold a, here 11 wide,
    // and two < of 10, so at -50 + 31 = -19. The finger at -28 is on the left half of the second
    // <, which gives the position before it, 9.
    edit("<b>a</b><<c", 10);
    EXPECT_EQ(boxes(), "(-19 -10 -18 10)");
    EXPECT_EQ(run("down(-28, 0) up(-28, 0) return field.caretPosition"), "9");
}

TEST_F(InputFieldTest, ItLooksPressedOnlyForThePressThatBeginsAnEdit) {
    // first is the tint under the press that begins the edit, edited the one after its release. A
    // further press has to look like edited until the edit has ended.
    run("function look() frames(10) return tint(field.targetGraphic) end "
        "down(0, 0) first = look() up(0, 0) edited = look()");
    check({
        {"down(0, 0) local second = look() up(0, 0) return first ~= edited, second == edited", "true, true"},
        {"field:DeactivateInputField() down(900, 0) up(900, 0) down(0, 0) return look() == first", "true"},
    });
}

TEST_F(InputFieldTest, WrappedLinesScrollWithTheCaret) {
    editTwoLines("一二三四五六七八九十甲乙\n", 1);
    EXPECT_EQ(shown(), "一二三四五六七八九十 0-10");
    press(Down);
    EXPECT_EQ(boxes(), "(-30 -20 -29 0)");
    // Carries the selection from 6 to 11, on the third line. The label scrolls by one line to show
    // it, and each of the two lines gets a box of its own.
    press(Down, {LeftShift});
    EXPECT_EQ(shown(), "六七八九十甲乙\n 5-13");
    EXPECT_EQ(boxes(), "(-30 0 50 20)(-50 -20 -30 0)");
    // Reaches 13, the empty line behind the line feed, so the first two lines scroll away.
    press(Down);
    EXPECT_EQ(shown(), "甲乙\n 10-13");
    press(Return);
    type("x");
    EXPECT_EQ(shown(), "\nx 13-15");

    field->MoveTextStart(false);
    press(Down);
    press(Down); // to the very end of what was shown
    EXPECT_EQ(shown(), "六七八九十甲乙\n 5-13");
    for (const int expected : {5, 0, 0}) {
        press(Up);
        EXPECT_EQ(field->selectionFocusPosition(), expected);
    }

    field->DeactivateInputField();
    field->MoveTextEnd(false); // nobody sees that caret
    EXPECT_EQ(shown(), "一二三四五六七八九十 0-10");
}

TEST_F(InputFieldTest, TheLabelShowsTheCaretsLineHoweverItWrapsItsPart) {
    Font::addBuiltIn();
    label->setFont(engine.resources.Load<Font>("Arial"));
    const std::string text = "need the go I market a am need go I market sword is sword it";
    editTwoLines(text, 0);
    label->rectTransform()->setSizeDelta({200, 46});
    field->MoveTextEnd(false);
    // Visits every position from the end down to 0. With a proportional font a part laid out by
    // itself can wrap otherwise than within the whole text, so the end is taken from what the
    // label's own generator drew, turned back into a position of the plain text.
    for (int caret = static_cast<int>(text.size()); caret >= 0; --caret, press(Left)) {
        playFrame();
        ASSERT_EQ(field->selectionFocusPosition(), caret);
        const auto& drawn = *label->cachedTextGenerator();
        EXPECT_LE(field->displayRangeStart(), caret);
        EXPECT_GE(field->displayRangeStart() + drawn.PlainCharPosFromInternal(drawn.characterCountVisible()),
                  caret)
            << shown();
    }
}

TEST_F(InputFieldTest, AFieldThatBecomesAPasswordHidesItsTextAtOnce) {
    field->setText("abc");
    // No frame is played in between: the label has to change within the setter itself.
    for (const auto& [change, text] :
         {std::pair("contentType = 7", "***"), {"inputType = 0", "abc"}, {"inputType = 2", "***"}}) {
        run(std::string("field.") + change);
        EXPECT_EQ(label->text(), text) << change;
    }
}

TEST_F(InputFieldTest, APointerPlacesTheCaretAndSelects) {
    label->setLineSpacing(1.5f);
    editTwoLines("一二三四五六七", 0);
    label->rectTransform()->setSizeDelta({100, 50});
    run("function at(x, y) down(x, y) up(x, y) return field.caretPosition end");
    // Lines are 20 high and 30 apart, so they cover 25 to 5 and -5 to -25, with 0 between them.
    // The second letter has its middle at -20: left of it is position 1, right of it 2. On the
    // second line -19 falls behind the seventh letter. A point above the text gives 0, one below
    // it the end.
    check({
        {"return at(-21, 15), at(-19, 15), at(-19, 2), at(-19, -2), at(40, -15)", "1, 2, 2, 7, 7"},
        {"return at(0, 45), at(0, -45), at(-39, -15)", "0, 7, 6"},
    });

    // A line feed belongs to the line that it ends, and what is right of it lies before it.
    label->rectTransform()->setSizeDelta({100, 140});
    // The four lines begin at 0, 3, 4 and 5, and their middles lie at 60, 30, 0 and -30.
    edit("ab\n\n\nc", 0);
    check({{"return at(40, 60), at(-49, 30), at(40, 0), at(-49, -30), at(40, -30)", "2, 3, 4, 5, 6"}});
    label->rectTransform()->setSizeDelta({100, 50});

    field->setLineType(InputField::LineType::SingleLine);
    edit("abcdefghijklmnopqrst", 0);
    run("down(-30, 0) slide(0, 0)");
    EXPECT_EQ(state(), "abcdefghijklmnopqrst, 2, 5");
    // Held beyond the label's edge at 50, the finger scrolls the text as frames pass, until it is
    // lifted.
    run("slide(70, 0) frames(6)");
    EXPECT_EQ(shown(), "defghijklm 3-13");
    run("up(70, 0) frames(6)");
    EXPECT_EQ(state(), "abcdefghijklmnopqrst, 2, 13");

    // Hidden while it selects, it has lost the pointer.
    run("down(-30, 0) slide(0, 0) slide(70, 0) node:SetActive(false) up(70, 0) node:SetActive(true)");
    edit("abcdefghijklmnopqrst", 2);
    run("frames(20)");
    EXPECT_EQ(state(), "abcdefghijklmnopqrst, 2, 2");
}

TEST_F(InputFieldTest, PointerAndCaretAgreeOnEveryKindOfCanvas) {
    Canvas& surface = *canvas->GetComponent<Canvas>();
    Camera* camera = SceneNode::Create()->AddComponent<Camera>();
    camera->transform()->setEulerAngles({10, 70, 5});
    surface.setWorldCamera(camera);
    field->caretBlinkRate = 0;
    editTwoLines("一二三四五六七八九十甲乙", 0);

    for (const RenderMode mode : {RenderMode::ScreenSpaceOverlay, RenderMode::ScreenSpaceCamera})
        for (const float scale : {2.0f, 0.5f, 1.5f}) { // the label is still laid out for the one before
            SCOPED_TRACE(fmt::format("mode {}, scale {}", int(mode), scale));
            surface.setRenderMode(mode);
            surface.setScaleFactor(scale);
            camera->orthographic = scale < 1;
            playFrame();
            const auto onScreen = [&](float x, float y) {
                return RectTransformUtility::WorldToScreenPoint(
                    surface.isOverlay() ? nullptr : camera, label->transform()->TransformPoint({x, y, 0}));
            };
            EXPECT_LT((field->ScreenToLocal(onScreen(14, -10)) - Vector2(14, -10)).length(), 0.01f);
            // The point is 64 from the left, just past the third letter of the second line. That
            // is position 8, with its caret at -50 + 60 = 10.
            tap(onScreen(14, -10));
            EXPECT_EQ(shown() + boxes(), "一二三四五六七八九十 0-10(10 -20 11 0)");
            drag(onScreen(-28, 10), onScreen(-8, -10) - onScreen(-28, 10));
            EXPECT_EQ(boxes(), "(-30 0 50 20)(-50 -20 -10 0)");
            label->SetVerticesDirty();
            playFrame();
        }
}

TEST_F(InputFieldTest, ALegacyLabelHasItsCaretInTheSamePlaces) {
    SceneNode* node = SceneNode::Create("legacy", field->transform());
    node->AddComponent<LegacyTextGenerator>();
    Text* legacy = node->AddComponent<Text>();
    legacy->setFont(label->font());
    legacy->setFontSize(20);
    // The old field goes first, so the node has one InputField at a time. field and label are then
    // set anew, because edit(), shown() and boxes() work through them.
    EngineObject::DestroyImmediate(field);
    field = node->parent()->AddComponent<InputField>();
    field->setTextComponent(label = legacy);

    editTwoLines("一二三四五六七八九十甲乙", 1);
    press(Down);
    EXPECT_EQ(boxes(), "(-30 -20 -29 0)");
    press(Down, {LeftShift});
    EXPECT_EQ(shown() + boxes(), "六七八九十甲乙 5-12(-30 0 50 20)(-50 -20 -30 0)");
}

TEST_F(InputFieldTest, TheCaretBlinksOnANodeOfItsOwn) {
    field->caretBlinkRate = 2;
    edit("ab", 1);
    EXPECT_EQ(caret()->name(), "name Input Caret");
    EXPECT_TRUE(caret()->sceneNode()->GetComponent<LayoutElement>()->ignoreLayout());
    EXPECT_EQ(engine.input.compositionCursorPos, Vector2(-40, 710));
    // Two blinks a second mean 0.25 seconds on and 0.25 off, so each step flips the caret.
    for (const char* expected : {"", "(-40 -10 -39 10)", ""}) {
        engine.Step(0.25f);
        EXPECT_EQ(boxes(), expected);
    }
    run("field.caretBlinkRate, field.caretWidth = 0, 3 frames(20)");
    EXPECT_EQ(boxes(), "(-40 -10 -37 10)");

    auto* clone = as<SceneNode>(EngineObject::Instantiate(field->sceneNode()));
    clone->GetComponent<InputField>()->setText("other");
    playFrame();
    // The label and one caret node: the clone must not gain a second caret beside the one it was
    // copied with.
    EXPECT_EQ(clone->transform()->childCount(), 2);
    EXPECT_EQ(label->text(), "ab");
    field->setEnabled(false);
    playFrame();
    EXPECT_FALSE(caret()->mesh);
}

TEST_F(InputFieldTest, AnInputMethodComposesInTheFocusedFieldOnly) {
    Graphic* hint = SceneNode::Create("hint", field->transform())->AddComponent<UI::Image>();
    field->placeholder = hint;
    edit("", 0);
    // The composed word is shown by the label and counted by the positions, but the field's text
    // stays empty. Neither Escape nor setCaretPosition(0) changes that; the tap drops the word and
    // brings the placeholder back.
    compose("ni");
    EXPECT_FALSE(hint->enabled());
    press(Escape);
    field->setCaretPosition(0);
    EXPECT_EQ(state() + shown(), ", 2, 2ni 0-2");
    tap(Vector2(1, 1));
    EXPECT_EQ(state() + shown(), ", 0, 0 0-0");
    EXPECT_TRUE(hint->enabled());
}

TEST_F(InputFieldTest, ListenersMayDoAnything) {
    check({
        {"system:AddOmbraEventListener(field.onDisplayRangeChanged, function(_, _, _, whole) "
         "  field:ForceLabelUpdate() field.text = endless and whole .. 'x' or whole:upper() end) "
         "field.text = 'abc' return field.text",
         "ABC"},
    });
    EXPECT_EQ(shown(), "ABC 0-3");
    // Now each event lengthens the text again, so it cannot settle. What matters is that the
    // setter returns and that label and text agree.
    run("endless = true field.text = ''");
    EXPECT_EQ(label->text(), field->text());

    run("field.onDisplayRangeChanged = nil listen(field, '', 'onEndEdit', 'onConfirmSubmit') "
        "system:AddOmbraEventListener(field.onValueChanged, function() SceneNode.DestroyImmediate(node) "
        "end)");
    tap(field->sceneNode());
    // Added behind the listener that destroys the node, so it shows that an event under way still
    // reaches later listeners. The pasted a raises it; b, c and the line feed find no field any
    // more, so nothing is submitted.
    run("listen(field, '', 'onValueChanged')");
    clipboard = "ab";
    engine.input.queueEvent({.keyCode = V, .control = true, .commandName = {}});
    type("c\n");
    EXPECT_EQ(run("return heard()"), "onEndEdit(a) onValueChanged(a)");
    EXPECT_EQ(log, std::vector<std::string>{});
}

TEST_F(InputFieldTest, AListenerMayDestroyItUnderTheSoftKeyboard) {
    SoftKeyboard& platform = enginePart<SoftKeyboard>();
    platform.isSupported = true;
    field->setLineType(InputField::LineType::MultiLineSubmit);
    for (const char* event : {"onValueChanged", "onDisplayRangeChanged", "onEndEdit", "onConfirmSubmit"})
        for (const bool isDone : {false, true}) {
            auto* copy =
                as<SceneNode>(EngineObject::Instantiate(field->sceneNode(), canvas->transform(), false));
            give("copy", copy->GetComponent<InputField>());
            run(fmt::format(
                "copy:ActivateInputField() frames(1) local node = copy.sceneNode "
                "system:AddOmbraEventListener(copy.{}, function() SceneNode.DestroyImmediate(node) end)",
                event));
            const Weak observed(copy);
            // Either a line feed submits while the keyboard is open, or the keyboard is closed
            // with plain text. Both ways raise the event under test, and its listener must leave
            // neither the copy nor a visible keyboard.
            platform.current->text = isDone ? "a" : "a\n";
            platform.current->setActive(!isDone);
            playFrame();
            EXPECT_FALSE(observed || platform.visible()) << event;
            EXPECT_EQ(log, std::vector<std::string>{}) << event;
        }
}

TEST_F(InputFieldTest, TheSoftKeyboardIsFollowedAndCorrected) {
    SoftKeyboard& platform = enginePart<SoftKeyboard>();
    platform.isSupported = true;
    engine.application.platform = RuntimePlatform::Android;
    run("field.contentType, field.characterLimit, field.text = 8, 4, '1'");
    tap(field->sceneNode());
    Ref<TouchScreenKeyboard> keyboard = platform.current.get();
    EXPECT_TRUE(keyboard->options.secure && !keyboard->options.autocorrection && !platform.hideInput);
    EXPECT_EQ(field->transform()->childCount(), 1); // the keyboard's own line has the caret

    const auto enter = [&](const char* text) {
        keyboard->text = text;
        type("9"); // keys type nothing here
        return keyboard->text + ": " + state();
    };
    // The field filters the keyboard's text and writes the result back: only digits remain, and
    // the 4 fills the limit.
    EXPECT_EQ(enter("1-😀2a345"), "1234: 1234, 4, 4");
    // Start plus length would overflow an int, so the length has to be cut to the text, which
    // gives 1 to 4.
    keyboard->selection = {1, 2'147'483'647};
    EXPECT_EQ(enter("1234"), "1234: 1234, 1, 4");
    field->readOnly = true;
    EXPECT_EQ(enter("12"), "1234: 1234, 1, 4");

    run("field.readOnly, field.contentType, field.lineType = false, 0, 1 listen(field, '', "
        "'onConfirmSubmit')");
    EXPECT_EQ(enter("12\r34"), "1234: 1234, 0, 0");
    EXPECT_EQ(run("return heard(), field.isFocused"), "onConfirmSubmit(1234), false");

    tap(field->sceneNode());
    run("field.interactable = false");
    EXPECT_FALSE(platform.visible());
}

TEST_F(InputFieldTest, ComesFromABundleWithItsListeners) {
    const TestBundle bundle(R"(
        <bundle name="login">
          <asset class="SceneNode" name="pin">
            <component class="InputField" m_TextComponent="label" m_Text="12" m_InputType="2" m_AsteriskChar="35"
                       m_CharacterLimit="3" m_CharacterValidation="1"/>
            <component class="OtherEventListenner"/>
            <component class="KeyBinding"/>
            <child name="label"><component class="Text" as="label"/></child>
          </asset>
        </bundle>)",
                            {&InputField::Type, &Text::Type, &OtherEventListenner::Type, &KeyBinding::Type});
    SceneNode* node = bundle.clone();
    field = node->GetComponent<InputField>();
    field->textComponent()->setFont(label->font());
    std::string heard;
    auto* listener = node->GetComponent<OtherEventListenner>();
    listener->inputvalueChangeAction = [&](SceneNode* from) { heard += *from->name() + " changed, "; };
    listener->inputeditEndAction = [&](SceneNode*) { heard += "ended"; };

    field->ActivateInputField();
    playFrame();
    // The x fails the validation, 3 fits and 4 is over the limit, so the text changes once.
    // Character 35 is #, which the label shows for each of the three digits.
    press(End);
    type("x34");
    press(Enter);
    EXPECT_EQ(heard, "pin changed, ended");
    EXPECT_EQ(field->text() + field->textComponent()->text(), "123###");
    EXPECT_TRUE(node->GetComponent<KeyBinding>()->isInput);
}

} // namespace
