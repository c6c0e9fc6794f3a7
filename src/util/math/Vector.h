/*
 * Vectors are plain bundles of floats here, and the functions around them take them by value and
 * hand back new ones; only the compound assignments change an argument. The basic operators are
 * spelled out for each size, and what rests on them, from negation to moveTowards(), is one
 * template for the three. normalized() goes through directionOf(), while scaled(), minimum() and
 * maximum() go through eachAxis().
 */
#pragma once

#include "util/math/Scalar.h"

#include <cmath>
#include <concepts>
#include <string>

class TypeInfo;

// Vectors of 2, 3 and 4 components.
//
// Equal means nearly equal: less than 1e-5 apart. To learn whether a value was changed at all, compare
// members. A vector of length 1e-5 or less has no direction: normalized() makes it zero.
namespace OmbraEngine {

inline constexpr float shortestDirection = 1e-5f;

// Named ahead because withZ() and withW() return the next larger vector; their bodies wait further
// down until that one is complete.
struct Vector3;
struct Vector4;

struct Vector2 {
    static TypeInfo Type;
    float x = 0, y = 0;

    static constexpr Vector2 zero() { return {}; }
    static constexpr Vector2 one() { return {1, 1}; }
    static constexpr Vector2 right() { return {1, 0}; }
    static constexpr Vector2 up() { return {0, 1}; }

    // Any axis but 0 means y: an index out of range isn't reported, it lands on the last
    // component.
    constexpr float& operator[](int axis) { return axis == 0 ? x : y; }
    constexpr float operator[](int axis) const { return axis == 0 ? x : y; }
    constexpr Vector3 withZ(float z = 0) const;

    constexpr float lengthSquared() const { return x * x + y * y; }
    float length() const { return std::sqrt(lengthSquared()); }
    Vector2 normalized() const;
    std::string ToString() const;
};

struct Vector3 {
    static TypeInfo Type;
    float x = 0, y = 0, z = 0;

    static constexpr Vector3 zero() { return {}; }
    static constexpr Vector3 one() { return {1, 1, 1}; }
    static constexpr Vector3 right() { return {1, 0, 0}; }
    static constexpr Vector3 up() { return {0, 1, 0}; }
    static constexpr Vector3 forward() { return {0, 0, 1}; }

    constexpr float& operator[](int axis) { return axis == 0 ? x : axis == 1 ? y : z; }
    constexpr float operator[](int axis) const { return axis == 0 ? x : axis == 1 ? y : z; }
    constexpr Vector2 xy() const { return {x, y}; }
    constexpr Vector4 withW(float w) const;

    constexpr float lengthSquared() const { return x * x + y * y + z * z; }
    float length() const { return std::sqrt(lengthSquared()); }
    Vector3 normalized() const;
    std::string ToString() const;
};

struct Vector4 {
    static TypeInfo Type;
    float x = 0, y = 0, z = 0, w = 0;

    static constexpr Vector4 zero() { return {}; }
    static constexpr Vector4 one() { return {1, 1, 1, 1}; }

    constexpr float& operator[](int axis) { return axis == 0 ? x : axis == 1 ? y : axis == 2 ? z : w; }
    constexpr float operator[](int axis) const { return axis == 0 ? x : axis == 1 ? y : axis == 2 ? z : w; }
    constexpr Vector3 xyz() const { return {x, y, z}; }

    constexpr float lengthSquared() const { return x * x + y * y + z * z + w * w; }
    float length() const { return std::sqrt(lengthSquared()); }
    Vector4 normalized() const;
    std::string ToString() const;
};

constexpr Vector3 Vector2::withZ(float z) const { return {x, y, z}; }
constexpr Vector4 Vector3::withW(float w) const { return {x, y, z, w}; }

constexpr Vector2 operator+(Vector2 a, Vector2 b) { return {a.x + b.x, a.y + b.y}; }
constexpr Vector2 operator-(Vector2 a, Vector2 b) { return {a.x - b.x, a.y - b.y}; }
constexpr Vector2 operator*(Vector2 v, float s) { return {v.x * s, v.y * s}; }
constexpr Vector2 operator/(Vector2 v, float s) { return {v.x / s, v.y / s}; }
constexpr float dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }

