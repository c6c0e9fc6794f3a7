/*
 * Moves and sizes a rectangle so that its edges lie at points on other rectangles. Update() asks
 * edgeAt() for all four edges in the parent's space, then turns them into a size and a pivot
 * position. m_isDue carries the request for one pass from OnEnable() to Update(), and stays set
 * while something involved is flat, so the pass is repeated until the edges mean something.
 */
#include "ui/layout/EdgeAnchor.h"

#include "engine/ui/RectTransformUtility.h"
#include "util/object/Field.h"

namespace OmbraEngine::UI {

constinit TypeInfo EdgeAnchor::Type{describe<EdgeAnchor, ScriptBehaviour>("OmbraEngine.UI.EdgeAnchor")};

std::span<const Field> EdgeAnchor::fields() {
    static constexpr Field all[]{
        stored<&EdgeAnchor::leftAnchor>("leftAnchor"),       stored<&EdgeAnchor::rightAnchor>("rightAnchor"),
        stored<&EdgeAnchor::bottomAnchor>("bottomAnchor"),   stored<&EdgeAnchor::topAnchor>("topAnchor"),
        stored<&EdgeAnchor::updateAnchors>("updateAnchors"),
    };
    return all;
}

std::span<const Field> EdgeAnchor::AnchorPoint::fields() {
    static constexpr Field all[]{
        stored<&AnchorPoint::target>("target"),
        stored<&AnchorPoint::relative>("relative"),
        stored<&AnchorPoint::absolute>("absolute"),
    };
    return all;
}

float EdgeAnchor::edgeAt(const AnchorPoint& anchor, Axis axis, Vector2 ownCorner) const {
    const Transform& own = *transform();
    // Without a target the edge is the rectangle's own corner, scaled and moved into the parent's
    // space. Rotation isn't taken into account.
    if (!anchor.target)
        return along(axis, own.localPosition().xy() + scaled(ownCorner, own.localScale().xy()));
    const Rect area = anchor.target->rect();
    // The point is found in the target's space and then carried into that of the own parent. On a
    // target from 0 to 200, a relative of 1 and an absolute of -10 give 190 if both spaces
    // coincide.
    const Vector2 point =
        RectTransformUtility::between(anchor.target.get(), own.parent())
            .MultiplyPoint3x4(lerpUnclamped(area.min(), area.max(), anchor.relative).withZ())
            .xy();
    return along(axis, point) + float(anchor.absolute);
}

// As long as a window opens from a scale of 0, nothing in it has edges.
static bool isFlat(const RectTransform& rectangle, Vector2 size = Vector2::one()) {
    const Vector2 inWorld = scaled(size, rectangle.lossyScale().xy());
    return inWorld.x == 0 || inWorld.y == 0;
}

void EdgeAnchor::Update() {
    // The exchange comes first so that the request is used up in either case.
    if (!std::exchange(m_isDue, false) && updateAnchors != AnchorUpdate::OnUpdate) return;
    if (!leftAnchor.target && !rightAnchor.target && !bottomAnchor.target && !topAnchor.target) return;
    RectTransform& rectangle = *rectTransform();
    const Rect rect = rectangle.rect();
    // All edges are read before anything is placed, since those without a target depend on where
    // the rectangle is now.
    const Vector2 low{edgeAt(leftAnchor, Axis::Horizontal, rect.min()),
                      edgeAt(bottomAnchor, Axis::Vertical, rect.min())};
    const Vector2 high{edgeAt(rightAnchor, Axis::Horizontal, rect.max()),
                       edgeAt(topAnchor, Axis::Vertical, rect.max())};

    const Vector2 scale = rectangle.localScale().xy();
    // The edges are in the parent's units and the size is in its own: 100 apart at a scale of 0.5
    // needs a size of 200. At a scale of 0 there is nothing to divide by, and the size stays.
    const Vector2 size{scale.x == 0 ? rect.width : (high.x - low.x) / scale.x,
                       scale.y == 0 ? rect.height : (high.y - low.y) / scale.y};
    const Vector2 position = low + scaled(high - low, rectangle.pivot());
    // The pivot's place is passed on relative to the middle of the parent's rectangle, or to the
    // origin if the parent has none.
    const Vector2 middle = rectangle.parentRect() ? rectangle.parentRect()->rect().center() : Vector2{};
    rectangle.setPlacement(
        {.pivot = rectangle.pivot(), .anchoredPosition = position - middle, .sizeDelta = size});
    // With OnUpdate the next pass comes anyway. Placing can also set off other code that destroys
    // this component.
    if (updateAnchors == AnchorUpdate::OnUpdate || destroyed()) return;
    // A size of 0 counts as flat here; of the targets only the scale is looked at.
    m_isDue = isFlat(rectangle, size);
    for (const AnchorPoint* anchor : {&leftAnchor, &rightAnchor, &bottomAnchor, &topAnchor})
        if (anchor->target && isFlat(*anchor->target)) m_isDue = true;
}

} // namespace OmbraEngine::UI
