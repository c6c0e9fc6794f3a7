/*
 * Builds projections that map the visible space to -1 to 1 on each axis, and recovers the visible
 * space from such matrices. The camera looks along positive z. A Frustum turns the limits of clip
 * space into six planes, against which boxes are tested.
 */
#include "util/math/Frustum.h"

#include <algorithm>

namespace OmbraEngine {

Matrix4x4 Matrix4x4::Orthographic(float left, float right, float bottom, float top, float near, float far) {
    const float width = right - left, height = top - bottom, depth = far - near;
    // From 0 to 10, the left edge gives -10 / 10 = -1 and the right one 20 / 10 - 10 / 10 = 1.
    return {{{2 / width, 0, 0, -(right + left) / width},
             {0, 2 / height, 0, -(top + bottom) / height},
             {0, 0, 2 / depth, -(far + near) / depth},
             {0, 0, 0, 1}}};
}

Matrix4x4 Matrix4x4::Frustum(float left, float right, float bottom, float top, float near, float far) {
    const float width = right - left, height = top - bottom, depth = far - near;
    // The last row makes w equal to z. The offsets stand in the z column so that the division by w
    // leaves them constant.
    return {{{2 * near / width, 0, -(right + left) / width, 0},
             {0, 2 * near / height, -(top + bottom) / height, 0},
             {0, 0, (far + near) / depth, -2 * far * near / depth},
             {0, 0, 1, 0}}};
}

Matrix4x4 Matrix4x4::Perspective(float fieldOfView, float aspectRatio, float near, float far) {
    // The angle is the vertical one: at 90 degrees the zoom is 1, and the view reaches as far up
    // as it is deep.
    const float zoom = 1 / std::tan(toRadians(fieldOfView) / 2), depth = far - near;
    return {{{zoom / aspectRatio, 0, 0, 0},
             {0, zoom, 0, 0},
             {0, 0, (far + near) / depth, -2 * far * near / depth},
             {0, 0, 1, 0}}};
}

FrustumPlanes Matrix4x4::frustumPlanes() const {
    const Matrix4x4 back = inverse();
    const Vector3 low = back.MultiplyPoint({-1, -1, -1}), high = back.MultiplyPoint({1, 1, -1});
    return {low.x, high.x, low.y, high.y, low.z, back.MultiplyPoint({0, 0, 1}).z};
}

Frustum::Frustum(const Matrix4x4& worldToClip) {
    const Vector4 w = worldToClip.GetRow(3);
    for (int axis = 0; axis < 3; ++axis) {
        // A point is inside while -w <= x <= w, so w + x and w - x are both at least 0 there;
        // likewise for y and z.
        planes[2 * axis] = Plane::fromEquation(w + worldToClip.GetRow(axis));
        planes[2 * axis + 1] = Plane::fromEquation(w - worldToClip.GetRow(axis));
    }
}

bool Frustum::intersects(const Bounds& bounds) const {
    return std::ranges::all_of(planes, [&](const Plane& plane) {
        // The dot product is how far the box reaches along the normal. A center 2 behind the plane
        // with a reach of 3 still passes.
        return plane.distanceTo(bounds.center) + dot(absolute(plane.normal), absolute(bounds.extents)) >= 0;
    });
}

} // namespace OmbraEngine
