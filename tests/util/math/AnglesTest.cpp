/*
 * Turns directions towards up by a table of angles and compares each result, with the stops at
 * both ends and the zero vector.
 */
#include "util/math/Angles.h"

#include <gtest/gtest.h>

using namespace OmbraEngine;

TEST(Angles, ADirectionTurnsTowardsAnotherAndNeverPastIt) {
    // The cosine of 30 degrees: (2, 0, 0) turned by 30 keeps its length and becomes (1.732, 1, 0).
    const float half = std::sqrt(0.75f);
    const struct {
        Vector3 from;
        // Negative degrees turn away from up and stop at its opposite, so -200 ends at (0, -1, 0).
        float degrees;
        Vector3 expected;
    } cases[]{
        {{2, 0, 0}, 30, {2 * half, 1, 0}}, {{0, 0, 1}, -30, {0, -0.5f, half}}, {{1, 0, 0}, 200, {0, 1, 0}},
        {{1, 0, 0}, -200, {0, -1, 0}},     {{0, 1, 0}, 10, {0, 1, 0}},         {{0, -1, 0}, 180, {0, 1, 0}},
        {{0, 0, 0}, 30, {0, 0, 0}},
    };
    for (const auto& [from, degrees, expected] : cases)
        EXPECT_EQ(turnedTowards(from, Vector3::up(), degrees), expected)
            << from.ToString() << " by " << degrees;
}
