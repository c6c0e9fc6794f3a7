#pragma once

#include "engine/RectTransform.h"
#include "ui/controls/Selectable.h"

namespace OmbraEngine::UI {

// What sliders and scroll bars have in common: a value that runs along one axis, by dragging or in steps.
// Keys along that axis step it, unless the navigation names a neighbour there or searches that axis alone.
class SlidingControl : public Selectable,
                       public EventSystems::IDragHandler,
                       public EventSystems::IInitializePotentialDragHandler {
public:
    enum class Direction { LeftToRight, RightToLeft, BottomToTop, TopToBottom };
    Direction direction() const { return m_direction; }
    void setDirection(Direction direction);
    void SetDirection(Direction direction,
                      bool includeRectLayouts); // turns and mirrors all rectangles to fit

    Selectable* neighbour(MoveDirection side) const override;
    void OnMove(AxisEventData& move) override;
    void OnInitializePotentialDrag(PointerEventData& pointer) override { pointer.useDragThreshold = false; }

protected:
    virtual void showValue() = 0;
    virtual void step(float sign) = 0; // towards the end with 1, back with -1

    Axis axis() const;
    bool isReversed() const {
        return m_direction == Direction::RightToLeft || m_direction == Direction::TopToBottom;
    }
    bool mayDrag(const PointerEventData& pointer) const { return isUsable() && isPrimary(pointer); }

    // Anchors a part between two fractions of the way, and across the whole of its parent.
    void anchorBetween(RectTransform& part, float from, float to) const;

    Direction m_direction = Direction::LeftToRight;

private:
    bool liesAlong(MoveDirection side) const;
};

} // namespace OmbraEngine::UI
