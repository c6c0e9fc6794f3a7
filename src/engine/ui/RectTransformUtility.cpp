/*
 * Converts points between the screen, the world and the planes of rectangles, snaps them to
 * pixels, and flips layouts. A hit test is a chain: the screen point becomes a ray, the ray a
 * point on the rectangle's plane, and that a point in its own space, to be compared with its rect.
 * Where a step has no answer, an empty optional runs through to the end and the test fails.
 * Snapping goes into the canvas's plane and back by the same helper.
 */
#include "engine/ui/RectTransformUtility.h"

#include "engine/SceneNode.h"
#include "engine/rendering/Camera.h"
#include "engine/ui/Canvas.h"

namespace OmbraEngine {

constinit TypeInfo RectTransformUtility::Type{describeStatic("OmbraEngine.RectTransformUtility")};

namespace {

// A point of a transform's plane in that transform's space. Unlike the inverse of its matrix, this needs no
// scale along z. None when the plane has shrunk to a line.
std::optional<Vector2> inPlaneOf(const Transform& transform, Vector3 world) {
    const Matrix4x4 toWorld = transform.localToWorldMatrix();
    const Vector3 right = toWorld.MultiplyVector(Vector3::right()),
                  up = toWorld.MultiplyVector(Vector3::up());
    // Dividing by a length of 0, when the axes are parallel or one has vanished, gives NaN, which
    // the test at the end turns into none.
    const Vector3 normal = cross(right, up) / cross(right, up).length(),
                  offset = world - toWorld.MultiplyPoint3x4({});
    // Each of these is perpendicular to one axis within the plane, so a product with it leaves
    // only the share of the other, even if the axes are skewed. With right (2, 0, 0), up (0, 3, 0)
    // and offset (4, 6, 0), x is 12 / 6 = 2 and y is 12 / 6 = 2.
    const Vector3 acrossUp = cross(up, normal), acrossRight = cross(normal, right);
    const Vector2 local{dot(offset, acrossUp) / dot(right, acrossUp),
                        dot(offset, acrossRight) / dot(up, acrossRight)};
    return std::isfinite(local.x) && std::isfinite(local.y) ? std::optional(local) : std::nullopt;
}

bool isBetween(float value, float a, float b) {
    // The bounds may come in either order. A rectangle without width or height contains nothing,
    // not even points on its edge.
    return a != b && ((a <= value && value <= b) || (b <= value && value <= a));
}

using Flip = std::function<void(RectTransform::Placement&, bool keepPositioning)>;

// Flips the children first, from a copy of their list, so that the list may change meanwhile. A
// child without a rectangle is passed over together with all below it.
void flip(RectTransform& rectangle, const Flip& how, bool keepPositioning, bool recursive) {
    if (recursive)
        for (const Ref<SceneNode>& child : std::vector(rectangle.children()))
            if (RectTransform* below = child ? child->transform()->asRect() : nullptr)
                flip(*below, how, false, true);
    RectTransform::Placement placement = rectangle.placement();
    how(placement, keepPositioning);
    rectangle.setPlacement(placement);
}

} // namespace

Ray RectTransformUtility::ScreenPointToRay(const Camera* camera, Vector2 screenPoint) {
    if (!isNull(camera)) return camera->ScreenPointToRay(screenPoint.withZ());
    // The ray starts at z -100 and runs along +z, so a rectangle at z 0 lies ahead of it.
    constexpr float inFrontOfTheScreen = -100;
    return {screenPoint.withZ(inFrontOfTheScreen), Vector3::forward()};
}

Vector2 RectTransformUtility::WorldToScreenPoint(const Camera* camera, Vector3 worldPoint) {
    return (isNull(camera) ? worldPoint : camera->WorldToScreenPoint(worldPoint)).xy();
}

std::optional<Vector3> RectTransformUtility::screenToWorld(const RectTransform& rectangle,
                                                           Vector2 screenPoint, const Camera* camera) {
    const Ray ray = ScreenPointToRay(camera, screenPoint);
    const std::optional<float> distance =
        ray.distanceTo(Plane::through(rectangle.position(), rectangle.forward()));
    return distance ? std::optional(ray.GetPoint(*distance)) : std::nullopt;
}

std::optional<Vector2> RectTransformUtility::screenToLocal(const RectTransform& rectangle,
                                                           Vector2 screenPoint, const Camera* camera) {
    const std::optional<Vector3> world = screenToWorld(rectangle, screenPoint, camera);
    return world ? inPlaneOf(rectangle, *world) : std::nullopt;
}

bool RectTransformUtility::RectangleContainsScreenPoint(const RectTransform& rectangle, Vector2 screenPoint,
                                                        const Camera* camera) {
    const std::optional<Vector2> local = screenToLocal(rectangle, screenPoint, camera);
    const Rect rect = rectangle.rect();
    return local && isBetween(local->x, rect.xMin(), rect.xMax()) &&
           isBetween(local->y, rect.yMin(), rect.yMax());
}

Vector2 RectTransformUtility::PixelAdjustPoint(Vector2 point, const Transform& element,
                                               const Canvas& canvas) {
    const RectTransform& screen = *canvas.rootCanvas()->rectTransform();
    const std::optional<Vector2> onCanvas = inPlaneOf(screen, element.TransformPoint(point.withZ(0)));
    if (!onCanvas || canvas.renderMode() == RenderMode::WorldSpace) return point;
    // Pixels are counted from the canvas's corner, as its centre may fall within a pixel. With the
    // corner at -480 and factor 2, x = 10.3 is pixel 980.6, which rounds to 981 and comes back as
    // 10.5.
    const Vector2 corner = screen.rect().min(), pixel = (*onCanvas - corner) * canvas.scaleFactor();
    const Vector2 snapped = corner + Vector2{std::round(pixel.x), std::round(pixel.y)} / canvas.scaleFactor();
    return inPlaneOf(element, screen.TransformPoint(snapped.withZ(0))).value_or(point);
}

Rect RectTransformUtility::PixelAdjustRect(const RectTransform& element, const Canvas& canvas) {
    const Rect rect = element.rect();
    // The corners are snapped one by one, so the size comes out in whole pixels too and may differ
    // a little from the original.
    return Rect::fromMinMax(PixelAdjustPoint(rect.min(), element, canvas),
                            PixelAdjustPoint(rect.max(), element, canvas));
}

Matrix4x4 RectTransformUtility::between(const Transform* from, const Transform* to) {
    // Goes up one parent, putting that step's local matrix in front of what has been gathered.
    const auto lead = [](Matrix4x4& matrix, const Transform*& up) {
        matrix = Matrix4x4::TRS(up->localPosition(), up->localRotation(), up->localScale()) * matrix;
        up = up->parent();
    };
    // The first loop climbs until it meets an ancestor of the target, or runs out of parents; the
    // second climbs from the target to the same place. For siblings at x 10 and 30, the origin of
    // the first goes to 10 and then to -20 in the second, and their parent's own matrix is never
    // used.
    Matrix4x4 there = Matrix4x4::identity(), back = there;
    while (from && !(to && to->IsChildOf(from))) lead(there, from);
    while (to != from) lead(back, to);
    return back.inverse() * there;
}

Rect RectTransformUtility::areaIn(const Transform& space, const RectTransform& rectangle) {
    const Matrix4x4 toSpace = between(&rectangle, &space);
    const Rect own = rectangle.rect();
    const Vector2 a = toSpace.MultiplyPoint3x4(own.min().withZ()).xy(),
                  b = toSpace.MultiplyPoint3x4(own.max().withZ()).xy();
    // A negative scale swaps the corners: 0 and 10 become 0 and -10, and are put in order here.
    return Rect::fromMinMax(minimum(a, b), maximum(a, b));
}

Bounds RectTransformUtility::CalculateRelativeRectTransformBounds(const Transform& root,
                                                                  const Transform& child) {
    const Matrix4x4 toRoot = root.worldToLocalMatrix();
    std::optional<Bounds> bounds;
    for (const RectTransform* rectangle : child.sceneNode()->GetComponentsInChildren<RectTransform>())
        for (const Vector3& corner : rectangle->GetWorldCorners()) {
            const Vector3 point = toRoot.MultiplyPoint3x4(corner);
            // Starts at the first corner; an empty box at the origin would draw the origin in as
            // well.
            if (!bounds) bounds = Bounds{point, {}};
            bounds->Include(point);
        }
    return bounds.value_or(Bounds{});
}

void RectTransformUtility::FlipLayoutOnAxis(RectTransform& rectangle, Axis axis, bool keepPositioning,
                                            bool recursive) {
    const auto mirror = [axis](RectTransform::Placement& p, bool keeps) {
        along(axis, p.pivot) = 1 - along(axis, p.pivot);
        if (keeps) return;
        along(axis, p.anchoredPosition) *= -1;
        // The anchors trade places as they are mirrored, so the lower stays the lower: 0.1 and 0.4
        // become 0.6 and 0.9. The exchange hands out the old maximum while it stores the new one.
        along(axis, p.anchorMin) = 1 - std::exchange(along(axis, p.anchorMax), 1 - along(axis, p.anchorMin));
    };
    flip(rectangle, mirror, keepPositioning, recursive);
}

void RectTransformUtility::FlipLayoutAxes(RectTransform& rectangle, bool keepPositioning, bool recursive) {
    const auto transpose = [](RectTransform::Placement& p, bool keeps) {
        // A pivot of (0, 1) and a size of 200 x 50 become (1, 0) and 50 x 200.
        for (Vector2* v : {&p.pivot, &p.sizeDelta}) std::swap(v->x, v->y);
        if (keeps) return;
        for (Vector2* v : {&p.anchoredPosition, &p.anchorMin, &p.anchorMax}) std::swap(v->x, v->y);
    };
    flip(rectangle, transpose, keepPositioning, recursive);
}

} // namespace OmbraEngine
