/*
 * Works on boxes held as a center and half a size. Joining and testing go through the corners,
 * while a transform works on the center and extents directly.
 */
#include "util/math/Bounds.h"

#include "util/math/Passage.h"
#include "util/math/Ray.h"
#include "util/math/Stored.h"

#include <algorithm>
#include <limits>

namespace OmbraEngine {

std::span<const Field> Bounds::fields() {
    static constexpr Field all[]{stored<&Bounds::center>("center"), stored<&Bounds::extents>("extents")};
    return all;
}

Bounds Bounds::around(std::span<const Vector3> points) {
    constexpr float far = std::numeric_limits<float>::infinity();
    // The corners start inside out, so the first finite point replaces both. If there is none, low
    // stays infinite and the result is the default box.
    Vector3 low{far, far, far}, high = -low;
    for (const Vector3 point : points) {
        if (!isFinite(point)) continue;
        low = minimum(low, point);
        high = maximum(high, point);
    }
    return isFinite(low) ? fromCorners(low, high) : Bounds();
}

void Bounds::Include(Vector3 point) { Include(Bounds{point, {}}); }

void Bounds::Include(const Bounds& other) {
    const Vector3 low = minimum(min(), other.min()), high = maximum(max(), other.max());
    SetCorners(low, high);
    // The center is rounded. What was included must not fall out by that.
    for (int axis = 0; axis < 3; ++axis)
        if (min()[axis] > low[axis] || max()[axis] < high[axis])
            extents[axis] =
                std::nextafter(std::max(center[axis] - low[axis], high[axis] - center[axis]), INFINITY);
}

Bounds Bounds::transformed(const Matrix4x4& placement) const {
    // Each half edge is turned on its own, and the absolute parts add up to the reach along each
    // axis. Extents of 1 turned by 45 degrees about the upright axis reach about 0.71 + 0.71 =
    // 1.41 along x and z.
    return {placement.MultiplyPoint3x4(center), absolute(placement.MultiplyVector({extents.x, 0, 0})) +
                                                    absolute(placement.MultiplyVector({0, extents.y, 0})) +
                                                    absolute(placement.MultiplyVector({0, 0, extents.z}))};
}

bool Bounds::Intersects(const Bounds& other) const {
    // Touching faces count as meeting, and a NaN fails the comparison.
    const auto inOrder = [](Vector3 a, Vector3 b) { return a.x <= b.x && a.y <= b.y && a.z <= b.z; };
    return inOrder(min(), other.max()) && inOrder(other.min(), max());
}

std::optional<float> Bounds::distanceAlong(const Ray& ray) const {
    const auto passage = Passage::through(min(), max(), ray.origin, ray.direction);
    // A box wholly behind the origin has a negative leave. From inside only enter is negative, and
    // it becomes 0 below.
    if (!passage || passage->leave < 0 || passage->enter > std::numeric_limits<float>::max()) return {};
    return float(std::max(passage->enter, 0.0));
}

} // namespace OmbraEngine
