/*
 * Keeps an input field's text, limit and content settings, and ties the field to its label while
 * it is enabled. Text set from code ends up in replaceText, which filters and stores it, hands it
 * to an open soft keyboard, tells the listeners and then redraws the label. Setting the input or
 * keyboard type by itself goes through customise, which makes the content type Custom, while a
 * preset writes those members directly.
 */
#include "ui/controls/InputField.h"

#include "engine/Log.h"
#include "ui/BaseInputModule.h"
#include "util/Utf8.h"
#include "util/math/Stored.h"
#include "util/object/Message.h"
#include "util/text/Utf16.h"

namespace OmbraEngine::UI {

constexpr Message inputFieldMessages[]{
    message<&InputField::setText>("set_text"),
    message<&InputField::ActivateInputField>("ActivateInputField"),
    message<&InputField::DeactivateInputField>("DeactivateInputField"),
};
constinit TypeInfo InputField::Type{
    describe<InputField, Selectable>("OmbraEngine.UI.InputField", inputFieldMessages)};

std::span<const Field> InputField::fields() {
    using F = InputField;
    // The entry for m_Text goes through storeText, which sets the text without validation, limit
    // or event.
    static constexpr Field all[]{
        stored<&F::m_label>("m_TextComponent"),
        stored<&F::placeholder>("m_Placeholder"),
        stored<&F::m_contentType>("m_ContentType"),
        stored<&F::m_inputType>("m_InputType"),
        stored<&F::m_asterisk>("m_AsteriskChar"),
        stored<&F::m_keyboardType>("m_KeyboardType"),
        stored<&F::m_lineType>("m_LineType"),
        stored<&F::m_hideMobileInput>("m_HideMobileInput"),
        stored<&F::m_validation>("m_CharacterValidation"),
        stored<&F::m_characterLimit>("m_CharacterLimit"),
        stored<&F::onEndEdit>("m_OnEndEdit"),
        stored<&F::onConfirmSubmit>("m_OnConfirmSubmit"),
        stored<&F::onValueChanged>("m_OnValueChanged"),
        stored<&F::onDisplayRangeChanged>("m_OnDisplayRangeChanged"),
        stored<&F::m_caretColor>("m_CaretColor"),
        stored<&F::m_customCaretColor>("m_CustomCaretColor"),
        stored<&F::m_selectionColor>("m_SelectionColor"),
        stored<&F::storeText>("m_Text"),
        stored<&F::caretBlinkRate>("m_CaretBlinkRate"),
        stored<&F::m_caretWidth>("m_CaretWidth"),
        stored<&F::readOnly>("m_ReadOnly"),
    };
    return all;
}

// ---- Its life

void InputField::OnEnable() {
    Selectable::OnEnable();
    m_state.displayed = {0, m_edit.length()};
    // A dropped reference makes Rebuild create a new node. One that this field made is exempt from
    // the test, since it hangs under the label's parent and need not lie below the field.
    if (m_caret && !m_state.madeCaret && !m_caret->transform()->IsChildOf(transform()))
        m_caret = nullptr; // it is the original's
    updateCaretMaterial();
    listenToLabel(true);
    ForceLabelUpdate();
}

void InputField::OnDisable() {
    m_state.isDragging = false;
    guarded("while an input field is disabled", [this] { DeactivateInputField(false); });
    // Going on would take away the label callbacks that this second OnEnable has just registered.
    if (isActiveAndEnabled()) return; // a listener has switched it on again
    listenToLabel(false);
    CanvasUpdateRegistry::cancel(*this);
    if (m_caret) {
        // The node itself stays. Rebuild gives it a mesh again, and updateCaretMaterial the other
        // two.
        m_caret->mesh = Ref<Mesh>();
        m_caret->material = nullptr;
        m_caret->texture = nullptr;
    }
    Selectable::OnDisable();
}

void InputField::OnDestroy() {
    // Needed here too, as OnDisable can return before it gets to this.
    listenToLabel(false);
    m_state.generator = nullptr;
}

// ---- The text

void InputField::storeText(std::string_view text) { m_edit.setText(utf8::toUtf16(text)); }

void InputField::setText(std::string_view text) {
    // Compares with what is stored, not with what was asked for last. At a limit of 3, setting
    // "abcd" stores "abc", so setting "abcd" again runs replaceText and its event once more.
    if (utf8::toUtf16(text) != m_edit.text()) replaceText(text);
}

void InputField::replaceText(std::string_view given) {
    std::u16string value = utf8::toUtf16(given);
    const bool isOneLine = m_lineType == LineType::SingleLine;
    // Done before the limit is applied, so these characters use up none of it.
    std::erase_if(value, [&](char16_t c) { return c == 0 || (isOneLine && (c == '\n' || c == '\t')); });

    std::u16string accepted;
    // Each character is judged against those accepted so far, as if typed at their end, and may
    // come back as another one; 0 drops it. The limit has cut before that, so refused characters
    // do count: at 3, "1a23" becomes "1a2", and "12" if 'a' is refused.
    for (const char16_t c : withinLimit(value))
        if (const char16_t allowed = validated({accepted, accepted.size()}, c)) accepted += allowed;
    m_edit.setText(std::move(accepted));
    if (validates()) m_edit.moveTo(m_edit.length());

    if (m_state.keyboard) m_state.keyboard->text = text();
    // Told before the label is redrawn, so the label shows whatever a listener has put in its
    // place.
    tellChange();
    ForceLabelUpdate();
}

char16_t InputField::validated(const InsertionPoint& point, char16_t character) const {
    // The callback replaces the built-in rule even while the field is disabled. Without one, a
    // disabled field lets the character through unchanged.
    if (onValidateInput) return onValidateInput(point.text, static_cast<int>(point.at), character);
    return destroyed() || !enabled() ? character : validate(m_validation, point, character);
}

std::u16string_view InputField::withinLimit(std::u16string_view text) const {
    if (m_characterLimit <= 0) return text;
    // The limit counts UTF-16 units, so an emoji that is a surrogate pair takes two.
    return text.substr(0, utf16::boundary(text, static_cast<std::size_t>(m_characterLimit)));
}

char16_t InputField::withLineFeed(char16_t key) {
    constexpr char16_t endOfText = 3;
    return key == '\r' || key == endOfText ? u'\n' : key;
}

void InputField::tellChange() {
    if (onValueChanged) onValueChanged->Invoke(text());
}

void InputField::setCharacterLimit(int limit) {
    limit = std::max(0, limit);
    if (std::exchange(m_characterLimit, limit) != limit) ForceLabelUpdate();
}

// ---- The kinds of content

void InputField::setContentType(ContentType preset) {
    using Input = InputType;
    using Keys = TouchScreenKeyboardType;
    using Rule = CharacterValidation;
    // Indexed by ContentType, so the rows must keep the order of that enum: IntegerNumber is 2 and
    // gets the third row. Custom comes last and has no row, which leaves the three members as they
    // are.
    static constexpr std::tuple<Input, Keys, Rule> presets[]{
        {Input::Standard, Keys::Default, Rule::None},
        {Input::AutoCorrect, Keys::Default, Rule::None},
        {Input::Standard, Keys::NumberPad, Rule::Integer},
        {Input::Standard, Keys::NumbersAndPunctuation, Rule::Decimal},
        {Input::Standard, Keys::ASCIICapable, Rule::Alphanumeric},
        {Input::Standard, Keys::NamePhonePad, Rule::Name},
        {Input::Standard, Keys::EmailAddress, Rule::EmailAddress},
        {Input::Password, Keys::Default, Rule::None},
        {Input::Password, Keys::NumberPad, Rule::Integer},
    };
    if (std::exchange(m_contentType, preset) == preset) return;
    // Has to be read before the preset overwrites it, because only a change to or from masking
    // needs the redraw below.
    const bool wasMasked = m_inputType == Input::Password;
    if (const auto row = static_cast<std::size_t>(preset); row < std::size(presets)) {
        std::tie(m_inputType, m_keyboardType, m_validation) = presets[row];
        // The first two presets keep the line type that is set.
        if (preset > ContentType::Autocorrected) m_lineType = LineType::SingleLine;
    }
    setLabelOverflow();
    if (wasMasked != (m_inputType == Input::Password)) ForceLabelUpdate();
}

void InputField::setInputType(InputType input) {
    // Compared here because setContentType can't see the change: customise has already written the
    // new type by the time it runs.
    const bool wasMasked = m_inputType == InputType::Password;
    customise(m_inputType, input);
    if (wasMasked != (input == InputType::Password)) ForceLabelUpdate();
}

void InputField::setLineType(LineType lines) {
    if (std::exchange(m_lineType, lines) == lines) return;
    if (m_contentType != ContentType::Standard && m_contentType != ContentType::Autocorrected)
        m_contentType = ContentType::Custom;
    setLabelOverflow();
}

void InputField::setKeyboardType(TouchScreenKeyboardType keyboard) {
    if (constexpr auto ofOtherPlatforms = TouchScreenKeyboardType(8); keyboard == ofOtherPlatforms)
        Log::warning("Invalid InputField.keyboardType value set. This keyboard type does not apply to this "
                     "platform. InputField.keyboardType will default to TouchScreenKeyboardType.Default .");
    customise(m_keyboardType, keyboard);
}

bool InputField::multiLine() const {
    return m_lineType == LineType::MultiLineSubmit || m_lineType == LineType::MultiLineNewline;
}

// ---- Caret and selection

EventSystems::BaseInput* InputField::inputSource() {
    const auto* system = EventSystems::EventSystem::current();
    auto* module = system ? system->currentInputModule() : nullptr;
    return module ? &module->input() : nullptr;
}

// There is one input method for all fields, and what it composes belongs to the one that is being edited.
std::u16string InputField::composition() const {
    if (!isFocused()) return {};
    const auto* source = inputSource();
    return utf8::toUtf16(source ? source->compositionString() : InputEx::compositionString());
}

// The getter adds the length of the composition, so a position that was read couldn't be written
// back as it is: with the anchor at 2 and three composed units it reads 5.
void InputField::setSelectionAnchorPosition(int position) {
    if (composition().empty()) m_edit.setAnchor(position);
}

void InputField::setSelectionFocusPosition(int position) {
    if (composition().empty()) m_edit.setFocus(position);
}

void InputField::setCaretPosition(int position) {
    if (composition().empty()) m_edit.moveTo(position);
}

void InputField::moveAndShow(int position, bool shift) {
    // Unlike setCaretPosition, this redraws the label too, so the visible part follows the caret.
    m_edit.moveTo(position, shift);
    ForceLabelUpdate();
}

} // namespace OmbraEngine::UI
