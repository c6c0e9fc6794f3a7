/*
 * Begins and ends the editing of a text field, and keeps the field in step with a soft keyboard in
 * between. Requests to edit set m_state.wantsFocus, and LateUpdate later hands over to takeFocus,
 * which opens the keyboard or turns on the input method. While the edit lasts, LateUpdate compares
 * the keyboard's text with the field's and carries differences across. Each end comes down to
 * DeactivateInputField, which puts back the old text after a cancel and then tells the listeners.
 */
#include "engine/Engine.h"
#include "ui/BaseInputModule.h"
#include "ui/controls/InputField.h"
#include "util/Utf8.h"
#include "util/text/Utf16.h"

// How an edit begins and ends, and the soft keyboard that is open in between.
namespace OmbraEngine::UI {

using EventSystems::EventSystem;

static void setCompositionMode(EventSystems::BaseInput* source, IMECompositionMode mode) {
    source ? source->setImeCompositionMode(mode) : InputEx::setImeCompositionMode(mode);
}

// ---- Beginning

void InputField::ActivateInputField() {
    if (!hasFont() || !isUsable()) return;
    TouchScreenKeyboard* keyboard = m_state.keyboard.get();
    // A focused field whose keyboard was put away gets the same keyboard back. The edit goes on,
    // so originalText still holds what a cancel has to restore.
    if (isFocused() && keyboard && !keyboard->active()) {
        keyboard->setActive(true);
        keyboard->text = text();
    } else {
        m_state.wantsFocus = true;
    }
}

void InputField::OnSelect(BaseEventData* data) {
    Selectable::OnSelect(data);
    ActivateInputField();
}

void InputField::OnSubmit(BaseEventData*) {
    if (isUsable() && !isFocused()) m_state.wantsFocus = true;
}

void InputField::OnPointerClick(PointerEventData& pointer) {
    if (isPrimary(pointer)) ActivateInputField();
}

void InputField::LateUpdate() {
    // The request is cleared even when the field is focused already; left standing, it would begin
    // a new edit right after this one ends.
    if (std::exchange(m_state.wantsFocus, false) && !isFocused()) return takeFocus();
    if (isFocused() && TouchScreenKeyboard::isSupported()) followKeyboard();
    scrollWithDrag();
    blink();
}

void InputField::takeFocus() {
    EventSystem* system = EventSystem::current();
    if (!system) return;
    if (system->currentSelectedSceneNode() != sceneNode()) system->SetSelectedSceneNode(sceneNode());
    // Cleared ahead of the IsActive check, so a field that was switched off meanwhile isn't left
    // with a request pending.
    m_state.wantsFocus = false; // being selected has asked for it once more
    if (!IsActive()) return;    // a listener's doing

    if (TouchScreenKeyboard::isSupported()) {
        openKeyboard();
        m_edit.moveTo(m_edit.length());
    } else {
        setCompositionMode(inputSource(), IMECompositionMode::On);
        m_edit.selectAll();
    }
    m_state.isFocused = true;
    m_state.wasCanceled = false;
    // DeactivateInputField goes back to this text when the edit is canceled.
    m_state.originalText = text();
    restartBlink();
    ForceLabelUpdate();
}

// Once pressed, it stays highlighted for as long as it is being edited.
void InputField::DoStateTransition(SelectionState state, bool instant) {
    // A request counts as an edit, which covers the time between the press and takeFocus. The
    // first Pressed state is passed on as it is and sets hasLookedPressed; a Normal state that
    // follows is then turned into Highlighted.
    const bool isEdited = isFocused() || m_state.wantsFocus;
    if (isEdited && m_state.hasLookedPressed) state = SelectionState::Highlighted;
    m_state.hasLookedPressed = isEdited && (m_state.hasLookedPressed || state == SelectionState::Pressed);
    Selectable::DoStateTransition(state, instant);
}

// ---- Ending

void InputField::OnDeselect(BaseEventData* data, bool confirmSubmit) {
    // Ended first, so that a transition made by the base class finds neither focus nor
    // hasLookedPressed and isn't turned into Highlighted.
    DeactivateInputField(confirmSubmit);
    Selectable::OnDeselect(data);
}

void InputField::DeactivateInputField(bool confirmSubmit) {
    if (!isFocused()) return;
    // The listeners invoked below may let go of the field; this reference keeps it alive until the
    // method returns.
    const Ref<Object> held = this;
    const bool showsOnlyWhileEdited = displayRangeStart() > 0 || !composition().empty();
    // Falls before anything outside is called: a listener that gets back here finds no focus and
    // returns, so one edit isn't ended twice.
    m_state.isFocused = m_state.hasLookedPressed = false;
    if (const auto keyboard = std::exchange(m_state.keyboard, nullptr)) keyboard->setActive(false);
    setCompositionMode(inputSource(), IMECompositionMode::Automatic);
    showPlaceholder(m_edit.text().empty());
    markCaretDirty();
    // Without a label, or when not interactable, the edit ends with the text as it stands: nothing
    // is restored and neither event is sent.
    if (!m_label || !IsInteractable()) return;

    if (wasCanceled()) setText(std::string(m_state.originalText));
    m_edit.moveTo(0);
    if (showsOnlyWhileEdited) ForceLabelUpdate();
    // Both events get this one copy, even if the first listener changes the field's text.
    const std::string result = text();
    if (onEndEdit) onEndEdit->Invoke(result);
    if (confirmSubmit && onConfirmSubmit) onConfirmSubmit->Invoke(result);
}

// ---- The soft keyboard

bool InputField::shouldHideMobileInput() const {
    const RuntimePlatform platform = Engine::current().application.platform;
    return m_hideMobileInput || (platform != RuntimePlatform::Android && platform != RuntimePlatform::IOS);
}

void InputField::openKeyboard() {
    const auto* source = inputSource();
    // Set before the keyboard is opened, and left alone where the source reports no touch support.
    if (source ? source->touchSupported() : InputEx::touchSupported())
        enginePart<SoftKeyboard>().hideInput = shouldHideMobileInput();
    m_state.keyboard =
        TouchScreenKeyboard::Open(text(), {.type = m_keyboardType,
                                           .autocorrection = m_inputType == InputType::AutoCorrect,
                                           .multiline = multiLine(),
                                           .secure = m_inputType == InputType::Password,
                                           .placeholder = {}});
}

// Any listener may end the edit, and the field has no keyboard then.
void InputField::followKeyboard() {
    placeCaretNode();
    // Held locally because listeners may empty m_state.keyboard on the way; the checks at the end
    // still need this one.
    const Ref<TouchScreenKeyboard> keyboard = m_state.keyboard;
    if (!keyboard) return OnDeselect(nullptr, false);

    std::u16string typed = utf8::toUtf16(keyboard->text);
    if (typed == m_edit.text()) {
        if (!keyboard->done() && followKeyboardSelection()) ForceLabelUpdate();
    } else if (readOnly) {
        // A read-only field overrules the keyboard: what was typed is replaced with the field's
        // own text.
        keyboard->text = text();
    } else if (keyboard->done()) {
        // A character outside the basic plane is two surrogates in UTF-16 and both go: an "a" and
        // a "b" with an emoji between them are four units, and "ab" is left.
        std::erase_if(typed, utf16::isSurrogate);
        setText(utf8::fromUtf16(typed));
    } else {
        takeKeyboardText(typed);
    }

    // A different keyboard, or none, means that a listener has ended this edit, and a newer one
    // mustn't be ended in its place.
    if (m_state.keyboard != keyboard || !keyboard->done()) return;
    // Has to come before OnDeselect, which leads to the restoring of the old text.
    m_state.wasCanceled |= keyboard->wasCanceled();
    OnDeselect(nullptr, keyboard->status == TouchScreenKeyboard::Status::Done);
}

void InputField::takeKeyboardText(std::u16string_view typed) {
    std::u16string accepted;
    bool submits = false;
    for (std::size_t i = 0; i < typed.size() && !submits; ++i) {
        const char16_t c = validated({accepted, accepted.size()}, withLineFeed(typed[i]));
        // With "abcd" in a MultiLineSubmit field and Return pressed behind the "b", the keyboard
        // holds "ab", a line feed and "cd". At the line feed accepted is "ab"; adding the "cd"
        // behind it gives the old text, so accepted becomes "abcd" and the edit is submitted
        // unchanged.
        submits = c == '\n' && m_lineType == LineType::MultiLineSubmit;
        if (!submits && c != 0 && !utf16::isSurrogate(c)) accepted += c;
        // Return was all that the player pressed: what stands behind the caret isn't lost.
        if (submits && m_edit.text() == accepted + std::u16string(typed.substr(i + 1)))
            accepted = m_edit.text();
    }
    accepted.resize(withinLimit(accepted).size());
    // Compared before accepted is moved into m_edit. A submit that leaves the text as it was tells
    // of no change.
    const bool tells = !submits || accepted != m_edit.text();

    m_edit.setText(std::move(accepted));
    if (m_state.keyboard->canGetSelection())
        followKeyboardSelection();
    else
        m_edit.moveTo(m_edit.length());
    // Characters that were refused or cut off disappear from the keyboard too; otherwise the next
    // frame would find a difference and take the text again. It comes before tellChange, whose
    // listeners may end the edit and drop the keyboard.
    m_state.keyboard->text = text();
    if (tells) {
        tellChange();
        ForceLabelUpdate();
    }
    if (submits) OnDeselect(nullptr, true);
}

// Says whether it has moved.
bool InputField::followKeyboardSelection() {
    const std::optional<SelectionRange> selection = m_state.keyboard->selection;
    if (!selection) return false;
    const std::pair before(m_edit.anchor(), m_edit.focus());
    m_edit.setAnchor(selection->start);
    // The anchor is the start and the focus the far end: start 2 and length 3 give 2 and 5 in a
    // text of six.
    m_edit.setFocus(m_edit.anchor() + std::min(selection->length, m_edit.length()));
    return before != std::pair(m_edit.anchor(), m_edit.focus());
}

} // namespace OmbraEngine::UI
