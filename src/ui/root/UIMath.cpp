/*
 * Calculations on indices, angles, colours, rectangles, springs and camera points, without state
 * of their own; AdjustToPixelDensity alone asks the engine, for the screen's density. Packed
 * colours hold red in the top byte, and the hexadecimal functions turn such numbers into digits.
 * ToPixels and ToTextureCoordinates undo each other, including the vertical flip, and
 * snapCoordinates goes through both with rounding in between.
 */
#include "ui/root/UIMath.h"

#include "engine/Engine.h"
#include "engine/Transform.h"
#include "engine/rendering/Camera.h"
#include "util/Numbers.h"
#include "util/math/Segment.h"

#include <fmt/format.h>

#include <algorithm>

using namespace OmbraEngine;

constinit TypeInfo UIMath::Type{describeStatic("UIMath")};

int UIMath::ClampIndex(int index, int count) {
    if (index < 0) return 0;
    // With a count of 0, an index of 0 or more gives -1. Subtracting in floating point can't
    // overflow.
    return index < count ? index : toInteger<int>(count - 1.0);
}

int UIMath::WrapIndex(int index, int count) {
    if (count < 1) return 0;
    // The remainder takes the sign of the index: -1 of 5 gives -1, and adding the count makes it
    // 4.
    return index % count < 0 ? index % count + count : index % count;
}

float UIMath::WrapAngle(float degrees) {
    const float rest = std::fmod(degrees, 360.0f);
    // 270 becomes -90 and -190 becomes 170, while 180 and -180 both stay as they are.
    return std::abs(rest) > 180 ? rest - std::copysign(360.0f, rest) : rest;
}

float UIMath::TurnTowards(float from, float to, float largestStep) {
    // From 350 to 10 the way is 20, so a step of 5 gives 355. The result isn't wrapped: a step of
    // 30 ends at 370.
    return from + moveTowards(0.0f, WrapAngle(to - from), largestStep);
}

// ---- Digits and colours

static constexpr std::u16string_view digits = u"0123456789ABCDEFabcdef";

bool UIMath::isHexadecimalDigit(char16_t character) { return digits.find(character) != digits.npos; }

int UIMath::FromHexadecimalDigit(char16_t character) {
    if (!isHexadecimalDigit(character)) return 15;
    const int place = int(digits.find(character));
    // The lower-case letters start at place 16, so 'a' gives 16 - 6 = 10.
    return place < 16 ? place : place - 6;
}

char16_t UIMath::ToHexadecimalDigit(int value) { return digits[std::size_t(std::clamp(value, 0, 15))]; }

std::string UIMath::hexadecimal(std::int32_t value, int bits) {
    // Always eight digits first, then the leading ones go: 24 bits drop two and leave six. The
    // bits must be a multiple of 4 from 0 to 32.
    return fmt::format("{:08X}", std::uint32_t(value)).substr(std::size_t(32 - bits) / 4);
}

std::string UIMath::ToBinary(std::int32_t value, int bits) {
    std::string text;
    for (int bit = std::clamp(bits, 0, 32) - 1; bit >= 0; --bit) {
        if (bit % 8 == 7 && bit != 31) text += ' ';
        text += value >> bit & 1 ? '1' : '0';
    }
    return text;
}

std::int32_t UIMath::PackColor(Color color) {
    const auto [r, g, b, a] = color.toColor32();
    // A red of 128 or more sets the sign bit, so the number may be negative; its bits are what
    // counts.
    return r << 24 | g << 16 | b << 8 | a;
}

Color UIMath::UnpackColor(std::int32_t packed) {
    const auto byte = [packed](int shift) { return std::uint8_t(packed >> shift); };
    return Color32{byte(24), byte(16), byte(8), byte(0)}.toColor();
}

// ---- Rectangles

Rect UIMath::ToTextureCoordinates(Rect pixels, int width, int height) {
    if (width == 0 || height == 0) return pixels;
    const auto w = float(width), h = float(height);
    // The lower edge in pixels becomes the origin: y 10 and height 20 in a texture of 100 give y
    // 0.7 and height 0.2.
    return {pixels.x / w, 1 - pixels.yMax() / h, pixels.width / w, pixels.height / h};
}

