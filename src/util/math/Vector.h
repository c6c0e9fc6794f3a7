#pragma once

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

struct Vector2 {
    static TypeInfo Type;
    float x = 0, y = 0;

    static constexpr Vector2 zero() { return {}; }
    static constexpr Vector2 one() { return {1, 1}; }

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

    constexpr float lengthSquared() const { return x * x + y * y + z * z + w * w; }
    float length() const { return std::sqrt(lengthSquared()); }
    Vector4 normalized() const;
    std::string ToString() const;
};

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
template <AnyVector V> constexpr bool operator==(V a, V b) { return (a - b).lengthSquared() < 1e-10f; }

template <AnyVector V> V directionOf(V v) {
    const float length = v.length();
    return length > shortestDirection ? v / length : V{};
}
inline Vector2 Vector2::normalized() const { return directionOf(*this); }
inline Vector3 Vector3::normalized() const { return directionOf(*this); }
inline Vector4 Vector4::normalized() const { return directionOf(*this); }

} // namespace OmbraEngine
