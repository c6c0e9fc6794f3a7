#pragma once

#include "ui/controls/SlidingControl.h"

namespace OmbraEngine::UI {

// A value from 0 to 1, shown by a handle that takes up a part of its parent and slides within the rest.
class ScrollBar final : public SlidingControl, public EventSystems::IBeginDragHandler {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    RectTransform* handleRect() const { return m_handle.get(); }
    void setHandleRect(RectTransform* handle);
    float size() const { return clamp01(m_size); } // of the handle
    void setSize(float size);
    int numberOfSteps() const { return m_steps; } // how many values it has; below 2, any
    void setNumberOfSteps(int steps);

    float value() const { return allowed(m_value); }
    void setValue(float value);

    using ScrollEvent = NamedEvent<"OmbraEngine.UI.ScrollBar+ScrollEvent", float>;
    OwnEvent<ScrollEvent> onValueChanged;

    void OnPointerDown(PointerEventData& pointer) override; // beside the handle, it turns one page
    void OnBeginDrag(PointerEventData& pointer) override;
    void OnDrag(PointerEventData& pointer) override;

    void OnEnable() override;

private:
    void onAnimated() override;
    void showValue() override;
    void step(float sign) override { setValue(value() + sign * (hasSteps() ? stepLength() : 0.1f)); }

    bool hasSteps() const { return m_steps > 1; }
    float stepLength() const { return 1 / float(m_steps - 1); }
    float allowed(float value) const;
    float handleMiddle() const { return value() * (1 - size()) + size() / 2; }
    // How far a point lies beyond the middle of the handle, in lengths of the track.
    std::optional<float> beyondHandle(Vector2 screenPoint, const Camera* camera) const;

    Weak<RectTransform> m_handle;
    float m_value = 0, m_size = 0.2f;
    int m_steps = 0;
    float m_grip = 0; // where the handle is held, likewise
};

} // namespace OmbraEngine::UI
