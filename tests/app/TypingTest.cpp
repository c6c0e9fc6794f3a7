/*
 * Types into a chat field by hardware keys, through an input method and on a soft keyboard, and
 * checks which events the field raises. The script's listeners append each event with its text to
 * one string; heard returns that string, empties it and adds whether the field is focused. An
 * expected value thus covers just what happened since the last call, in order.
 */
#include "engine/TouchScreenKeyboard.h"
#include "tests/support/GameTest.h"
#include "tests/support/Keyboard.h"
#include "tests/support/Touch.h"
#include "ui/EventSystem.h"

#include <fmt/format.h>

using namespace OmbraEngine;
using namespace Keyboard;

namespace {

// A game whose scripts have built the line of a chat.
class Typing : public GameTest {
protected:
    // An event system is added only if the game has none. sendOnConfirm, called later by the
    // tests, adds a second listener that clears the field and activates it again, as a chat does
    // after sending.
    Typing() {
        start({{"preload", R"(
            local function nothing() end
            EarlyTickGame, TickGame, LateTickGame, ReleaseGame, OnApplicationPause = nothing, nothing, nothing, nothing, nothing
            function GetGameDataSendFilter() return {} end
            function StartGame() end
            return function() return true end)"}});
        if (!EventSystems::EventSystem::current()) addEventSystem();
        EXPECT_EQ(run(R"(
            local function add(name, parent, class)
                local node = SceneNode.SceneNode(name)
                if parent then node.transform:SetParent(parent.transform, false) end
                return node:AddComponent(class), node
            end
            local _, canvas = add('canvas', nil, 'Canvas')
            canvas:AddComponent('GraphicRaycaster')
            field, chat = add('chat', canvas, 'InputField')
            label = add('label', chat, 'Text')
            label.font, field.textComponent = Resources.Load('Arial'), label

            local raised = ''
            for event, word in pairs{onValueChanged = 'changed', onEndEdit = 'ended', onConfirmSubmit = 'confirmed'} do
                field:AddOmbraEventListener(field[event], function(text) raised = raised .. word .. '(' .. text .. ') ' end)
            end
            function heard() local all = raised raised = '' return all .. (field.isFocused and 'focused' or 'idle') end
            function sendOnConfirm()
                field:AddOmbraEventListener(field.onConfirmSubmit, function() field.text = '' field:ActivateInputField() end)
            end)"),
                  "");
    }

    std::string heard() { return run("return heard()"); }
    void tapField() { tap(SceneNode::Find("chat")); }
    void tapElsewhere() { tap(Vector2(1, 1)); }
};

TEST_F(Typing, WithKeysAndAnInputMethod) {
    tapField();
    type("hi");
    compose("ni");
    // Text being composed shows in the label and moves the caret to 4, but isn't part of the
    // field's text yet.
    EXPECT_EQ(run("return label.text, field.text, field.caretPosition"), "hini, hi, 4");
    EXPECT_EQ(engine.input.imeCompositionMode, IMECompositionMode::On);
    press(KeyCode::Return); // the input method's
    engine.input.type("你");
    compose("");
    // There is no ended or confirmed here, so the Return pressed during the composition didn't
    // submit the line.
    EXPECT_EQ(heard(), "changed(h) changed(hi) changed(hi你) focused");
    press(KeyCode::Return);
    playFrame();
    EXPECT_EQ(heard(), "ended(hi你) confirmed(hi你) idle");
    EXPECT_EQ(engine.input.imeCompositionMode, IMECompositionMode::Automatic);

    press(KeyCode::Return); // it is still selected
    type("x");
    press(KeyCode::Escape);
    // Typing x replaces the whole text. Escape brings back what the field held when it was
    // activated, and ends the editing without a confirmation.
    EXPECT_EQ(heard(), "changed(x) changed(hi你) ended(hi你) idle");
    EXPECT_EQ(run("return field.wasCanceled, label.text"), "true, hi你");

    tapField();
    type("y");
    tapElsewhere();
    // Tapping elsewhere keeps the new text and ends the editing, also without confirming it.
    EXPECT_EQ(heard(), "changed(y) ended(y) idle");

    run("sendOnConfirm()");
    tapField();
    for (const std::string line : {"a", "b"}) {
        type(line);
        press(KeyCode::Return);
        // The empty changed() comes from the listener that clears the field. The second line is
        // typed without a tap, which works only because the field was activated again.
        EXPECT_EQ(heard(), fmt::format("changed({0}) ended({0}) confirmed({0}) changed() focused", line));
    }
    EXPECT_EQ(run("field:DeactivateInputField() return heard()"), "ended() idle");
}

TEST_F(Typing, WithASoftKeyboard) {
    using enum TouchScreenKeyboard::Status;
    SoftKeyboard& platform = enginePart<SoftKeyboard>();
    platform.isSupported = true;
    // Plays the platform's part: changes text and status of the open keyboard, then gives the
    // field one frame to notice. The field must have been activated before, so that there is a
    // current keyboard.
    const auto enter = [&](const char* text, TouchScreenKeyboard::Status status) {
        platform.current->text = text;
        platform.current->status = status;
        playFrame();
        return heard();
    };

    tapField();
    EXPECT_EQ(enter("hi", Visible), "changed(hi) focused");
    // The emoji, a character beyond U+FFFF, doesn't make it into the field, while 你 does.
    EXPECT_EQ(enter("hi😀你", Done), "changed(hi你) ended(hi你) confirmed(hi你) idle");
    tapField();
    EXPECT_EQ(platform.current->text, "hi你");
    // Canceling restores the text the keyboard was opened with; losing the focus, below, keeps the
    // new one. Neither confirms.
    EXPECT_EQ(enter("x", Canceled), "changed(x) changed(hi你) ended(hi你) idle");
    tapField();
    EXPECT_EQ(enter("y", LostFocus), "changed(y) ended(y) idle");
    tapField();
    tapElsewhere();
    EXPECT_EQ(heard(), "ended(y) idle");
    EXPECT_FALSE(platform.visible());

    run("sendOnConfirm()");
    tapField();
    // The field is idle at first although the listener has activated it again. The keyboard for
    // the next line is there only after one more frame, and it starts out empty.
    EXPECT_EQ(enter("a", Done), "changed(a) ended(a) confirmed(a) changed() idle");
    playFrame();
    EXPECT_EQ(platform.current->text, "");
    EXPECT_EQ(enter("b", Visible), "changed(b) focused");
}

} // namespace
