#pragma once

#include "util/math/Vector.h"

// Cubic curves from p0 to p3, drawn towards the points p1 and p2. t is held within 0 to 1.
namespace MapEditor::Bezier {

using OmbraEngine::Vector3;

constexpr Vector3 GetPoint(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t) {
    t = OmbraEngine::clamp01(t);
    const float u = 1 - t;
    return u * u * u * p0 + 3 * u * u * t * p1 + 3 * u * t * t * p2 + t * t * t * p3;
}

constexpr Vector3 GetFirstDerivative(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t) {
    t = OmbraEngine::clamp01(t);
    const float u = 1 - t;
    return 3 * u * u * (p1 - p0) + 6 * u * t * (p2 - p1) + 3 * t * t * (p3 - p2);
}

// The level direction to the left of the way from p0 to p1. Zero when that leads straight up or down.
inline Vector3 GetXZOthogonalVector(Vector3 p0, Vector3 p1) {
    return Vector3{p0.z - p1.z, 0, p1.x - p0.x}.normalized();
}

} // namespace MapEditor::Bezier
