#pragma once

#include "engine/ui/CanvasUpdateRegistry.h"
#include "host/events/Subscription.h"
#include "ui/controls/ScrollBar.h"
#include "ui/layout/ILayout.h"
#include "ui/layout/LayoutBehaviour.h"

namespace OmbraEngine::UI {

// Moves its content behind its viewport: by dragging, by the wheel, by its bars, and on by itself. Without a
// viewport its own rectangle is the view. Content that is smaller than the view rests at its pivot.
class ScrollRect final : public LayoutBehaviour,
                         public ICanvasElement,
                         public ILayoutElement,
                         public ILayoutGroup,
                         public EventSystems::IInitializePotentialDragHandler,
                         public EventSystems::IBeginDragHandler,
                         public EventSystems::IDragHandler,
                         public EventSystems::IEndDragHandler,
                         public EventSystems::IScrollHandler {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    Weak<RectTransform> content;
    RectTransform* viewport() const { return m_viewport.get(); }
    void setViewport(RectTransform* viewport) { set(m_viewport, viewport); }
    RectTransform& viewRect() const { return m_viewport ? *m_viewport : *rectTransform(); }
    bool IsActive() const override { return isActiveAndEnabled() && content; }

    bool horizontal = true, vertical = true;
    bool scrollsAlong(Axis axis) const { return axis == Axis::Horizontal ? horizontal : vertical; }

    enum class MovementType { Unrestricted, Elastic, Clamped }; // at the edges
    MovementType movementType = MovementType::Elastic;
    float elasticity = 0.1f; // seconds in which it springs most of the way back
    bool inertia = true;
    float decelerationRate = 0.15f; // what is left of the velocity after a second
    float scrollSensitivity = 1;    // units for each of the wheel's
    Vector2 velocity;               // of the content, in the view's units a second
    void StopMovement() { velocity = {}; }

    // 0 at the left and at the bottom, 1 at the other end; 0 where there is nothing to scroll. Setting it
    // stops the movement along that axis.
    template <Axis Along> float position() const { return positionAlong(Along); }
    template <Axis Along> void setPosition(float to) { setPositionAlong(Along, to); }
    float positionAlong(Axis axis) const;
    void setPositionAlong(Axis axis, float position);
    Vector2 normalizedPosition() const;
    void setNormalizedPosition(Vector2 position);

    // With that position, in the late update of each frame in which content or view have moved or changed
    // their size, and of the first one after it was enabled.
    using ScrollRectEvent = NamedEvent<"OmbraEngine.UI.ScrollRect+ScrollRectEvent", Vector2>;
    OwnEvent<ScrollRectEvent> onValueChanged;

    // The bars follow the content and lead it. A viewport that expands fills this rectangle, but for the bars
    // that are shown and their spacing; it must be a child of it for that.
    enum class BarVisibility { Permanent, AutoHide, AutoHideAndExpandViewport };
    template <Axis Along> ScrollBar* scrollBar() const { return barOf(Along).control.get(); }
    template <Axis Along> void setScrollBar(ScrollBar* control) {
        if (set(barOf(Along).control, control)) listenToBars();
    }
    template <Axis Along> BarVisibility barVisibility() const { return barOf(Along).visibility; }
    template <Axis Along> void setBarVisibility(BarVisibility to) { set(barOf(Along).visibility, to); }
    template <Axis Along> float barSpacing() const { return barOf(Along).spacing; }
    template <Axis Along> void setBarSpacing(float spacing) { set(barOf(Along).spacing, spacing); }

    void OnInitializePotentialDrag(PointerEventData& pointer) override;
    void OnBeginDrag(PointerEventData& pointer) override;
    void OnDrag(PointerEventData& pointer) override;
    void OnEndDrag(PointerEventData& pointer) override;
    void OnScroll(PointerEventData& pointer) override;

    // It asks for no room, and below every other element.
    float minWidth() override { return -1; }
    float preferredWidth() override { return -1; }
    float minHeight() override { return -1; }
    float preferredHeight() override { return -1; }
    int layoutPriority() override { return -1; }
    void SetLayoutHorizontal() override { fitViewport(); }
    void SetLayoutVertical() override { fitViewport(); }
    void Rebuild(CanvasUpdate stage) override;

    void OnEnable() override;
    void OnDisable() override;
    void LateUpdate() override;

private:
    // Content and view along one axis, in the view's space.
    struct Span {
        float view = 0, content = 0; // their lengths
        float passed = 0;            // from the content's lower edge to the view's

        float hidden() const { return content > view + slack() ? content - view : 0; }
        float slack() const;                      // what rounding may have added
        float position() const;                   // normalized
        float overshoot(float movedBy = 0) const; // how far the content has gone beyond its ends
        bool operator==(const Span&) const = default;
    };
    struct Bar {
        Weak<ScrollBar> control;
        BarVisibility visibility = BarVisibility::Permanent;
        float spacing = 0;
        OmbraEngineEx::Events::Subscription heard;
    };
    static constexpr Axis axes[]{Axis::Horizontal, Axis::Vertical};

    void onSizeChanged() override { setDirtyAfterResize(); }

    void layOutIfNew();
    Matrix4x4 toView(const Transform* from) const;
    Span spanOf(Axis axis) const;
    Vector2 contentPivot() const; // in the view's space, as is the next
    void moveContent(Vector2 by);
    std::optional<Vector2> pointInView(const PointerEventData& pointer) const;
    Vector2 speedAfter(Vector2 way) const; // of the finger, in this frame
    float coast(Axis axis, float seconds);
    void tellChange();

    Bar& barOf(Axis axis) { return m_bars[std::size_t(axis)]; }
    const Bar& barOf(Axis axis) const { return m_bars[std::size_t(axis)]; }
    void listenToBars();
    void updateBars();
    bool expandsViewport(Axis axis) const;
    void fitViewport();
    void makeRoomForBar(Axis axis);

    Weak<RectTransform> m_viewport;
    std::array<Bar, 2> m_bars;

    struct State {
        std::optional<Vector2> grip; // while it is dragged: from the content's pivot to the pointer
        int finger = 0;              // that drags it: the last that began
        bool hasMoved = false;       // by it, in this frame
        std::optional<std::array<Span, 2>> told;
        bool isSettingBars = false;
    };
    NotCopied<State> m_state;
};

} // namespace OmbraEngine::UI
