#include "engine/RectTransform.h"

#include "engine/SceneNode.h"
#include "util/math/Stored.h"

#include <algorithm>

namespace OmbraEngine {

constinit TypeInfo RectTransform::Type{describe<RectTransform, Transform>("OmbraEngine.RectTransform")};

std::span<const Field> RectTransform::fields() {
    using R = RectTransform;
    static constexpr Field all[]{
        stored<&R::anchorMin, &R::setAnchorMin>("anchorMin"),
        stored<&R::anchorMax, &R::setAnchorMax>("anchorMax"),
        stored<&R::pivot, &R::setPivot>("pivot"),
        stored<&R::anchoredPosition, &R::setAnchoredPosition>("anchoredPosition"),
        stored<&R::anchoredPosition3D, &R::setAnchoredPosition3D>("anchoredPosition3D"),
        stored<&R::sizeDelta, &R::setSizeDelta>("sizeDelta"),
        stored<&R::offsetMin, &R::setOffsetMin>("offsetMin"),
        stored<&R::offsetMax, &R::setOffsetMax>("offsetMax"),
    };
    return all;
}

namespace {

// What is no number stays the same too, or a layout that met one would never come to rest.
bool same(float a, float b) { return a == b || (std::isnan(a) && std::isnan(b)); }
bool same(const Rect& a, const Rect& b) {
    return same(a.x, b.x) && same(a.y, b.y) && same(a.width, b.width) && same(a.height, b.height);
}

} // namespace

RectTransform::RectTransform() { m_asRect = this; }

const RectTransform::Placement& RectTransform::placement() const {
    checkAlive();
    return m_placement;
}

void RectTransform::setPlacement(const Placement& placement) {
    checkAlive();
    m_placement = placement;
    Resized resized;
    follow(resized);
    tellResized(resized);
}

void RectTransform::set(Vector2 Placement::*member, Vector2 value) {
    Placement changed = placement();
    changed.*member = value;
    setPlacement(changed);
}

void RectTransform::copyPlacement(const RectTransform& source) {
    const Pose from = source.pose();
    change() = {{m_pose.position.x, m_pose.position.y, from.position.z}, from.rotation, from.scale};
    setPlacement(source.placement());
}

Vector3 RectTransform::anchoredPosition3D() const {
    const Vector2 position = anchoredPosition();
    return {position.x, position.y, m_pose.position.z};
}

void RectTransform::setAnchoredPosition3D(Vector3 position) {
    if (!same(pose().position.z, position.z)) change().position.z = position.z;
    setAnchoredPosition({position.x, position.y});
}

Vector2 RectTransform::offsetMin() const { return anchoredPosition() - scaled(sizeDelta(), pivot()); }
Vector2 RectTransform::offsetMax() const {
    return anchoredPosition() + scaled(sizeDelta(), Vector2::one() - pivot());
}

void RectTransform::setOffsetMin(Vector2 offset) {
    Placement changed = placement();
    changed.sizeDelta = offsetMax() - offset;
    changed.anchoredPosition = offset + scaled(changed.sizeDelta, changed.pivot);
    setPlacement(changed);
}

void RectTransform::setOffsetMax(Vector2 offset) {
    Placement changed = placement();
    changed.sizeDelta = offset - offsetMin();
    changed.anchoredPosition = offsetMin() + scaled(changed.sizeDelta, changed.pivot);
    setPlacement(changed);
}

void RectTransform::SetInsetAndSizeFromParentEdge(Edge edge, float inset, float size) {
    const Axis axis = edge == Edge::Top || edge == Edge::Bottom ? Axis::Vertical : Axis::Horizontal;
    const bool fromEnd = edge == Edge::Top || edge == Edge::Right;
    const Placement& now = placement();
    const float anchor = fromEnd ? 1 : 0, pivot = along(axis, now.pivot);
    const float position = fromEnd ? -inset - size * (1 - pivot) : inset + size * pivot;
    if (along(axis, now.anchoredPosition) == position && along(axis, now.sizeDelta) == size &&
        along(axis, now.anchorMin) == anchor && along(axis, now.anchorMax) == anchor)
        return; // as most that a layout places

    Placement changed = now;
    along(axis, changed.anchorMin) = along(axis, changed.anchorMax) = anchor;
    along(axis, changed.sizeDelta) = size;
    along(axis, changed.anchoredPosition) = position;
    setPlacement(changed);
}

void RectTransform::SetSizeWithCurrentAnchors(Axis axis, float size) {
    Vector2 delta = sizeDelta();
    along(axis, delta) = size - along(axis, scaled(parentSize(), anchorMax() - anchorMin()));
    setSizeDelta(delta);
}

Rect RectTransform::rect() const {
    checkAlive();
    return m_rect;
}

Vector2 RectTransform::size() const {
    checkAlive();
    return {m_rect.width, m_rect.height};
}

RectTransform* RectTransform::parentRect() const {
    checkAlive();
    return m_parent ? m_parent->asRect() : nullptr;
}

Vector2 RectTransform::parentSize() const { return parentRect() ? parentRect()->size() : Vector2{}; }

RectTransform::Corners RectTransform::GetLocalCorners() const {
    const auto [x, y, width, height] = rect();
    return {{{x, y, 0}, {x, y + height, 0}, {x + width, y + height, 0}, {x + width, y, 0}}};
}

RectTransform::Corners RectTransform::GetWorldCorners() const {
    const Matrix4x4 toWorld = localToWorldMatrix();
    Corners corners = GetLocalCorners();
    for (Vector3& corner : corners) corner = toWorld.MultiplyPoint3x4(corner);
    return corners;
}

std::uint64_t RectTransform::lastMove() const {
    std::uint64_t last = m_changedBelowAt;
    for (const Transform* at = this; at; at = at->m_parent) last = std::max(last, at->m_changedAt);
    return last;
}

Vector2 RectTransform::anchorPoint() const {
    const RectTransform* above = parentRect();
    if (!above) return {};
    const Placement& p = m_placement;
    const Vector2 fraction = p.anchorMin + scaled(p.anchorMax - p.anchorMin, p.pivot);
    return Vector2{above->m_rect.x, above->m_rect.y} + scaled(above->size(), fraction);
}

void RectTransform::takeLocalPosition() {
    m_placement.anchoredPosition = Vector2{m_pose.position.x, m_pose.position.y} - anchorPoint();
}

void RectTransform::follow(Resized& resized) {
    const Placement& p = m_placement;
    const Vector2 local = anchorPoint() + p.anchoredPosition;
    if (!same(local.x, m_pose.position.x) || !same(local.y, m_pose.position.y))
        change().position = {local.x, local.y, m_pose.position.z};

    const Vector2 size = scaled(parentSize(), p.anchorMax - p.anchorMin) + p.sizeDelta;
    const Vector2 corner = Vector2{} - scaled(size, p.pivot);
    const Rect rect{corner.x, corner.y, size.x, size.y};
    if (same(rect, m_rect)) return;
    m_rect = rect;
    change();
    if (m_hasListeners) resized.push_back(sceneNode());
    for (const Ref<SceneNode>& child : m_children) child->transform()->followParent(resized);
}

} // namespace OmbraEngine
