/*
 * Raises the click event when a usable button is clicked with the primary pointer, submitted or
 * sent Press. A submit has no pointer to hold the button down, so a routine shows the pressed look
 * for one fade.
 */
#include "ui/controls/Button.h"

#include "engine/Engine.h"
#include "util/object/Field.h"
#include "util/object/Message.h"

namespace OmbraEngine::UI {

constexpr Message buttonMessages[]{message<&Button::Press>("Press")};
constinit TypeInfo Button::Type{describe<Button, Selectable>("OmbraEngine.UI.Button", buttonMessages)};

std::span<const Field> Button::fields() {
    static constexpr Field all[]{
        stored<&Button::m_onClick>("onClick"),
    };
    return all;
}

void Button::OnPointerClick(PointerEventData& pointer) {
    if (isPrimary(pointer)) Press();
}

void Button::OnSubmit(BaseEventData*) {
    Press();
    // Asked again after Press, because a listener may have disabled the button.
    if (isUsable()) StartRoutine(lookPressed());
}

void Button::Press() {
    if (isUsable()) raise(m_onClick);
}

Routine Button::lookPressed() {
    DoStateTransition(SelectionState::Pressed, false);
    const Time& time = Engine::current().time;
    for (const double end = time.unscaledTime + colors().fadeDuration; time.unscaledTime < end;)
        co_await nextFrame();
    // Skipped if the button went inactive during the wait.
    if (IsActive()) showState();
}

} // namespace OmbraEngine::UI
