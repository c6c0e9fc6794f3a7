#pragma once

#include "ui/controls/Selectable.h"
#include "ui/controls/ToggleGroup.h"

namespace OmbraEngine::UI {

// Is on or off, and shows a check mark while it is on.
class Toggle final : public Selectable,
                     public EventSystems::IPointerClickHandler,
                     public EventSystems::ISubmitHandler {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    bool isOn() const { return m_isOn; }
    void setIsOn(bool isOn); // its group may keep it on, which is told like a change
    ToggleGroup* group() const { return m_group.get(); }
    void setGroup(ToggleGroup* group);

    enum class ToggleTransition { None, Fade };
    ToggleTransition toggleTransition = ToggleTransition::Fade;
    Weak<Graphic> graphic; // the check mark

    // In the order in which they are raised: the click still sees the old value.
    using ClickedEvent = NamedEvent<"OmbraEngine.UI.Toggle+ToggleClickedEvent">;
    using ToggleEvent = NamedEvent<"OmbraEngine.UI.Toggle+ToggleEvent", bool>;
    ClickedEvent* onClick() { return madeIfMissing(m_onClick); }
    void setOnClick(ClickedEvent* event) { m_onClick = event; }
    ToggleEvent* onValueChanged() { return madeIfMissing(m_onValueChanged); }
    void setOnValueChanged(ToggleEvent* event) { m_onValueChanged = event; }
    ToggleEvent* onValueTrue() { return madeIfMissing(m_onValueTrue); }
    void setOnValueTrue(ToggleEvent* event) { m_onValueTrue = event; }
    ToggleEvent* onValueFalse() { return madeIfMissing(m_onValueFalse); }
    void setOnValueFalse(ToggleEvent* event) { m_onValueFalse = event; }

    void OnPointerClick(PointerEventData& pointer) override;
    void OnSubmit(BaseEventData*) override { click(); }

    void OnEnable() override;
    void OnDisable() override;
    void Start() override { PlayEffect(true); }

private:
    void onAnimated() override;
    void click();
    void Set(bool isOn); // whatever it was
    void PlayEffect(bool instant);

    Weak<ToggleGroup> m_group;
    OwnEvent<ClickedEvent> m_onClick;
    OwnEvent<ToggleEvent> m_onValueChanged, m_onValueTrue, m_onValueFalse;
    bool m_isOn = false;
};

} // namespace OmbraEngine::UI
