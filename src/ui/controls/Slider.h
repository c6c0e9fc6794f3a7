#pragma once

#include "ui/controls/SlidingControl.h"

namespace OmbraEngine::UI {

// A number between two others, shown by a fill and a handle. Each of these moves within its parent.
class Slider final : public SlidingControl {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    RectTransform* fillRect() const { return m_fill.get(); } // a filled image there keeps its size
    void setFillRect(RectTransform* fill);
    RectTransform* handleRect() const { return m_handle.get(); }
    void setHandleRect(RectTransform* handle);

    float minValue() const { return m_minValue; }
    void setMinValue(float min);
    float maxValue() const { return m_maxValue; }
    void setMaxValue(float max);
    bool wholeNumbers() const { return m_wholeNumbers; }
    void setWholeNumbers(bool areWhole);

    float value() const { return m_value; }
    void setValue(float value);
    float normalizedValue() const { return inverseLerp(m_minValue, m_maxValue, m_value); }
    void setNormalizedValue(float fraction) { setValue(lerp(m_minValue, m_maxValue, fraction)); }

    using SliderEvent = NamedEvent<"OmbraEngine.UI.Slider+SliderEvent", float>;
    OwnEvent<SliderEvent> onValueChanged;

    void OnPointerDown(PointerEventData& pointer) override; // beside the handle, the value jumps there
    void OnDrag(PointerEventData& pointer) override;

    void OnEnable() override;
    void OnLoaded() override { m_settled = m_value = allowed(m_value); }

private:
    void onAnimated() override;
    void showValue() override;
    void step(float sign) override;
    float allowed(float value) const;

    Weak<RectTransform> m_fill, m_handle;
    float m_minValue = 0, m_maxValue = 1;
    bool m_wholeNumbers = false;
    float m_value = 0;
    float m_settled = 0; // the value before an animation wrote to it
    Vector2 m_grip;      // where the handle is held, from its pivot
};

} // namespace OmbraEngine::UI
