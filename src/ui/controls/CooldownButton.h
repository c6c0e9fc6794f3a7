#pragma once

#include "ui/controls/Slider.h"

namespace OmbraEngine::UI {

// A button that looks disabled for a while after each press, and fills a slider meanwhile. It is the slider's
// run that ends the cooldown: without one it lasts until it is ended.
class CooldownButton final : public Selectable,
                             public EventSystems::IPointerClickHandler,
                             public EventSystems::ISubmitHandler {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    float CooldownTime = 1;      // unscaled seconds; 0 counts as 1
    Weak<Slider> CooldownSlider; // unless it is set: the one at "Disabled/ProgressBar_CD"

    void StartBtnCooldown(bool start);
    bool IsInCooldown() const { return m_isInCooldown; }
    void setIsInCooldown(bool isIn); // only the look: the slider is left alone
    bool EnableCooldown() const { return m_enableCooldown; }
    void setEnableCooldown(bool enable);
    bool IsInteractable() const override { return !m_isInCooldown && Selectable::IsInteractable(); }

    // Also raised during a cooldown, and then with true.
    using ClickedEvent = NamedEvent<"OmbraEngine.UI.CooldownButton+CooldownButtonClickedEvent", bool>;
    ClickedEvent* onClick() { return madeIfMissing(m_onClick); }
    void setOnClick(ClickedEvent* event) { m_onClick = event; }

    void Press(); // as a click does
    void OnPointerClick(PointerEventData& pointer) override;
    void OnSubmit(BaseEventData*) override { Press(); }

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void findSlider();
    void fillSlider(float fraction);
    Routine cool(unsigned run);

    OwnEvent<ClickedEvent> m_onClick;
    bool m_isInCooldown = false, m_enableCooldown = true;
    unsigned m_run = 0; // the routine with another number has been called off, maybe by a listener of its own
};

} // namespace OmbraEngine::UI
