#pragma once

#include "ui/controls/Selectable.h"

namespace OmbraEngine::UI {

// Tells of a click, or of the submit key while it is selected.
class Button final : public Selectable,
                     public EventSystems::IPointerClickHandler,
                     public EventSystems::ISubmitHandler {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    using ClickedEvent = NamedEvent<"OmbraEngine.UI.Button+ButtonClickedEvent">;
    ClickedEvent* onClick() { return madeIfMissing(m_onClick); }
    void setOnClick(ClickedEvent* event) { m_onClick = event; }

    void Press(); // as a click does
    void OnPointerClick(PointerEventData& pointer) override;
    void OnSubmit(BaseEventData*) override; // looks pressed for as long as a fade takes

private:
    Routine lookPressed();

    OwnEvent<ClickedEvent> m_onClick;
};

} // namespace OmbraEngine::UI
