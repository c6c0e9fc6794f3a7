/*
 * Turns angles and directions by the shorter way: slerp gives turnedTowards a share of the angle
 * between two unit directions, then scales the result to the blended length.
 */
#include "util/math/Angles.h"

#include "util/math/Quaternion.h"

namespace OmbraEngine {

float deltaAngle(float from, float to) {
    const float delta = std::remainder(to - from, 360.0f);
    // The remainder rounds a tie to the even multiple, so a turn of 540 gives -180 while 180 gives
    // 180.
    return delta == -180 ? 180 : delta;
}

float lerpAngle(float from, float to, float t) { return from + deltaAngle(from, to) * clamp01(t); }

Vector3 slerp(Vector3 from, Vector3 to, float t) {
    const Vector3 a = from.normalized(), b = to.normalized(), none;
    if (a == none || b == none) return lerp(from, to, t);
    return turnedTowards(a, b, angleBetween(a, b) * clamp01(t)) * lerp(from.length(), to.length(), t);
}

Vector3 turnedTowards(Vector3 from, Vector3 to, float degrees) {
    const Vector3 a = from.normalized(), b = to.normalized(), none;
    if (a == none || b == none) return from;
    Vector3 axis = cross(a, b).normalized();
    // Parallel directions have no cross product.
    if (axis == none) axis = (Vector3::up() - a * a.y).normalized();
    if (axis == none) axis = Vector3::right();
    const float between = angleBetween(a, b);
    return Quaternion::AngleAxis(std::fmax(between - 180, std::fmin(degrees, between)), axis) * from;
}

} // namespace OmbraEngine