constexpr Vector3 operator+(Vector3 a, Vector3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
constexpr Vector3 operator-(Vector3 a, Vector3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
constexpr Vector3 operator*(Vector3 v, float s) { return {v.x * s, v.y * s, v.z * s}; }
constexpr Vector3 operator/(Vector3 v, float s) { return {v.x / s, v.y / s, v.z / s}; }
constexpr float dot(Vector3 a, Vector3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
// The order counts: right() with up() gives z = 1 * 1 - 0 * 0 = 1, which is forward(), and up()
// with right() gives its opposite.
constexpr Vector3 cross(Vector3 a, Vector3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

constexpr Vector4 operator+(Vector4 a, Vector4 b) { return {a.x + b.x, a.y + b.y, a.z + b.z, a.w + b.w}; }
constexpr Vector4 operator-(Vector4 a, Vector4 b) { return {a.x - b.x, a.y - b.y, a.z - b.z, a.w - b.w}; }
constexpr Vector4 operator*(Vector4 v, float s) { return {v.x * s, v.y * s, v.z * s, v.w * s}; }
constexpr Vector4 operator/(Vector4 v, float s) { return {v.x / s, v.y / s, v.z / s, v.w / s}; }
constexpr float dot(Vector4 a, Vector4 b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }

template <class T>
concept AnyVector = std::same_as<T, Vector2> || std::same_as<T, Vector3> || std::same_as<T, Vector4>;

template <AnyVector V> constexpr V operator-(V v) { return v * -1.0f; }
template <AnyVector V> constexpr V operator*(float s, V v) { return v * s; }
template <AnyVector V> constexpr V& operator+=(V& a, V b) { return a = a + b; }
template <AnyVector V> constexpr V& operator-=(V& a, V b) { return a = a - b; }
template <AnyVector V> constexpr V& operator*=(V& v, float s) { return v = v * s; }
template <AnyVector V> constexpr V& operator/=(V& v, float s) { return v = v / s; }
// Comparing squares spares the root: 1e-10 is 1e-5 squared. Being equal doesn't carry over: 0
// equals 8e-6, and that equals 1.6e-5, but 0 doesn't equal 1.6e-5. A vector with a NaN in it
// equals nothing, not even itself.
template <AnyVector V> constexpr bool operator==(V a, V b) { return (a - b).lengthSquared() < 1e-10f; }

template <AnyVector V> V directionOf(V v) {
    const float length = v.length();
    // A NaN length fails this comparison too, so it gives zero and not a vector of NaN.
    return length > shortestDirection ? v / length : V{};
}
inline Vector2 Vector2::normalized() const { return directionOf(*this); }
inline Vector3 Vector3::normalized() const { return directionOf(*this); }
inline Vector4 Vector4::normalized() const { return directionOf(*this); }

// ---- Axis by axis

template <AnyVector V, class Combine> constexpr V eachAxis(V a, V b, Combine combine) {
    a.x = combine(a.x, b.x);
    a.y = combine(a.y, b.y);
    // Vector2 has no z and Vector3 no w. A plain if wouldn't compile for them; this one drops the
    // line.
    if constexpr (requires { a.z; }) a.z = combine(a.z, b.z);
    if constexpr (requires { a.w; }) a.w = combine(a.w, b.w);
    return a;
}

template <AnyVector V> constexpr V scaled(V a, V b) {
    return eachAxis(a, b, [](float p, float q) { return p * q; });
}
// When either number is NaN the comparison is false and p stays: a NaN in b is passed over, one in
// a remains. maximum() does the same.
template <AnyVector V> constexpr V minimum(V a, V b) {
    return eachAxis(a, b, [](float p, float q) { return q < p ? q : p; });
}
template <AnyVector V> constexpr V maximum(V a, V b) {
    return eachAxis(a, b, [](float p, float q) { return q > p ? q : p; });
}
template <AnyVector V> constexpr V absolute(V v) { return maximum(v, -v); }
// A NaN component fails as well. Large finite ones pass, since each product is 0, while
// lengthSquared() would overflow to infinity for 1e20.
template <AnyVector V> constexpr bool isFinite(V v) { return dot(v, V{}) == 0; } // infinity times 0 is NaN

// ---- From one to another

template <AnyVector V> constexpr V lerp(V a, V b, float t) { return lerpUnclamped(a, b, clamp01(t)); }
template <AnyVector V> float distanceBetween(V a, V b) { return (a - b).length(); }

template <AnyVector V> V moveTowards(V current, V target, float maxStep) {
    const float way = distanceBetween(current, target);
    // A step that reaches the target returns it exactly, without overshooting. From (0, 0) to (3,
    // 4) with a step of 1 the way is 5, and a fifth of the difference leads to (0.6, 0.8). A
    // negative step leads away from the target; the test for 0 keeps it from dividing by zero.
    return way <= maxStep || way == 0 ? target : current + (target - current) * (maxStep / way);
}

// In degrees, 0 to 180. It is 0 when one of them has no direction.
template <AnyVector V> float angleBetween(V a, V b) {
    // Has to come before normalizing: a zero vector against a unit one would give the lengths 1
    // and 1 below, and so 90 degrees.
    if (a.length() <= shortestDirection || b.length() <= shortestDirection) return 0;
    a = a.normalized(), b = b.normalized();
    // right() and up() give the square root of 2 twice, so atan2 yields 45 degrees, doubled 90.
    // Opposite vectors give 2 and 0, which makes 180. Unlike the arc cosine of a dot product, this
    // stays accurate near 0 and 180.
    return toDegrees(2 * std::atan2((a - b).length(), (a + b).length()));
}

} // namespace OmbraEngine
