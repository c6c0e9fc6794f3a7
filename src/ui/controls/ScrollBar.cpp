/*
 * Turns presses and drags into a value, and the value into the anchors of the handle. m_value
 * keeps what was given, while clamping and stepping happen on each read through value(). The
 * setters for value and steps therefore compare value() before and after, and raise onValueChanged
 * if it differs, once the handle is in place.
 */
#include "ui/controls/ScrollBar.h"

#include "engine/ui/RectTransformUtility.h"
#include "util/object/Field.h"
#include "util/object/Message.h"

#include <algorithm>

namespace OmbraEngine::UI {

constexpr Message scrollBarMessages[]{message<&ScrollBar::setValue>("set_value")};
constinit TypeInfo ScrollBar::Type{
    describe<ScrollBar, Selectable>("OmbraEngine.UI.ScrollBar", scrollBarMessages)};

std::span<const Field> ScrollBar::fields() {
    static constexpr Field all[]{
        stored<&ScrollBar::m_handle>("handleRect"),   stored<&ScrollBar::m_direction>("direction"),
        stored<&ScrollBar::m_value>("value"),         stored<&ScrollBar::m_size>("size"),
        stored<&ScrollBar::m_steps>("numberOfSteps"), stored<&ScrollBar::onValueChanged>("onValueChanged"),
    };
    return all;
}

void ScrollBar::OnEnable() {
    Selectable::OnEnable();
    showValue();
}

void ScrollBar::onAnimated() {
    showValue();
    Selectable::onAnimated();
}

void ScrollBar::setHandleRect(RectTransform* handle) {
    m_handle = handle;
    showValue();
}

void ScrollBar::setSize(float size) {
    m_size = size;
    showValue();
}

void ScrollBar::setNumberOfSteps(int steps) {
    const float before = value();
    m_steps = steps;
    showValue();
    if (value() != before) raise(onValueChanged, value());
}

float ScrollBar::allowed(float value) const {
    value = clamp01(value);
    // With 5 steps, 0.6 becomes nearbyint(2.4) / 4 = 0.5.
    return hasSteps() ? std::nearbyint(value * float(m_steps - 1)) / float(m_steps - 1) : value;
}

void ScrollBar::setValue(float to) {
    const float before = value();
    m_value = to;
    if (value() == before) return;
    showValue();
    raise(onValueChanged, value());
}

void ScrollBar::showValue() {
    if (!m_handle || !m_handle->parentRect()) return;
    // The handle's start travels over what the handle leaves free: value 0.5 and size 0.2 give
    // anchors 0.4 and 0.6.
    const float from = value() * (1 - size());
    anchorBetween(*m_handle, from, from + size());
}

std::optional<float> ScrollBar::beyondHandle(Vector2 screenPoint, const Camera* camera) const {
    const RectTransform* track = m_handle ? m_handle->parentRect() : nullptr;
    // A handle as long as its track has nowhere to go, and the callers divide by 1 - size().
    if (!track || !(along(axis(), track->size()) > 0) || size() == 1) return {};
    const auto point = RectTransformUtility::screenToLocal(*track, screenPoint, camera);
    if (!point) return {};
    const float fraction = along(axis(), *point - track->rect().min()) / along(axis(), track->size());
    return (isReversed() ? 1 - fraction : fraction) - handleMiddle();
}

void ScrollBar::OnPointerDown(PointerEventData& pointer) {
    if (!mayDrag(pointer)) return;
    Selectable::OnPointerDown(pointer);
    const auto beyond = beyondHandle(pointer.position, pointer.pressCamera());
    if (destroyed() || !beyond || std::abs(*beyond) <= size() / 2) return;
    // A page moves the handle by its own length: size 0.2 gives 0.2 / 0.8 = 0.25 of the value.
    // With steps it is at least one step, since less could round back to the old value.
    const float page = std::max(size() / (1 - size()), hasSteps() ? stepLength() : 0);
    setValue(value() + std::copysign(page, *beyond));
}

void ScrollBar::OnBeginDrag(PointerEventData& pointer) {
    if (!mayDrag(pointer)) return;
    const float beyond = beyondHandle(pointer.pressPosition, pointer.pressCamera()).value_or(0);
    m_grip = std::abs(beyond) <= size() / 2 ? beyond : 0;
}

void ScrollBar::OnDrag(PointerEventData& pointer) {
    if (!mayDrag(pointer)) return;
    // Dividing by 1 - size() turns a length of the track into a change of the value, so the held
    // point stays under the pointer.
    if (const auto beyond = beyondHandle(pointer.position, pointer.pressCamera()))
        setValue(value() + (*beyond - m_grip) / (1 - size()));
}

} // namespace OmbraEngine::UI
