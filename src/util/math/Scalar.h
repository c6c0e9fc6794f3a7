#pragma once

#include <cmath>
#include <numbers>

// Small sums with plain numbers. Those that take any V also serve vectors and colours.
namespace OmbraEngine {

constexpr float toRadians(float degrees) { return float(degrees * (std::numbers::pi / 180)); }
constexpr float toDegrees(float radians) { return float(radians * (180 / std::numbers::pi)); }

constexpr float clamp01(float value) { return value > 0 ? (value < 1 ? value : 1) : 0; } // NaN gives 0

// Equal but for the errors of rounding.
inline bool approximately(float a, float b) {
    return a == b || std::abs(a - b) < 1e-6f * std::fmax(std::abs(a), std::abs(b));
}

// From a at 0 to b at 1, both met exactly. Unlike std::lerp it holds t within these.
template <class V> constexpr V lerpUnclamped(V a, V b, float t) { return t == 1 ? b : a + (b - a) * t; }
constexpr float lerp(float a, float b, float t) { return lerpUnclamped(a, b, clamp01(t)); }

// The t, from 0 to 1, at which lerp comes to the value. 0 when a is b.
constexpr float inverseLerp(float a, float b, float value) {
    return a == b ? 0 : clamp01((value - a) / (b - a));
}

inline float moveTowards(float current, float target, float maxStep) {
    if (std::abs(target - current) <= maxStep) return target;
    return target > current ? current + maxStep : current - maxStep;
}

// From 0 to below length, over and over; also below 0. What has no such place gives 0.
inline float repeat(float value, float length) {
    float rest = std::fmod(value, length);
    if (rest < 0) rest += length;
    return rest >= 0 && rest < length ? rest : 0;
}

// From 0 to length and back, over and over.
inline float pingPong(float value, float length) {
    const float rest = repeat(value, 2 * length);
    return rest > length ? 2 * length - rest : rest;
}

// One step of a critically damped spring, which has come most of the way after smoothTime.
template <class V> V smoothDamp(V current, V target, V& velocity, float smoothTime, float deltaTime) {
    const float rate = 2 / std::fmax(smoothTime, 1e-4f), decay = std::exp(-rate * deltaTime);
    const V offset = current - target, drift = (velocity + offset * rate) * deltaTime;
    velocity = (velocity - drift * rate) * decay;
    return target + (offset + drift) * decay;
}

} // namespace OmbraEngine
