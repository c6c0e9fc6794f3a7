/*
 * Computes the easing curves. The order of the enum is part of the arithmetic: a curve's number
 * modulo 3 tells whether it eases in, out or both, and the rest names the family. linear, spring
 * and bounce fill one group of three, which keeps easeInBack at a multiple of 3.
 */
#include "world/tween/EaseType.h"

#include <cmath>
#include <numbers>

namespace {

constexpr float halfTurn = std::numbers::pi_v<float>;
constexpr float usualOvershoot = 1.70158f;

// Most curves come in threes, which follow from the one that eases in.
float easeIn(EaseType first, float t, float overshoot) {
    using enum EaseType;
    switch (first) {
    case easeInSine:
        return 1 - std::cos(t * halfTurn / 2);
    case easeInExpo:
        return std::exp2(10 * (t - 1));
    case easeInCirc:
        return 1 - std::sqrt(1 - t * t);
    case easeInBack:
        return t * t * ((overshoot + 1) * t - overshoot);
    default:
        // Quad, number 0, gets the power 2; Quint, number 9, gets 2 + 9 / 3 = 5.
        return std::pow(t, float(2 + int(first) / 3));
    }
}

// A fall, and three hops that each reach a quarter as high as the one before.
float bounced(float t) {
    // The pieces meet at 1: at x = 1 the first hop gives 0.25 + 0.75.
    const float x = t * 2.75f;
    const auto hop = [x](float middle, float height) { return (x - middle) * (x - middle) + 1 - height; };
    return x < 1      ? x * x
           : x < 2    ? hop(1.5f, 1.0f / 4)
           : x < 2.5f ? hop(2.25f, 1.0f / 16)
                      : hop(2.625f, 1.0f / 64);
}

} // namespace

float ease(EaseType curve, float t) {
    using enum EaseType;
    // The ends are set by hand, as some formulas miss them: Expo gives 2^-10 at 0.
    if (t <= 0) return 0;
    if (t >= 1) return curve == punch ? 0 : 1;
    const float fading = (1 - t) * (1 - t);
    switch (curve) {
    case linear:
        return t;
    case spring:
        return 1 - fading * std::cos(3.5f * halfTurn * t);
    case bounce:
        return bounced(t);
    case elastic:
        return 1 - std::exp2(-10 * t) * std::cos(2 * halfTurn * t / 0.3f);
    case punch:
        return fading * std::sin(6 * halfTurn * t);
    default:
        break;
    }
    // easeInOutCubic is 5, so its place is 2 and its family starts at 3.
    const int place = int(curve) % 3;
    const auto first = EaseType(int(curve) - place);
    if (place == 0) return easeIn(first, t, usualOvershoot);
    if (place == 1) return 1 - easeIn(first, 1 - t, usualOvershoot);
    // The second half mirrors the first: Cubic at 0.75 takes 0.5 cubed / 2 = 0.0625, and gives
    // 0.9375.
    const float half = easeIn(first, 2 * std::fmin(t, 1 - t), usualOvershoot * 1.525f) / 2;
    return t < 0.5f ? half : 1 - half;
}
