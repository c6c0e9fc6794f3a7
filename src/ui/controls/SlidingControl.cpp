/*
 * Turns one direction setting into an axis and a sense along it, and uses both to anchor parts and
 * to read movement keys. Derived controls supply showValue and step; a key steps the value only
 * when neighbour finds nowhere to go on that side.
 */
#include "ui/controls/SlidingControl.h"

#include "engine/ui/RectTransformUtility.h"

namespace OmbraEngine::UI {

Axis SlidingControl::axis() const {
    const bool isUpright = m_direction == Direction::BottomToTop || m_direction == Direction::TopToBottom;
    return isUpright ? Axis::Vertical : Axis::Horizontal;
}

void SlidingControl::setDirection(Direction direction) {
    if (std::exchange(m_direction, direction) != direction) showValue();
}

void SlidingControl::SetDirection(Direction direction, bool includeRectLayouts) {
    RectTransform& own = *rectTransform();
    const Axis oldAxis = axis();
    const bool wasReversed = isReversed();
    m_direction = direction;
    // Both checks need the state from before m_direction changed. From LeftToRight to TopToBottom,
    // the axes are swapped first, and then the layout is mirrored along the new axis.
    if (includeRectLayouts && axis() != oldAxis) RectTransformUtility::FlipLayoutAxes(own, true, true);
    if (includeRectLayouts && isReversed() != wasReversed)
        RectTransformUtility::FlipLayoutOnAxis(own, axis(), true, true);
    showValue();
}

void SlidingControl::anchorBetween(RectTransform& part, float from, float to) const {
    RectTransform::Placement placement = part.placement();
    placement.anchorMin = Vector2::zero();
    placement.anchorMax = Vector2::one();
    // Reversed, the ends trade places: 0 to 0.3 becomes 0.7 to 1.
    along(axis(), placement.anchorMin) = isReversed() ? 1 - to : from;
    along(axis(), placement.anchorMax) = isReversed() ? 1 - from : to;
    part.setPlacement(placement);
}

bool SlidingControl::liesAlong(MoveDirection side) const {
    using enum MoveDirection;
    return axis() == Axis::Horizontal ? side == Left || side == Right : side == Down || side == Up;
}

Selectable* SlidingControl::neighbour(MoveDirection side) const {
    if (navigation().mode == Navigation::Mode::Automatic && liesAlong(side)) return nullptr;
    return Selectable::neighbour(side);
}

void SlidingControl::OnMove(AxisEventData& move) {
    const MoveDirection side = move.moveDirection;
    if (!isUsable() || !liesAlong(side) || neighbour(side)) return Selectable::OnMove(move);
    const bool rises = side == MoveDirection::Right || side == MoveDirection::Up;
    // On a RightToLeft control, Right rises but the control is reversed, so it steps by -1.
    step(rises != isReversed() ? 1 : -1);
}

} // namespace OmbraEngine::UI
