#include "util/math/Quaternion.h"

#include <algorithm>
#include <numbers>

namespace OmbraEngine {
namespace {

constexpr double radian = std::numbers::pi / 180;

Quaternion unit(double x, double y, double z, double w) {
    const double length = std::sqrt(x * x + y * y + z * z + w * w);
    if (!(length > 0)) return Quaternion::identity();
    return {float(x / length), float(y / length), float(z / length), float(w / length)};
}

// Of b and -b, which are the same rotation, it takes the one nearer to a.
Quaternion mixed(Quaternion a, double fromA, Quaternion b, double fromB) {
    if (dot(a, b) < 0) fromB = -fromB;
    return unit(a.x * fromA + b.x * fromB, a.y * fromA + b.y * fromB, a.z * fromA + b.z * fromB,
                a.w * fromA + b.w * fromB);
}

Quaternion alongArc(Quaternion a, Quaternion b, double t) {
    const double angle = std::acos(std::min(std::abs(double(dot(a, b))), 1.0));
    if (!(angle > 1e-3)) return mixed(a, 1 - t, b, t); // a straight line is as good
    return mixed(a, std::sin((1 - t) * angle), b, std::sin(t * angle));
}

// Degrees from 0 to below 360. Rounding errors just below a full turn count as 0.
float wrapped(double radians) {
    const double degrees = std::remainder(radians / radian, 360.0);
    return std::abs(degrees) < 1e-4 ? 0.0f : float(degrees < 0 ? degrees + 360 : degrees);
}

} // namespace

Quaternion dividedByLength(Quaternion q) { return unit(q.x, q.y, q.z, q.w); }

Quaternion Quaternion::AngleAxis(float degrees, Vector3 axis) {
    axis = axis.normalized();
    if (axis == Vector3::zero()) return identity();
    const double half = degrees * radian / 2, s = std::sin(half);
    return unit(axis.x * s, axis.y * s, axis.z * s, std::cos(half));
}

Quaternion Quaternion::Euler(Vector3 degrees) {
    return AngleAxis(degrees.y, Vector3::up()) * AngleAxis(degrees.x, Vector3::right()) *
           AngleAxis(degrees.z, Vector3::forward());
}

// The sum and the difference of Y and Z can each be read from the quaternion exactly. Near the poles one of
// them means nothing, and the other one alone gives the rotation.
Vector3 Quaternion::eulerAngles() const {
    const Quaternion q = normalized();
    const double north = std::hypot(q.w + q.x, q.y - q.z), south = std::hypot(q.w - q.x, q.y + q.z);
    double difference = 2 * std::atan2(q.y - q.z, q.w + q.x), sum = 2 * std::atan2(q.y + q.z, q.w - q.x);
    if (south < 1e-6) sum = difference;
    if (north < 1e-6) difference = sum;
    return {wrapped(2 * std::atan2(north, south) - std::numbers::pi / 2), wrapped((sum + difference) / 2),
            wrapped((sum - difference) / 2)};
}

Quaternion Quaternion::FromToRotation(Vector3 from, Vector3 to) {
    if (from.length() <= shortestDirection || to.length() <= shortestDirection) return identity();
    // In double precision: of nearly opposite directions, single precision would lose the axis.
    const double ax = from.x, ay = from.y, az = from.z, bx = to.x, by = to.y, bz = to.z;
    const double lengths = std::sqrt((ax * ax + ay * ay + az * az) * (bx * bx + by * by + bz * bz));
    const double x = ay * bz - az * by, y = az * bx - ax * bz, z = ax * by - ay * bx;
    const double w = lengths + ax * bx + ay * by + az * bz;
    if (std::hypot(x, y, z) + w > 1e-9 * lengths) return unit(x, y, z, w);

    // Opposite: any axis across will do. The most upright one keeps level directions level.
    const Vector3 direction = from.normalized();
    Vector3 side = cross(Vector3::up(), direction);
    if (side.length() < 0.1f) side = cross(Vector3::forward(), direction);
    return AngleAxis(180, cross(direction, side));
}

Quaternion Quaternion::LookRotation(Vector3 forward, Vector3 up) {
    const Quaternion turn = FromToRotation(Vector3::forward(), forward);
    const Vector3 wanted = turn.inverse() * up.normalized();
    if (std::hypot(wanted.x, wanted.y) <= shortestDirection) return turn;
    return turn * AngleAxis(float(std::atan2(-wanted.x, wanted.y) / radian), Vector3::forward());
}

Quaternion Quaternion::Slerp(Quaternion a, Quaternion b, float t) { return alongArc(a, b, clamp01(t)); }

Quaternion Quaternion::Lerp(Quaternion a, Quaternion b, float t) {
    return mixed(a, 1 - clamp01(t), b, clamp01(t));
}

Quaternion Quaternion::RotateTowards(Quaternion from, Quaternion to, float maxDegrees) {
    const float angle = Angle(from, to);
    return angle <= maxDegrees || angle == 0 ? to : alongArc(from, to, maxDegrees / angle);
}

// By the chords: the arc cosine of the dot product can't tell small angles from none.
float Quaternion::Angle(Quaternion a, Quaternion b) {
    const float apart = Vector4{a.x - b.x, a.y - b.y, a.z - b.z, a.w - b.w}.length();
    const float across = Vector4{a.x + b.x, a.y + b.y, a.z + b.z, a.w + b.w}.length();
    return float(4 * std::atan2(std::min(apart, across), std::max(apart, across)) / radian);
}

} // namespace OmbraEngine
