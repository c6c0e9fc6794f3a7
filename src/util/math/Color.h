/*
 * Keeps a colour either as four floats for calculation or as four bytes for compact storage.
 * Arithmetic is done on the floats without any limit, so sums may leave the range of 0 to 1;
 * toColor32 brings them back into it when it rounds to bytes.
 */
#pragma once

#include "util/math/Scalar.h"

#include <cstdint>
#include <string>

class TypeInfo;

namespace OmbraEngine {

// Declared ahead because Color returns it. The body of toColor32 has to wait until Color32 is
// complete.
struct Color32;

// Red, green, blue and opacity, each 0 to 1. Nothing holds them within that.
struct Color {
    static TypeInfo Type;
    float r = 0, g = 0, b = 0, a = 0;

    static constexpr Color transparent() { return {}; }
    static constexpr Color black() { return {0, 0, 0, 1}; }
    static constexpr Color gray() { return {0.5f, 0.5f, 0.5f, 1}; }
    static constexpr Color white() { return {1, 1, 1, 1}; }
    static constexpr Color red() { return {1, 0, 0, 1}; }
    static constexpr Color green() { return {0, 1, 0, 1}; }
    static constexpr Color blue() { return {0, 0, 1, 1}; }
    static constexpr Color cyan() { return {0, 1, 1, 1}; }
    static constexpr Color magenta() { return {1, 0, 1, 1}; }
    // Slightly warmer than pure yellow: 255, 235, 4 in bytes.
    static constexpr Color yellow() { return {1, 235 / 255.0f, 4 / 255.0f, 1}; }
    static Color ColorFromInt(std::uint32_t argb); // 0xAARRGGBB

    constexpr Color withAlpha(float alpha) const { return {r, g, b, alpha}; }
    Color gamma() const;  // from linear light to sRGB; the opacity stays
    Color linear() const; // and back
    // The weights add up to 1, so white gives 1. The opacity plays no part.
    constexpr float grayscale() const { return 0.299f * r + 0.587f * g + 0.114f * b; }
    constexpr Color32 toColor32() const; // the nearest one

    bool operator==(const Color&) const = default;
    std::string ToString() const;
};

// The same in a byte each.
struct Color32 {
    static TypeInfo Type;
    std::uint8_t r = 0, g = 0, b = 0, a = 0;

    constexpr Color toColor() const { return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f}; }

    bool operator==(const Color32&) const = default;
    std::string ToString() const;
};

constexpr Color32 Color::toColor32() const {
    // Clamping comes first, since converting a float beyond the range of a byte is undefined.
    // Adding a half makes the cut round to the nearest: 0.5 becomes 127.5 + 0.5 = 128.
    const auto byte = [](float channel) { return static_cast<std::uint8_t>(clamp01(channel) * 255 + 0.5f); };
    return {byte(r), byte(g), byte(b), byte(a)};
}

// Channel by channel, the opacity too.
constexpr Color operator+(Color p, Color q) { return {p.r + q.r, p.g + q.g, p.b + q.b, p.a + q.a}; }
constexpr Color operator-(Color p, Color q) { return {p.r - q.r, p.g - q.g, p.b - q.b, p.a - q.a}; }
constexpr Color operator*(Color p, Color q) { return {p.r * q.r, p.g * q.g, p.b * q.b, p.a * q.a}; }
// This scales the opacity as well; withAlpha can put the old one back.
constexpr Color operator*(Color c, float s) { return {c.r * s, c.g * s, c.b * s, c.a * s}; }
constexpr Color operator/(Color c, float s) { return {c.r / s, c.g / s, c.b / s, c.a / s}; }
constexpr Color lerp(Color from, Color to, float t) { return lerpUnclamped(from, to, clamp01(t)); }

} // namespace OmbraEngine
