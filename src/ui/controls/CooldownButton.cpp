/*
 * Raises the click event with word of whether a cooldown is running, then starts one if none is.
 * StartBtnCooldown sets the flag and gives m_run a new number, and the routine cool fills the
 * slider with that number in hand. A routine that finds m_run changed stops, which is how ending
 * the cooldown or enabling the button again calls it off.
 */
#include "ui/controls/CooldownButton.h"

#include "engine/Engine.h"
#include "host/scene/KZOmbraHelper.h"
#include "util/object/Field.h"
#include "util/object/Message.h"

namespace OmbraEngine::UI {

constexpr Message cooldownButtonMessages[]{message<&CooldownButton::Press>("Press")};
constinit TypeInfo CooldownButton::Type{
    describe<CooldownButton, Selectable>("OmbraEngine.UI.CooldownButton", cooldownButtonMessages)};

std::span<const Field> CooldownButton::fields() {
    static constexpr Field all[]{
        stored<&CooldownButton::m_onClick>("m_OnClick"),
        stored<&CooldownButton::CooldownTime>("m_CooldownTime"),
        stored<&CooldownButton::m_isInCooldown>("m_IsInCooldown"),
        stored<&CooldownButton::m_enableCooldown>("m_EnableCooldown"),
        stored<&CooldownButton::CooldownSlider>("CooldownSlider"),
    };
    return all;
}

void CooldownButton::Awake() {
    Selectable::Awake();
    findSlider();
}

void CooldownButton::OnEnable() {
    // Cleared before the base class is enabled, so that IsInteractable no longer counts the old
    // cooldown.
    m_isInCooldown = false;
    ++m_run;
    Selectable::OnEnable();
    findSlider();
    fillSlider(0);
}

void CooldownButton::OnDisable() {
    Selectable::OnDisable();
    StartBtnCooldown(false);
}

void CooldownButton::findSlider() {
    if (!CooldownSlider)
        CooldownSlider = KZOmbraHelper::FindChildComponent<Slider>(*sceneNode(), "Disabled/ProgressBar_CD");
}

void CooldownButton::fillSlider(float fraction) {
    if (CooldownSlider) CooldownSlider->setNormalizedValue(fraction);
}

void CooldownButton::OnPointerClick(PointerEventData& pointer) {
    if (isPrimary(pointer)) Press();
}

void CooldownButton::Press() {
    // The base class is asked by name, because this class's own IsInteractable is false during a
    // cooldown, when the event must still be raised.
    if (!IsActive() || !Selectable::IsInteractable()) return;
    raise(m_onClick, m_isInCooldown);
    // A press during a cooldown doesn't prolong it, since StartBtnCooldown returns when the state
    // is already the wanted one.
    if (IsActive()) StartBtnCooldown(true);
}

void CooldownButton::setIsInCooldown(bool isIn) {
    if (std::exchange(m_isInCooldown, isIn) == isIn) return;
    if (isIn) return DoStateTransition(SelectionState::Disabled, false);
    showState();
}

void CooldownButton::setEnableCooldown(bool enable) {
    // This must come before the flag is cleared, or StartBtnCooldown would return without ending
    // anything.
    if (!enable) StartBtnCooldown(false);
    m_enableCooldown = enable;
}

void CooldownButton::StartBtnCooldown(bool start) {
    if (!m_enableCooldown || start == m_isInCooldown) return;
    setIsInCooldown(start);
    ++m_run;
    if (!start)
        fillSlider(0);
    else if (CooldownSlider)
        StartRoutine(cool(m_run));
}

Routine CooldownButton::cool(unsigned run) {
    const float duration = CooldownTime == 0 ? 1 : CooldownTime;
    for (float elapsed = 0; elapsed < duration;) {
        elapsed += Engine::current().time.unscaledDeltaTime;
        // With a duration of 2 and frames of 0.5 seconds the slider goes through 0.25, 0.5, 0.75
        // and 1.
        fillSlider(elapsed / duration);
        co_await nextFrame();
        if (run != m_run) co_return;
    }
    // Not StartBtnCooldown(false), which would empty the slider at once and change m_run. The full
    // slider stays for 0.2 seconds, and is then emptied unless a new run has taken it over.
    setIsInCooldown(false);
    co_await seconds(0.2f);
    if (run == m_run) fillSlider(0);
}

} // namespace OmbraEngine::UI
