/*
 * Takes key events from the engine's queue while the field is focused and turns them into edits of
 * m_edit. OnUpdateSelected drains the queue, and pressKey decides whether a key ends the edit,
 * deletes, moves the caret, works a shortcut or types. Typed and pasted characters meet in typeIn,
 * which applies the limits and the validation. The label is brought up to date after the queue has
 * been worked through, so code in between can't rely on its layout.
 */
#include "engine/Engine.h"
#include "engine/Event.h"
#include "engine/text/Font.h"
#include "ui/controls/InputField.h"
#include "util/Utf8.h"

// What the keys of a real keyboard do to an input field.
namespace OmbraEngine::UI {

// The division drops its remainder: 65535 / 4 is 16383, which leaves 16382 characters.
static constexpr int longestTypedText = 65535 / 4 - 1; // what one mesh has vertices for

void InputField::OnUpdateSelected(BaseEventData* data) {
    if (!isFocused()) return;
    const Ref<Object> held = this;
    bool heardAny = false;
    // Asked again for each event, since a key may end the edit; the events behind it then stay in
    // the queue.
    while (isFocused()) {
        const std::optional<Event> event = Engine::current().input.popEvent();
        if (!event) break;
        if (event->type == EventType::KeyDown) {
            heardAny = true;
            // Escape has set wasCanceled by now, so it ends the edit unconfirmed, while Return and
            // Enter confirm it.
            if (pressKey(*event) == EditState::Finish) DeactivateInputField(!wasCanceled());
        } else if (event->commandName == "SelectAll") {
            heardAny = true;
            m_edit.selectAll();
        }
    }
    if (heardAny) ForceLabelUpdate();
    if (!data) throw NullReferenceException("the event record is null");
    data->used = true;
}

InputField::EditState InputField::pressKey(const Event& key) {
    using enum KeyCode;
    // Escape and Return don't end the edit here: they may belong to the composition. An event
    // without key or character just refreshes the label.
    if (!composition().empty()) { // the keys are the input method's
        if (key.keyCode == None && key.character == 0) ForceLabelUpdate();
        return EditState::Continue;
    }
    if (key.keyCode == Escape) m_state.wasCanceled = true;
    const bool confirms =
        (key.keyCode == Return || key.keyCode == Enter) && m_lineType != LineType::MultiLineNewline;
    if (confirms || key.keyCode == Escape) return EditState::Finish;

    // Control together with Alt is left out because AltGr can arrive that way, and the character
    // it makes has to reach typeKey.
    const bool isControlOnly = key.control && !key.alt && !key.shift;
    if (key.keyCode == Backspace)
        change(&EditedText::backspace);
    else if (key.keyCode == Delete)
        change(&EditedText::deleteForward);
    else if (!moveCaret(key) && !(isControlOnly && pressShortcut(key.keyCode)))
        typeKey(withLineFeed(key.character));
    return EditState::Continue;
}

// ---- Moving

bool InputField::moveCaret(const Event& key) {
    const auto step = key.control ? EditedText::Step::Word : EditedText::Step::Character;
    switch (key.keyCode) {
    case KeyCode::Home:
        MoveTextStart(key.shift);
        return true;
    case KeyCode::End:
        MoveTextEnd(key.shift);
        return true;
    case KeyCode::Left:
        m_edit.moveLeft(step, key.shift);
        return true;
    case KeyCode::Right:
        m_edit.moveRight(step, key.shift);
        return true;
    case KeyCode::Up:
        moveByLine(true, key.shift);
        return true;
    case KeyCode::Down:
        moveByLine(false, key.shift);
        return true;
    default:
        return false;
    }
}

void InputField::moveByLine(bool up, bool shift) {
    // A selection gives way to its edge in the direction of the move: from 3 to 8, Up sets out
    // from 3 and Down from 8.
    if (!shift) m_edit.moveTo(up ? m_edit.selectionStart() : m_edit.selectionEnd());
    std::optional<int> target;
    if (multiLine() && hasFont()) { // laid out anew: an earlier key may have changed the text
        const InputLines lines = layOut(wholeText());
        target = up ? lines.above(m_edit.focus()) : lines.below(m_edit.focus());
    }
    // Where there is no further line, and in single-line fields, Up goes to the start of the text
    // and Down to its end. With shift the move extends the selection.
    m_edit.moveTo(target.value_or(up ? 0 : m_edit.length()), shift);
}

// ---- Changing

void InputField::change(bool (EditedText::*how)()) {
    // The edit reports whether it did anything, so Backspace at the very start of the text tells
    // the listeners nothing.
    if (!readOnly && (m_edit.*how)()) tellChange();
}

void InputField::typeKey(char16_t character) {
    constexpr char16_t del = 127;
    // Tab and line feed are let through without asking the font, which may have no glyph for them;
    // other characters need one.
    if (character == '\t' || character == '\n') {
        if (m_lineType != LineType::SingleLine) typeIn(character);
    } else if (character != del && hasFont() && m_label->font()->HasCharacter(character)) {
        typeIn(character);
    }
}

void InputField::typeIn(char16_t character) {
    // Where soft keyboards are supported, text comes in through followKeyboard, and taking keys as
    // well would enter it twice.
    if (readOnly || m_edit.length() >= longestTypedText || TouchScreenKeyboard::isSupported()) return;
    const auto at = static_cast<std::size_t>(m_edit.selectionStart());
    // Validation sees the text, the place and whether there is a selection. It may hand back
    // another character, or 0 to refuse this one.
    character = validated({m_edit.text(), at, m_edit.hasSelection()}, character);
    if (character != 0 && m_edit.insert(character, m_characterLimit)) tellChange();
}

// ---- With the control key

bool InputField::pressShortcut(KeyCode key) {
    switch (key) {
    case KeyCode::A:
        m_edit.selectAll();
        return true;
    case KeyCode::C:
        copy();
        return true;
    case KeyCode::X:
        cut();
        return true;
    case KeyCode::V:
        paste();
        return true;
    default:
        return false;
    }
}

void InputField::copy() const {
    Engine::current().application.clipboard =
        m_inputType == InputType::Password ? "" : utf8::fromUtf16(m_edit.selectedText());
}

void InputField::cut() {
    copy();
    if (!readOnly) m_edit.deleteSelection();
    tellChange();
    ForceLabelUpdate();
}

void InputField::paste() {
    // Goes through typeIn one character at a time, so a long paste stops growing at the limit and
    // refused characters are skipped. A listener may destroy the field between two characters,
    // hence the check in each round.
    for (const char16_t c : utf8::toUtf16(Engine::current().application.clipboard))
        if (!destroyed() && (c >= ' ' || c == '\t' || c == '\n' || c == '\r')) typeIn(c);
}

} // namespace OmbraEngine::UI
