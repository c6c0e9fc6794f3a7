/*
 * Gives Lua scripts the static helpers that relate screen points to rectangles. Where a helper
 * returns an optional, or has a shorter form, a small adapter gives it a signature that can be
 * registered.
 */
#include "engine/ui/RectTransformUtility.h"

#include "engine/rendering/Camera.h"
#include "engine/ui/Canvas.h"
#include "host/lua/Class.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

namespace {

using U = RectTransformUtility;

bool containsWithoutCamera(const RectTransform& rectangle, Vector2 point) {
    // Fills in null for the camera, which the shorter form leaves out.
    return U::RectangleContainsScreenPoint(rectangle, point, nullptr);
}

// Whether there is such a point, and then that point or zero.
template <class V, auto Find>
bool pointIn(const RectTransform& rectangle, Vector2 point, const Camera* camera, Out<V>& found) {
    const std::optional<V> hit = Find(rectangle, point, camera);
    // Written on a miss as well, so no earlier point stays in it; only the returned bool tells a
    // miss from a hit at zero.
    found.value = hit.value_or(V{});
    return hit.has_value();
}

Bounds ownBounds(const Transform& transform) {
    // The transform serves as both arguments, so it is measured relative to itself.
    return U::CalculateRelativeRectTransformBounds(transform, transform);
}

} // namespace

ClassTable rectTransformUtility() {
    // The names ending in _2 are the shorter forms, which take one argument less than their
    // namesakes.
    return Class<U>()
        .function<&U::RectangleContainsScreenPoint>("RectangleContainsScreenPoint")
        .function<&U::PixelAdjustPoint>("PixelAdjustPoint")
        .function<&U::PixelAdjustRect>("PixelAdjustRect")
        .function<&containsWithoutCamera>("RectangleContainsScreenPoint_2")
        .function<&pointIn<Vector3, &U::screenToWorld>>("ScreenPointToWorldPointInRectangle")
        .function<&pointIn<Vector2, &U::screenToLocal>>("ScreenPointToLocalPointInRectangle")
        .function<&U::ScreenPointToRay>("ScreenPointToRay")
        .function<&U::WorldToScreenPoint>("WorldToScreenPoint")
        .function<&U::CalculateRelativeRectTransformBounds>("CalculateRelativeRectTransformBounds")
        .function<&ownBounds>("CalculateRelativeRectTransformBounds_2")
        .function<&U::FlipLayoutOnAxis>("FlipLayoutOnAxis")
        .function<&U::FlipLayoutAxes>("FlipLayoutAxes");
}

} // namespace Bindings
