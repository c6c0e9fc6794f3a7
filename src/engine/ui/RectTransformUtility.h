#pragma once

#include "engine/RectTransform.h"
#include "util/math/Bounds.h"
#include "util/math/Ray.h"

namespace OmbraEngine {

class Camera;
class Canvas;

// Between the screen, the world and rectangles. Without a camera, screen and world points are the same.
class RectTransformUtility {
public:
    static TypeInfo Type;

    static Ray ScreenPointToRay(const Camera* camera, Vector2 screenPoint);
    static Vector2 WorldToScreenPoint(const Camera* camera, Vector3 worldPoint);

    // Where the ray through the point meets the rectangle's plane, if it does.
    static std::optional<Vector3> screenToWorld(const RectTransform& rectangle, Vector2 screenPoint,
                                                const Camera* camera);
    static std::optional<Vector2> screenToLocal(const RectTransform& rectangle, Vector2 screenPoint,
                                                const Camera* camera);
    static bool RectangleContainsScreenPoint(const RectTransform& rectangle, Vector2 screenPoint,
                                             const Camera* camera);

    // To whole pixels of a canvas that stands on the screen. All is in the element's own space.
    static Vector2 PixelAdjustPoint(Vector2 point, const Transform& element, const Canvas& canvas);
    static Rect PixelAdjustRect(const RectTransform& element, const Canvas& canvas);

    // From one transform's space to that of another (null: the world), by no more parents than it takes.
    // Those above cost the last digits, and the scale of a window that is just opening may be 0.
    static Matrix4x4 between(const Transform* from, const Transform* to);
    static Rect areaIn(const Transform& space, const RectTransform& rectangle);

    // Around all active rectangles on and below the child, in the space of the root.
    static Bounds CalculateRelativeRectTransformBounds(const Transform& root, const Transform& child);

    // Mirrors the pivot along an axis, or swaps x and y of pivot and size; unless the positioning is kept,
    // also those of anchors and anchored position. Below, the positioning is never kept.
    static void FlipLayoutOnAxis(RectTransform& rectangle, Axis axis, bool keepPositioning, bool recursive);
    static void FlipLayoutAxes(RectTransform& rectangle, bool keepPositioning, bool recursive);
};

} // namespace OmbraEngine
