/*
 * Checks the easing curves in two ways: a sweep over the whole enumeration for end values and
 * continuity, then known values at a quarter of the time.
 */
#include "world/tween/EaseType.h"

#include <gtest/gtest.h>

namespace {

TEST(EaseType, EachCurveComesToItsEndsWithoutAJump) {
    // The sweep relies on punch being the last enumerator and the values running from 0 without
    // gaps.
    for (int i = 0; i <= int(EaseType::punch); ++i) {
        const auto curve = EaseType(i);
        EXPECT_EQ(ease(curve, 0), 0) << i;
        EXPECT_EQ(ease(curve, 1), curve == EaseType::punch ? 0 : 1) << i;
        // The tolerance leaves room for steep ends: easeInCirc rises by about 0.0141 in its last
        // step.
        for (int step = 0; step < 10000; ++step)
            ASSERT_NEAR(ease(curve, float(step) / 10000), ease(curve, float(step + 1) / 10000), 0.02)
                << i << " at " << step;
    }
}

TEST(EaseType, TheCurvesAreTheUsualOnes) {
    using enum EaseType;
    // An in-out curve is a half-size copy of its in curve here: easeInOutQuart gives 0.5 to the
    // fourth, halved, or 0.03125.
    const std::pair<EaseType, float> atAQuarter[]{
        {easeInQuad, 0.0625f},       {easeOutCubic, 0.578125f}, {easeInOutQuart, 0.03125f},
        {easeInQuint, 0.000977f},    {easeOutSine, 0.382683f},  {easeInOutExpo, 0.015625f},
        {easeInCirc, 0.031754f},     {easeInBack, -0.064137f},  {easeOutBack, 0.81741f},
        {easeInOutBack, -0.099682f}, {bounce, 0.472656f},       {elastic, 0.911612f},
    };
    for (const auto& [curve, share] : atAQuarter) EXPECT_NEAR(ease(curve, 0.25f), share, 1e-5) << int(curve);
    EXPECT_GT(ease(punch, 0.08f), 0.5f);
}

} // namespace
