#pragma once

#include "util/math/Math.h"

#include <cstdint>
#include <string>
#include <vector>

namespace OmbraEngine {
class Camera;
class Transform;
} // namespace OmbraEngine

// Sums that the scripts' windows need.
class UIMath {
public:
    static TypeInfo Type;

    using Camera = OmbraEngine::Camera;
    using Color = OmbraEngine::Color;
    using Quaternion = OmbraEngine::Quaternion;
    using Rect = OmbraEngine::Rect;
    using Transform = OmbraEngine::Transform;
    using Vector2 = OmbraEngine::Vector2;
    using Vector3 = OmbraEngine::Vector3;

    static float Interpolate(float from, float to, float t) {
        return OmbraEngine::lerpUnclamped(from, to, t);
    }
    static int ClampIndex(int index, int count);
    static int WrapIndex(int index, int count); // 0 without a count
    static float WrapAngle(float degrees);      // into -180 to 180
    static float Fraction(float value) { return value - std::floor(value); }
    static float TurnTowards(float from, float to, float largestStep); // degrees, the shorter way round

    // Digits, in upper case. What is no digit counts as 15.
    static bool isHexadecimalDigit(char16_t character);
    static int FromHexadecimalDigit(char16_t character);
    static char16_t ToHexadecimalDigit(int value);
    static std::string hexadecimal(std::int32_t value, int bits); // the low ones
    static std::string ToBinary(std::int32_t value, int bits); // at most 32, a blank before each lower byte

    static std::int32_t PackColor(Color color); // 0xRRGGBBAA
    static Color UnpackColor(std::int32_t packed);
    static Color UnpackUnsignedColor(std::uint32_t packed) { return UnpackColor(std::int32_t(packed)); }

    // Pixels count from the top of a texture, its coordinates from the bottom.
    static Rect ToTextureCoordinates(Rect pixels, int width, int height);
    static Rect ToPixels(Rect coordinates, int width, int height, bool rounds);
    static Rect SnapToPixels(Rect pixels);
    static Rect snapCoordinates(Rect coordinates, int width, int height);
    static Vector2 OffsetIntoArea(Vector2 min, Vector2 max, Vector2 areaMin,
                                  Vector2 areaMax); // too large: centred
    static int AdjustToPixelDensity(float height);  // an even number

    // Springs. A step counts a second at most.
    static float Spring(float strength, float seconds); // the part of the way that it covers
    template <class V> static V springTo(V from, V to, float strength, float seconds) {
        if constexpr (std::same_as<V, Quaternion>)
            return seconds == 0 ? from : Quaternion::Slerp(from, to, Spring(strength, seconds));
        else
            return OmbraEngine::lerpUnclamped(from, to, Spring(strength, seconds));
    }
    template <class V> static V SpringDamp(V& velocity, float strength, float seconds) { // gives the way
        const V way = velocity * carryTime(strength, seconds);
        velocity *= 1 - Spring(strength, seconds);
        return way;
    }

    // To the first four corners, in the order of their edges; 0 inside.
    static float DistanceToRect(const std::vector<Vector2>& corners, Vector2 point);
    static float distanceOnScreen(const std::vector<Vector3>& corners, Vector2 point, const Camera& camera);

    // Where the one camera sees what the other sees at a point, in the space of a transform's parent.
    static Vector3 WorldToUIPoint(Vector3 point, const Camera& world, const Camera& ui,
                                  const Transform* sibling);
    static void PlaceAtWorldPoint(Transform& placed, Vector3 point, const Camera& world, const Camera& ui);

private:
    static float carryTime(float strength, float seconds); // in which the undamped velocity goes as far
};
