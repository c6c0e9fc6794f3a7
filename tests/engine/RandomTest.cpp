/*
 * Draws from a seeded generator and checks the bounds, the spread and the repeatability of what
 * comes out.
 */
#include "engine/Random.h"

#include "engine/Engine.h"

#include <gtest/gtest.h>

#include <set>

namespace OmbraEngine {
namespace {

TEST(Random, KeepsToItsRangesAndRepeatsItselfFromASeed) {
    Engine engine;
    Random::InitState(7);
    const Vector3 first = Random::insideUnitSphere();
    std::set<int> upwards, downwards;
    Vector3 sum;
    for (int i = 0; i < 1000; ++i) {
        // The first bound is included and the second is not, whichever is larger: (2, 5) gives 2
        // to 4, (5, 2) gives 3 to 5.
        upwards.insert(Random::Range(2, 5));
        downwards.insert(Random::Range(5, 2));
        EXPECT_NEAR(Random::Range(3.0f, -1.0f), 1, 2);
        const Vector3 point = Random::insideUnitSphere();
        EXPECT_LE(point.length(), 1);
        sum += point;
    }
    EXPECT_EQ(upwards, (std::set{2, 3, 4}));
    EXPECT_EQ(downwards, (std::set{3, 4, 5}));
    // Points spread evenly around the centre nearly cancel out; 100 allows a mean offset of 0.1
    // over the 1000 points.
    EXPECT_LT(sum.length(), 100);
    EXPECT_EQ(Random::Range(4, 4), 4);
    Random::InitState(7);
    // Equal only because both points are the first draw after seeding.
    EXPECT_EQ(Random::insideUnitSphere(), first);
}

} // namespace
} // namespace OmbraEngine
