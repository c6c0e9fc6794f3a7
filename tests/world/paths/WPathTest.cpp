/*
 * Covers paths from the raw curve up to a traveller moving along them. Curve points are checked
 * directly. The fixture then builds paths out of child nodes, whose point components supply times,
 * speeds and fields of view, and PathProgress walks them frame by frame. A path keeps what it read
 * from its children, so tests that edit points afterwards call InitPathPoints before looking at
 * the result.
 */
#include "world/paths/WPath.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "world/paths/PathCurve.h"
#include "world/paths/PathProgress.h"
#include "world/paths/WPathPoint.h"

#include <gtest/gtest.h>

using namespace OmbraEngine;
using namespace WDE;

namespace {

// Each segment gets an equal share of t, so 0.25 on the corner is halfway along its first side.
// Knots grow with the square root of length: in the uneven path they are 1 and 3, which keeps the
// swing at -0.09375 where equal knots would give -0.5625. Beyond its ends the line goes on
// straight, and equal first and last points close the curve.
TEST(PathCurve, AtItsEndsBeyondThemAndClosed) {
    const std::vector<Vector3> line{{0, 0, 0}, {4, 0, 0}}, corner{{0, 0, 0}, {4, 0, 0}, {4, 0, 4}},
        uneven{{0, 0, 0}, {1, 0, 0}, {1, 9, 0}}, still{{1, 2, 3}, {1, 2, 3}},
        square{{0, 0, 0}, {4, 0, 0}, {4, 0, 4}, {0, 0, 4}, {0, 0, 0}};
    const struct {
        const char* what;
        const std::vector<Vector3>& points;
        float t;
        Vector3 expected;
    } cases[]{
        {"the start", corner, 0, {0, 0, 0}},
        {"a point on the way", corner, 0.5f, {4, 0, 0}},
        {"the end", corner, 1, {4, 0, 4}},
        {"it swings out before a corner", corner, 0.25f, {2.25f, 0, -0.25f}},
        {"long segments get longer knots", uneven, 0.25f, {0.53125f, -0.09375f, 0}},
        {"before the start", line, -0.5f, {-2, 0, 0}},
        {"far before it", line, -3, {-12, 0, 0}},
        {"after the end", line, 1.05f, {4.2f, 0, 0}},
        {"closed, the first side", square, 0.125f, {2, 0, -0.5f}},
        {"closed, the last side", square, 0.875f, {-0.5f, 0, 2}},
        {"no way at all", still, 0.3f, {1, 2, 3}},
    };
    for (const auto& [what, points, t, expected] : cases)
        EXPECT_LT(distanceBetween(pointOnPath(points, t), expected), 1e-4f)
            << what << ": " << pointOnPath(points, t).ToString();
    // A single point makes no segment, so it is rejected rather than returned.
    EXPECT_THROW(pointOnPath(std::span(line).first(1), 0), ArgumentException);
}

class WPathTest : public testing::Test {
protected:
    // Points one apart along x, which are reached after these times.
    static WPath& pathWith(const std::vector<float>& times) {
        // The path component goes on last, when its children are in place. The first child has no
        // time of its own, so n times make n + 1 points.
        SceneNode* node = SceneNode::Create();
        SceneNode::Create({}, node->transform()); // it gets the default point
        for (const float time : times) {
            SceneNode* point = SceneNode::Create({}, node->transform());
            point->transform()->setPosition({float(point->transform()->GetSiblingIndex()), 0, 0});
            point->AddComponent<WPathPoint>()->mTime = time;
        }
        return *node->AddComponent<WPath>();
    }

    static float secondsAlong(const WPath& path, bool forward) {
        PathProgress progress;
        progress.begin(forward);
        int frames = 0;
        // UpdateSpeed must come before each advance, as it also reports the arrival. The cap
        // equals 1000 seconds, well above the slowest case of 400.
        for (; progress.UpdateSpeed(path) && frames < 100'000; ++frames) progress.advance(0.01f);
        EXPECT_EQ(progress.fraction(), forward ? 1 : 0);
        return float(frames) * 0.01f;
    }

    Engine engine;
};

// Entries hold fraction and speed in x and y, where speed is a segment's share over its time:
// 0.325 / 2 = 0.1625. Two entries at one fraction are a sudden change. Child 1 spreads its change
// over one second, hence the extra entry at 0.325 + 0.1625 = 0.4875. The initial speed of 0 is
// raised to 0.01.
TEST_F(WPathTest, ProfilesFollowFromThePoints) {
    WPath& path = pathWith({1, 2, 0.5f});
    path.transform()->GetChild(1)->sceneNode()->GetComponent<WPathPoint>()->mTimeToNextSpeed = 1;
    path.transform()->GetChild(3)->sceneNode()->GetComponent<WPathPoint>()->mFov = 0;
    path.mInitSpeed = 0;
    path.InitPathPoints();

    const std::vector<Vector3> speeds{{0, 0.01f, 0},         {0, 0.325f, 0},      {0.325f, 0.325f, 0},
                                      {0.4875f, 0.1625f, 0}, {0.65f, 0.1625f, 0}, {0.65f, 0.7f, 0},
                                      {1, 0.7f, 0}};
    EXPECT_TRUE(std::ranges::equal(path.GetSpeedsList(), speeds));
    EXPECT_EQ(path.fovAt(0), 60);
    // A field of view of 0 is kept, not replaced by the default 60.
    EXPECT_EQ(path.fovAt(1), 0);
}

// Times of zero or less must finish within two frames instead of stalling, in both directions.
TEST_F(WPathTest, EveryWayComesToItsEnd) {
    const struct {
        std::vector<float> times;
        float least, most; // seconds
    } cases[]{
        {{1}, 0.99f, 1.02f}, {{1, 10, 1}, 5, 20}, {{0.1f, 5}, 3, 40}, {{0, -1}, 0, 0.02f}, {{400}, 399, 401},
    };
    for (const auto& [times, least, most] : cases)
        for (const bool forward : {true, false}) {
            const float seconds = secondsAlong(pathWith(times), forward);
            EXPECT_TRUE(least <= seconds && seconds <= most)
                << testing::PrintToString(times) << ": " << seconds;
        }
}

TEST_F(WPathTest, AnAddedStartReplacesTheLastOneUntilThePathIsReadAgain) {
    WPath& path = pathWith({2});
    path.AddInitPoint({-9, 0, 0}, Vector3::forward(), Vector3::up(), 20);
    path.AddInitPoint({-5, 0, 0}, Vector3::right(), Vector3::up(), 30);
    EXPECT_EQ(path.GetPointsPosList().size(), 3u);
    EXPECT_EQ(path.positionAt(0), (Vector3{-5, 0, 0}));
    EXPECT_EQ(path.forwardAt(0), Vector3::right());
    EXPECT_EQ(path.fovAt(0), 30);
    EXPECT_FLOAT_EQ(path.speedAt(0), 0.5f); // half of the way, in the time of the first child

    path.InitPathPoints();
    path.AddInitPoint({-1, 0, 0}, Vector3::forward(), Vector3::up(), 20);
    // The points are now -1, 0 and 1, so the default child lies in the middle.
    EXPECT_EQ(path.positionAt(0.5f), Vector3{});
}

} // namespace
