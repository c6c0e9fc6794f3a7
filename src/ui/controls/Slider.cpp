/*
 * Keeps a number within its limits and places a fill and a handle to show it. Dragging, stepping,
 * new limits and animation all end in setValue, which limits the number, redraws, and raises
 * onValueChanged only when the number differs from the last settled one. Loading settles the
 * number without drawing it or raising the event, so OnEnable draws it.
 */
#include "ui/controls/Slider.h"

#include "engine/ui/RectTransformUtility.h"
#include "ui/graphics/Image.h"
#include "util/object/Field.h"
#include "util/object/Message.h"

namespace OmbraEngine::UI {

constexpr Message sliderMessages[]{message<&Slider::setValue>("set_value")};
constinit TypeInfo Slider::Type{describe<Slider, Selectable>("OmbraEngine.UI.Slider", sliderMessages)};

std::span<const Field> Slider::fields() {
    static constexpr Field all[]{
        stored<&Slider::m_fill>("fillRect"),       stored<&Slider::m_handle>("handleRect"),
        stored<&Slider::m_direction>("direction"), stored<&Slider::m_minValue>("minValue"),
        stored<&Slider::m_maxValue>("maxValue"),   stored<&Slider::m_wholeNumbers>("wholeNumbers"),
        stored<&Slider::m_value>("value"),         stored<&Slider::onValueChanged>("onValueChanged"),
    };
    return all;
}

void Slider::OnEnable() {
    Selectable::OnEnable();
    showValue();
}

void Slider::setFillRect(RectTransform* fill) {
    m_fill = fill;
    showValue();
}

void Slider::setHandleRect(RectTransform* handle) {
    m_handle = handle;
    showValue();
}

// Puts the old value through the new limit: with a maximum of 10 and a value of 1, a minimum of 3
// moves the value to 3. Lowering the minimum again leaves it there.
void Slider::setMinValue(float min) {
    m_minValue = min;
    setValue(m_value);
}

void Slider::setMaxValue(float max) {
    m_maxValue = max;
    setValue(m_value);
}

void Slider::setWholeNumbers(bool areWhole) {
    m_wholeNumbers = areWhole;
    setValue(m_value);
}

// While a script moves the ends, the minimum may lie above the maximum: std::clamp won't have that.
float Slider::allowed(float value) const {
    // NaN becomes the minimum, as it would pass through std::min and then differ even from itself.
    // With a minimum of 5 above a maximum of 2, 3 gives 5 and 6 gives 2.
    value = value < m_minValue || std::isnan(value) ? m_minValue : std::min(value, m_maxValue);
    return m_wholeNumbers ? std::nearbyint(value) : value;
}

void Slider::setValue(float value) {
    m_value = allowed(value);
    // Compares with m_settled, as an animation may have overwritten m_value already. It is updated
    // before the event, so a listener that sets the same value again raises nothing.
    const bool changed = std::exchange(m_settled, m_value) != m_value;
    showValue();
    if (changed) raise(onValueChanged, m_value);
}

void Slider::onAnimated() {
    setValue(m_value);
    Selectable::onAnimated();
}

void Slider::step(float sign) {
    setValue(m_value + sign * (m_wholeNumbers ? 1 : (m_maxValue - m_minValue) / 10));
}

// What a part moves in; null if it can't.
static RectTransform* trackOf(const Weak<RectTransform>& part) { return part ? part->parentRect() : nullptr; }

void Slider::showValue() {
    if (trackOf(m_fill)) {
        Image* picture = m_fill->sceneNode()->GetComponent<Image>();
        const bool fillsItself = picture && picture->imageType() == Image::ImageType::Filled;
        if (fillsItself) picture->setFillAmount(normalizedValue());
        anchorBetween(*m_fill, 0, fillsItself ? 1 : normalizedValue());
    }
    if (trackOf(m_handle)) anchorBetween(*m_handle, normalizedValue(), normalizedValue());
}

void Slider::OnPointerDown(PointerEventData& pointer) {
    if (!mayDrag(pointer)) return;
    Selectable::OnPointerDown(pointer);
    // With no grip, a jump brings the handle's pivot to the pointer. A press on the handle stores
    // the offset instead, which keeps the handle from leaping when the drag begins.
    m_grip = {};
    const Camera* camera = pointer.pressCamera();
    if (trackOf(m_handle) &&
        RectTransformUtility::RectangleContainsScreenPoint(*m_handle, pointer.position, camera))
        m_grip = RectTransformUtility::screenToLocal(*m_handle, pointer.position, camera).value_or(Vector2());
    else
        OnDrag(pointer);
}

void Slider::OnDrag(PointerEventData& pointer) {
    const RectTransform* track = trackOf(m_handle) ? trackOf(m_handle) : trackOf(m_fill);
    if (!mayDrag(pointer) || !track || !(along(axis(), track->size()) > 0)) return;
    const auto point = RectTransformUtility::screenToLocal(*track, pointer.position, pointer.pressCamera());
    if (!point) return;
    // On a track from -100 to 100, a point at 50 with a grip of 10 gives (50 - 10 + 100) / 200 =
    // 0.7, or 0.3 when reversed.
    const float fraction =
        along(axis(), *point - m_grip - track->rect().min()) / along(axis(), track->size());
    setNormalizedValue(isReversed() ? 1 - fraction : fraction);
}

} // namespace OmbraEngine::UI
