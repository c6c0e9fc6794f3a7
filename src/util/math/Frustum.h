#pragma once

#include "util/math/Bounds.h"
#include "util/math/Matrix4x4.h"
#include "util/math/Plane.h"

#include <array>

namespace OmbraEngine {

// What a projection shows, in its own space: the edges of its near plane, and the two depths.
struct FrustumPlanes {
    static TypeInfo Type;
    float left = 0, right = 0, bottom = 0, top = 0, near = 0, far = 0;
};

// What a camera sees, as planes that face inwards.
struct Frustum {
    std::array<Plane, 6> planes; // left, right, bottom, top, near, far

    explicit Frustum(const Matrix4x4& worldToClip); // projection * worldToCamera

    // False when the box lies wholly behind one of the planes, or holds a NaN. A large box just off an edge
    // may pass.
    bool intersects(const Bounds& bounds) const;
};

} // namespace OmbraEngine
