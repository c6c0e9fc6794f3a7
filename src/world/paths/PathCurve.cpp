/*
 * Evaluates a smooth curve at one place: it picks the segment, finds a neighbour on either side,
 * spaces four knots and blends the points in three rounds.
 */
#include "world/paths/PathCurve.h"

#include "util/Exceptions.h"

namespace WDE {

using OmbraEngine::Vector3;

// A centripetal Catmull-Rom spline, whose knots lie at least 1 apart.
Vector3 pointOnPath(std::span<const Vector3> points, float t) {
    const std::size_t count = points.size();
    if (count < 2) throw ArgumentException("a path needs at least two points");

    // With 5 points, t = 0.6 gives 2.4: segment 2, 0.4 of the way in. At t = 1 the cap keeps
    // segment 3, so that points[segment + 1] exists.
    const float along = t * float(count - 1);
    const auto segment = std::size_t(std::fmin(std::fmax(along, 0.0f), float(count - 2)));
    const bool closed = points.front() == points.back();
    const Vector3 p1 = points[segment], p2 = points[segment + 1];
    // The last point of a closed path repeats the first, so the neighbour is the one before it. An
    // open end is mirrored.
    const Vector3 p0 = segment > 0 ? points[segment - 1] : closed ? points[count - 2] : p1 + (p1 - p2);
    const Vector3 p3 = segment + 2 < count ? points[segment + 2] : closed ? points[1] : p2 + (p2 - p1);

    // The floor of 1 keeps blend() from dividing by zero where points coincide.
    const auto gap = [](Vector3 a, Vector3 b) { return std::fmax(std::sqrt(distanceBetween(a, b)), 1.0f); };
    const float t0 = 0, t1 = gap(p0, p1), t2 = t1 + gap(p1, p2), t3 = t2 + gap(p2, p3);
    const float at = OmbraEngine::lerpUnclamped(t1, t2, along - float(segment));

    const auto blend = [at](Vector3 a, Vector3 b, float from, float to) {
        return OmbraEngine::lerpUnclamped(a, b, (at - from) / (to - from));
    };
    const Vector3 a1 = blend(p0, p1, t0, t1), a2 = blend(p1, p2, t1, t2), a3 = blend(p2, p3, t2, t3);
    return blend(blend(a1, a2, t0, t2), blend(a2, a3, t1, t3), t1, t2);
}

} // namespace WDE
