#pragma once

#include "util/math/Vector.h"

namespace OmbraEngine {

// A rotation as a quaternion. All that are made here have a length of 1 but for rounding, and a node makes it
// so of what it is given. Angles are in degrees.
//
// The frame is left-handed: +X right, +Y up, +Z forward. A positive angle turns clockwise for somebody who
// looks from the tip of the axis towards the origin: AngleAxis(90, Vector3::up()) takes +Z to +X. Euler
// angles turn about Z first, then about X, then about Y, each time about the fixed axes.
struct Quaternion {
    static TypeInfo Type;
    float x = 0, y = 0, z = 0, w = 0;

    static constexpr Quaternion identity() { return {0, 0, 0, 1}; }
    static Quaternion AngleAxis(float degrees, Vector3 axis);
    static Quaternion Euler(Vector3 degrees);
    static Quaternion Euler(float x, float y, float z) { return Euler(Vector3{x, y, z}); }

    // Takes +Z to forward and +Y as close to up as it can get. Where up says nothing, it turns the shortest
    // way.
    static Quaternion LookRotation(Vector3 forward, Vector3 up = Vector3::up());
    static Quaternion FromToRotation(Vector3 from, Vector3 to); // the shortest way

    static Quaternion Slerp(Quaternion a, Quaternion b, float t); // t is held within 0 to 1
    static Quaternion Lerp(Quaternion a, Quaternion b, float t);  // the same way, at an uneven pace
    static Quaternion RotateTowards(Quaternion from, Quaternion to, float maxDegrees); // below 0: away
    static float Angle(Quaternion a, Quaternion b);                                    // 0 to 180

    Vector3 eulerAngles() const; // each from 0 to below 360; when X is 90 or 270, Z is 0
    constexpr Quaternion inverse() const { return {-x, -y, -z, w}; }
    [[gnu::always_inline]] Quaternion normalized() const; // all zeros become the identity

    bool operator==(const Quaternion&) const = default;
    std::string ToString() const;
};

constexpr float dot(Quaternion a, Quaternion b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }

Quaternion dividedByLength(Quaternion q);

// Most rotations have a length of 1 but for rounding, and pass unchanged, so that who sets one reads the very
// same back: those of Euler are up to 3.2 * 2^-23 off. Inline, because each animated bone asks for it five
// times a frame.
inline Quaternion Quaternion::normalized() const {
    const double squared = double(x) * x + double(y) * y + double(z) * z + double(w) * w;
    return std::abs(squared - 1) < 0x1p-21 ? *this : dividedByLength(*this);
}

constexpr bool isFinite(Quaternion q) { return dot(q, Quaternion{}) == 0; }

// Turns by b first, then by a.
constexpr Quaternion operator*(Quaternion a, Quaternion b) {
    return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
            a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}

constexpr Vector3 operator*(Quaternion q, Vector3 v) {
    const Vector3 axis{q.x, q.y, q.z};
    const Vector3 t = 2.0f * cross(axis, v);
    return v + q.w * t + cross(axis, t);
}

} // namespace OmbraEngine
