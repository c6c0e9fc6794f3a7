#pragma once

#include "util/math/Vector.h"

namespace OmbraEngine {

// The points p with dot(normal, p) + distance = 0. Its front is where the normal points.
struct Plane {
    static TypeInfo Type;
    Vector3 normal;
    float distance = 0;

    static Plane through(Vector3 point, Vector3 normal) {
        return fromEquation(normal.withW(-dot(normal, point)));
    }
    static Plane fromEquation(Vector4 factors) { // of x, y, z and 1, at any scale
        if (const float length = factors.xyz().length(); length > 0) factors /= length;
        return {factors.xyz(), factors.w};
    }

    constexpr float distanceTo(Vector3 point) const {
        return dot(normal, point) + distance;
    } // behind: below 0
};

} // namespace OmbraEngine