Rect UIMath::ToPixels(Rect coordinates, int width, int height, bool rounds) {
    const auto w = float(width), h = float(height);
    const Rect pixels{coordinates.x * w, (1 - coordinates.yMax()) * h, coordinates.width * w,
                      coordinates.height * h};
    return rounds ? SnapToPixels(pixels) : pixels;
}

Rect UIMath::SnapToPixels(Rect pixels) {
    // Rounds the edges and not the size, so neighbours that share an edge still do. From 0.4 with
    // a width of 1.2 the result runs from 0 to 2.
    const auto rounded = [](Vector2 v) { return Vector2{std::nearbyint(v.x), std::nearbyint(v.y)}; };
    return Rect::fromMinMax(rounded(pixels.min()), rounded(pixels.max()));
}

Rect UIMath::snapCoordinates(Rect coordinates, int width, int height) {
    if (width == 0 || height == 0) return coordinates;
    return ToTextureCoordinates(ToPixels(coordinates, width, height, true), width, height);
}

Vector2 UIMath::OffsetIntoArea(Vector2 min, Vector2 max, Vector2 areaMin, Vector2 areaMax) {
    // The smallest shift that fits: 12 to 18 in an area of 0 to 10 allows -12 to -8 and moves by
    // -8. For 0 to 20 the limits cross, 0 and -10, and their middle, -5, centres it.
    return eachAxis(areaMin - min, areaMax - max, [](float least, float most) {
        return least <= most ? std::clamp(0.0f, least, most) : (least + most) / 2;
    });
}

int UIMath::AdjustToPixelDensity(float height) {
    const float dpi = Engine::current().screen.dpi;
    // Halving, rounding up and doubling makes it even: 17 at 144 dpi is 11.33 and becomes 12.
    // Without a known density the height counts as it is.
    return toInteger<int>(2 * std::ceil((dpi > 0 ? height * 96.0 / dpi : height) / 2));
}

float UIMath::DistanceToRect(const std::vector<Vector2>& corners, Vector2 point) {
    if (corners.size() < 4)
        throw ArgumentException(fmt::format("a rectangle has 4 corners, not {}", corners.size()));
    bool isInside = false; // it is when a ray to the right crosses an odd number of edges
    float nearest = INFINITY;
    for (std::size_t i = 0; i < 4; ++i) {
        const Vector2 a = corners[i], b = corners[(i + 1) % 4];
        // The first test also rules out level edges, for which inverseLerp would have no height to
        // divide by.
        if ((a.y > point.y) != (b.y > point.y) && point.x < lerp(a.x, b.x, inverseLerp(a.y, b.y, point.y)))
            isInside = !isInside;
        nearest = std::min(nearest, distanceToSegment(point, a, b));
    }
    return isInside ? 0 : nearest;
}

float UIMath::distanceOnScreen(const std::vector<Vector3>& corners, Vector2 point, const Camera& camera) {
    std::vector<Vector2> seen;
    for (const Vector3 corner : corners) seen.push_back(camera.WorldToScreenPoint(corner).xy());
    return DistanceToRect(seen, point);
}

// ---- Springs

float UIMath::Spring(float strength, float seconds) { return -std::expm1(-strength * clamp01(seconds)); }

float UIMath::carryTime(float strength, float seconds) {
    // The integral of the decaying velocity, (1 - e^-st) / s: strength 2 over 0.5 seconds gives
    // about 0.316. Without strength that would be 0 / 0, and its limit is the time itself.
    return strength == 0 ? clamp01(seconds) : Spring(strength, seconds) / strength;
}

// ---- Between cameras

Vector3 UIMath::WorldToUIPoint(Vector3 point, const Camera& world, const Camera& ui,
                               const Transform* sibling) {
    const Vector3 seen = ui.ViewportToWorldPoint(world.WorldToViewportPoint(point));
    const Transform* parent = isNull(sibling) ? nullptr : sibling->parent();
    // Without a parent, local and world positions are the same.
    return parent ? parent->InverseTransformPoint(seen) : seen;
}

void UIMath::PlaceAtWorldPoint(Transform& placed, Vector3 point, const Camera& world, const Camera& ui) {
    placed.setLocalPosition(WorldToUIPoint(point, world, ui, &placed));
}
