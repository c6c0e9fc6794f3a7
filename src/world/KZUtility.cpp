/*
 * Packs directions into small integers, and moves values, angles and directions smoothly over
 * time. Directions are handled as two angles, so that blending them comes down to blending
 * numbers; the eased variants all rest on SmoothMove.
 */
#include "world/KZUtility.h"

#include "util/Clock.h"
#include "util/Numbers.h"
#include "util/math/Angles.h"
#include "util/object/TypeInfo.h"

using namespace OmbraEngine;

constinit TypeInfo KZUtility::Type{describeStatic("KZUtility")};

namespace {

// A direction as two angles in degrees: from +x towards +z, and down from +y.
struct Angles {
    float azimuth, polar;

    static Angles of(Vector3 v) {
        return {toDegrees(std::atan2(v.z, v.x)), toDegrees(std::atan2(std::hypot(v.x, v.z), v.y))};
    }
    Vector3 direction() const {
        const float around = toRadians(azimuth), down = toRadians(polar);
        return {std::sin(down) * std::cos(around), std::cos(down), std::sin(down) * std::sin(around)};
    }
};

// How many steps make a full turn: 256 for a byte, where code 64 is 90 degrees, and 65536 for two.
template <class Code> constexpr int stepsOf = 1 << 8 * sizeof(Code);
template <class Code> float degreesOf(Code code) { return code * (360.0f / stepsOf<Code>); }

template <class Code> Code compress(float x, float z) {
    // Near the z axis the code is set directly to a quarter or three quarters of a turn, 64 or 192
    // in a byte. A vector of zero length gets the latter.
    if (std::abs(x) < 1e-5f) return Code((z > 0 ? 1 : 3) * stepsOf<Code> / 4);
    return toInteger<Code>(toDegrees(std::atan2(z, x)) * (stepsOf<Code> / 360.0f));
}

Vector3 horizontal(float degrees) { return {std::cos(toRadians(degrees)), 0, std::sin(toRadians(degrees))}; }

// A vector without length has no angles, so the other one is the result. Otherwise the angles make
// a unit vector, whatever the lengths were.
template <class Between> Vector3 turned(Vector3 a, Vector3 b, Between between) {
    if (a.lengthSquared() == 0) return b.normalized();
    if (b.lengthSquared() == 0) return a.normalized();
    return between(Angles::of(a), Angles::of(b)).direction();
}

} // namespace

std::uint16_t KZUtility::CompressDirH2(float x, float z) { return compress<std::uint16_t>(x, z); }
std::uint8_t KZUtility::CompressDirH(float x, float z) { return compress<std::uint8_t>(x, z); }
Vector3 KZUtility::DecompressDirH2(std::uint16_t nDir) { return horizontal(degreesOf(nDir)); }
Vector3 KZUtility::DecompressDirH(std::uint8_t byDir) { return horizontal(degreesOf(byDir)); }

Vector3 KZUtility::DecompressDir(std::uint16_t dir0, std::uint16_t dir1) {
    return Angles{degreesOf(dir0), degreesOf(dir1)}.direction();
}

// In 256ths: 1.5 reaches toInteger as 384.5. Sixteen bits hold values from -128 to just under 128.
std::int16_t KZUtility::FLOATTOFIX8(float x) { return toInteger<std::int16_t>(x * 256 + 0.5f); }

Vector3 KZUtility::DirH(Vector3 vFrom, Vector3 vTo, Vector3 vDef) {
    const Vector3 direction = DistH(vFrom, vTo).normalized();
    return direction == Vector3::zero() ? vDef : direction;
}

double KZUtility::GetTime() {
    const auto now = Clock::system().monotonicNow().time_since_epoch();
    return double(std::chrono::floor<std::chrono::milliseconds>(now).count()) / 1000;
}

// Runs at the speed that would take totalTime, then slows evenly to a stop within decelerateTime,
// so it ends later than totalTime. deltaTime counts from the start of the movement. From 0 to 10
// with both times 2 it lasts 3: it is at 5 after 1, at 8.75 after 2 and at 10 after 3.
float KZUtility::SmoothMove(float from, float to, float deltaTime, float totalTime, float decelerateTime) {
    // If braking takes up the whole way, the movement starts in the middle of it, slower than full
    // speed. With totalTime 1 and decelerateTime 8 it lasts 4.
    const float duration = decelerateTime / 2 < totalTime ? totalTime + decelerateTime / 2
                                                          : std::sqrt(2 * totalTime * decelerateTime);
    const float remaining = duration - deltaTime;
    if (remaining > decelerateTime) return lerp(from, to, deltaTime / totalTime);
    // Also ends movements whose totalTime is 0, before anything is divided by it.
    if (!(remaining > 0)) return to;
    return to - (to - from) / totalTime / decelerateTime * 0.5f * remaining * remaining;
}

float KZUtility::SmoothTurn(float fromAngle, float toAngle, float deltaTime, float totalTime,
                            float decelerateTime) {
    // The start is moved to lie next to toAngle: where the difference from 350 to 10 is 20, it
    // runs from -10 to 10 and not back through 180.
    return SmoothMove(toAngle - deltaAngle(fromAngle, toAngle), toAngle, deltaTime, totalTime,
                      decelerateTime);
}

Vector3 KZUtility::LerpDir(Vector3 a, Vector3 b, float t) {
    return turned(a, b, [&](Angles from, Angles to) {
        // Only the azimuth goes round in a circle; the polar angle stays between 0 and 180 and can
        // be blended plainly.
        return Angles{lerpAngle(from.azimuth, to.azimuth, t), lerp(from.polar, to.polar, t)};
    });
}

Vector3 KZUtility::SmoothLerpDir(Vector3 a, Vector3 b, float deltaTime, float totalTime,
                                 float decelerateTime) {
    return turned(a, b, [&](Angles from, Angles to) {
        // Both angles get the same times, so they arrive together.
        return Angles{SmoothTurn(from.azimuth, to.azimuth, deltaTime, totalTime, decelerateTime),
                      SmoothMove(from.polar, to.polar, deltaTime, totalTime, decelerateTime)};
    });
}
