/*
 * Binds the text input field to Lua, covering its text, caret, selection, layout values and event
 * handlers. Most entries go straight to the field's members. Text passes through a pair of
 * functions that accept nil, and four pointer handlers pass through a guard that decides whether a
 * missing record matters. Some C++ members appear under two Lua names, so a change to one of them
 * shows under both.
 */
#include "ui/controls/InputField.h"

#include "engine/Event.h"
#include "host/lua/Class.h"

using namespace LuaInterface;
using namespace OmbraEngine::UI;

namespace Bindings {

namespace {

// The optional type matches the setter's, so the property can take nil on assignment.
std::optional<std::string> textOf(const InputField& field) { return field.text(); }

// Nil differs from every text, even from the empty one that it becomes.
void setTextOf(InputField& field, std::optional<std::string_view> text) {
    // Real text goes through setText, and nil goes straight to replaceText. On a field that is
    // already empty, assigning "" therefore still takes the setText path, while assigning nil
    // replaces the text without it.
    text ? field.setText(*text) : field.replaceText("");
}

// A field that can't be used doesn't look at the record.
template <auto Handler> void ifUsable(InputField& field, PointerEventData* pointer) {
    // With a record the handler is called at once, and whether the field is usable is left for the
    // handler to decide.
    if (pointer) return (field.*Handler)(*pointer);
    // Without a record, a field that is both active and interactable raises the nil error, since
    // its handler would have to read the record. If either test fails, the call returns quietly
    // and the handler isn't run.
    if (field.IsActive() && field.IsInteractable()) throw Wrapping::nilFor(PointerEventData::Type);
}

} // namespace

ClassTable inputField() {
    using F = InputField;
    // onValueChange and onValueChanged are the same field, so a listener set under one name is
    // seen under the other. caretPosition reads the selection focus, as selectionFocusPosition
    // does, but the two write through different setters. Properties without a setter, such as
    // isFocused, wasCanceled and the layout sizes, can't be assigned. OnDeselect is named through
    // Selectable, the base class, while OnSelect is the field's own. OnPointerClick isn't guarded
    // like the four pointer handlers above it, so nil gets no special treatment from this file
    // there.
    return Class<F>()
        .property<&F::shouldHideMobileInput, &F::setShouldHideMobileInput>("shouldHideMobileInput")
        .property<&textOf, &setTextOf>("text")
        .property<&F::isFocused>("isFocused")
        .field<&F::caretBlinkRate>("caretBlinkRate")
        .property<&F::caretWidth, &F::setCaretWidth>("caretWidth")
        .property<&F::textComponent, &F::setTextComponent>("textComponent")
        .field<&F::placeholder>("placeholder")
        .property<&F::caretColor, &F::setCaretColor>("caretColor")
        .property<&F::customCaretColor, &F::setCustomCaretColor>("customCaretColor")
        .property<&F::selectionColor, &F::setSelectionColor>("selectionColor")
        .field<&F::onEndEdit>("onEndEdit")
        .field<&F::onConfirmSubmit>("onConfirmSubmit")
        .field<&F::onValueChanged>("onValueChange")
        .field<&F::onValueChanged>("onValueChanged")
        .field<&F::onDisplayRangeChanged>("onDisplayRangeChanged")
        .property<&F::displayRangeStart>("displayRangeStart")
        .property<&F::displayRangeEnd>("displayRangeEnd")
        .property<&F::characterLimit, &F::setCharacterLimit>("characterLimit")
        .property<&F::contentType, &F::setContentType>("contentType")
        .property<&F::lineType, &F::setLineType>("lineType")
        .property<&F::inputType, &F::setInputType>("inputType")
        .property<&F::keyboardType, &F::setKeyboardType>("keyboardType")
        .property<&F::characterValidation, &F::setCharacterValidation>("characterValidation")
        .field<&F::readOnly>("readOnly")
        .property<&F::multiLine>("multiLine")
        .property<&F::asteriskChar, &F::setAsteriskChar>("asteriskChar")
        .property<&F::wasCanceled>("wasCanceled")
        .property<&F::selectionFocusPosition, &F::setCaretPosition>("caretPosition")
        .property<&F::selectionAnchorPosition, &F::setSelectionAnchorPosition>("selectionAnchorPosition")
        .property<&F::selectionFocusPosition, &F::setSelectionFocusPosition>("selectionFocusPosition")
        .property<&F::minWidth>("minWidth")
        .property<&F::preferredWidth>("preferredWidth")
        .property<&F::flexibleWidth>("flexibleWidth")
        .property<&F::minHeight>("minHeight")
        .property<&F::preferredHeight>("preferredHeight")
        .property<&F::flexibleHeight>("flexibleHeight")
        .property<&F::layoutPriority>("layoutPriority")
        .method<&F::MoveTextEnd>("MoveTextEnd")
        .method<&F::MoveTextStart>("MoveTextStart")
        .method<&F::ScreenToLocal>("ScreenToLocal")
        .method<&ifUsable<&F::OnBeginDrag>>("OnBeginDrag")
        .method<&ifUsable<&F::OnDrag>>("OnDrag")
        .method<&ifUsable<&F::OnEndDrag>>("OnEndDrag")
        .method<&ifUsable<&F::OnPointerDown>>("OnPointerDown")
        .method<&F::ProcessEvent>("ProcessEvent")
        .method<&F::OnUpdateSelected>("OnUpdateSelected")
        .method<&F::ForceLabelUpdate>("ForceLabelUpdate")
        .method<&F::Rebuild>("Rebuild")
        .method<&F::LayoutComplete>("LayoutComplete")
        .method<&F::GraphicUpdateComplete>("GraphicUpdateComplete")
        .method<&F::ActivateInputField>("ActivateInputField")
        .method<&F::OnSelect>("OnSelect")
        .method<&F::OnPointerClick>("OnPointerClick")
        .method<&F::DeactivateInputField>("DeactivateInputField")
        .method<&Selectable::OnDeselect>("OnDeselect")
        .method<&F::OnSubmit>("OnSubmit")
        .method<&F::CalculateLayoutInputHorizontal>("CalculateLayoutInputHorizontal")
        .method<&F::CalculateLayoutInputVertical>("CalculateLayoutInputVertical");
}

} // namespace Bindings
