/*
 * Holds an on or off value and fades a check mark to match. Clicks and setIsOn lead to Set, which
 * settles the value with the group before it redraws and raises the events. The toggle joins its
 * group while active and leaves it in OnDisable.
 */
#include "ui/controls/Toggle.h"

#include "engine/ui/CanvasRenderer.h"
#include "util/object/Field.h"
#include "util/object/Message.h"

namespace OmbraEngine::UI {

constexpr Message toggleMessages[]{message<&Toggle::setIsOn>("set_isOn")};
constinit TypeInfo Toggle::Type{describe<Toggle, Selectable>("OmbraEngine.UI.Toggle", toggleMessages)};

std::span<const Field> Toggle::fields() {
    static constexpr Field all[]{
        stored<&Toggle::toggleTransition>("toggleTransition"),
        stored<&Toggle::graphic>("graphic"),
        stored<&Toggle::m_group>("m_Group"),
        stored<&Toggle::m_onValueChanged>("m_onValueChanged"),
        stored<&Toggle::m_onValueTrue>("m_onValueTrue"),
        stored<&Toggle::m_onValueFalse>("m_onValueFalse"),
        stored<&Toggle::m_onClick>("m_OnClick"),
        stored<&Toggle::m_isOn>("m_IsOn"),
    };
    return all;
}

void Toggle::OnEnable() {
    Selectable::OnEnable();
    if (m_group) m_group->AddToggle(this);
    PlayEffect(true);
}

void Toggle::OnDisable() {
    if (m_group) m_group->RemoveToggle(this);
    Selectable::OnDisable();
}

void Toggle::setGroup(ToggleGroup* group) {
    const Weak<ToggleGroup> old = std::exchange(m_group, group);
    if (old) old->RemoveToggle(this);
    // An inactive toggle joins later, in OnEnable. Setting the same group again adds the toggle
    // anew but doesn't switch the others off.
    if (m_group && IsActive()) {
        m_group->AddToggle(this);
        if (m_isOn && m_group != old) m_group->switchOffAllBut(this);
    }
    PlayEffect(true);
}

void Toggle::setIsOn(bool isOn) {
    if (isOn != m_isOn) Set(isOn);
}

void Toggle::Set(bool isOn) {
    m_isOn = isOn;
    // The group is asked after m_isOn has changed. If it needs one on, switching off is undone
    // here, and the events below carry true.
    if (m_group && IsActive() && (m_isOn || m_group->needsOneOn())) {
        m_isOn = true;
        m_group->switchOffAllBut(this);
    }
    PlayEffect(toggleTransition == ToggleTransition::None);
    raise(m_onValueChanged, m_isOn);
    raise(m_isOn ? m_onValueTrue : m_onValueFalse, m_isOn);
}

void Toggle::PlayEffect(bool instant) {
    if (graphic) graphic->CrossFadeAlpha(m_isOn ? 1 : 0, instant ? 0 : 0.1f, true);
}

void Toggle::OnPointerClick(PointerEventData& pointer) {
    if (isPrimary(pointer)) click();
}

void Toggle::click() {
    if (isUsable()) raise(m_onClick);
    // Asked again, as a listener to the click may have disabled the toggle.
    if (isUsable()) Set(!m_isOn);
}

// The value wins over a check mark that an animation has changed.
void Toggle::onAnimated() {
    const CanvasRenderer* mark = graphic ? graphic->canvasRenderer() : nullptr;
    // An alpha near 0 while on, or any other while off, is a mismatch. This calls Set because
    // setIsOn ignores an unchanged value.
    if (mark && approximately(mark->color.a, 0) == m_isOn) Set(m_isOn);
    Selectable::onAnimated();
}

} // namespace OmbraEngine::UI
