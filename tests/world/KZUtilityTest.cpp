/*
 * Checks KZUtility's movement, height, direction-code and easing helpers against worked numbers. A
 * fixture builds a small world of box colliders under a live engine and sets the static ray masks.
 * Each table row then sends one move through TryMove and compares the permission, destination and
 * resulting state. The obstacles stay put for the whole table, so a row's position picks the one
 * it meets. The tests outside the fixture need no engine, since they only turn numbers into
 * numbers.
 */
#include "world/KZUtility.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "engine/physics/BoxCollider.h"
#include "host/scene/LayerDef.h"

#include <gtest/gtest.h>

using namespace OmbraEngine;
using OmbraAssist::LayerDef;
using enum KZObjectMoveStyle;

namespace {

// Lanes along x, ten apart in z, each on a ground at height 0.
class GroundTest : public testing::Test {
protected:
    // The engine member is constructed before this body runs, so nodes can already be created
    // here.
    GroundTest() {
        box({-50, -1, -5}, {50, 0, 95}, LayerDef::Terrain);
        box({3, 0, 8}, {4, 5, 12});                       // a wall
        box({1, 0, 18}, {9, 0.8f, 22});                   // a step
        box({-9, 0, 28}, {1, 3, 32});                     // a ledge
        box({-9, 0, 38}, {9, 3, 42}, LayerDef::Water);    // a deep pond
        box({-9, 0, 48}, {9, 0.5f, 52}, LayerDef::Water); // a shallow one
        box({60, -1, -5}, {70, 0, 5}, LayerDef::Water);   // no bottom
        box({80, -1, -5}, {90, 0, 5}, LayerDef::LakeRiver);
        // The first mask has every layer bit set, the second all but Water. A ray with the second
        // passes through a pond to its bottom, while LakeRiver stays visible to both.
        KZUtility::SupportPlaneRaycastMask = -1;
        KZUtility::SupportPlaneNonWaterRaycastMask = ~(1 << LayerDef::Water);
    }
    // climbAngle is static and outlives the fixture, so the 0 or 90 degrees of a row must not leak
    // into the next test.
    ~GroundTest() override { KZUtility::climbAngle = toRadians(45); }

    // The wall from (3, 0, 8) to (4, 5, 12) becomes a box centred at (3.5, 2.5, 10) with size (1,
    // 5, 4).
    static void box(Vector3 min, Vector3 max, int layer = 0) {
        SceneNode* node = SceneNode::Create();
        node->setLayer(layer);
        node->transform()->setPosition((min + max) / 2);
        node->AddComponent<BoxCollider>()->setSize(max - min);
    }
    Engine engine;
};

// A refused move may still carry a new destination: flying at the wall gives false with x 2.7,
// whereas walking into it gives true with the same x.
TEST_F(GroundTest, TryMove) {
    const struct {
        const char* what;
        Vector3 from, move;
        KZObjectMoveStyle state;
        KZUtility::Step expected;
        float climbDegrees = 45;
    } cases[]{
        {"flat", {0, 0, 0}, {2, 0, 1}, OnGround, {true, {2, 0, 1}, OnGround}},
        {"snaps down", {0, 1, 0}, {}, OnGround, {true, {0, 0, 0}, OnGround}},
        {"stays in the air", {0, 0.5f, 0}, {}, Jump, {true, {0, 0.5f, 0}, InSky}},
        {"lands", {0, 0.5f, 0}, {1, -0.5f, 0}, Jump, {true, {1, 0, 0}, OnGround}},
        {"stops short of a wall", {0, 0, 10}, {5, 0, 0}, OnGround, {true, {2.7f, 0, 10}, OnGround}},
        {"at a wall", {2.2f, 0, 10}, {0.1f, 0, 0}, OnGround, {false, {2.2f, 0, 10}, OnGround}},
        {"flies at a wall", {0, 2, 10}, {5, 0, 0}, InSky, {false, {2.7f, 2, 10}, InSky}},
        {"rises against it", {0, 0, 10}, {5, 1, 0}, OnGround, {false, {0, 0, 10}, OnGround}},
        {"climbs nothing", {0, 0, 10}, {5, 0, 0}, OnGround, {false, {0, 0, 10}, OnGround}, 0},
        {"climbs all", {2.5f, 0, 10}, {5, 0, 0}, OnGround, {true, {2.95f, 0, 10}, OnGround}, 90},
        {"up a step", {0, 0, 20}, {2, 0, 0}, OnGround, {true, {2, 0.8f, 20}, OnGround}},
        {"down a step", {2, 0.8f, 20}, {-2, 0, 0}, OnGround, {true, {0, 0, 20}, OnGround}},
        {"off a ledge", {0, 3, 30}, {2, 0, 0}, OnGround, {true, {2, 3, 30}, InSky}},
        {"swims", {0, 3, 40}, {1, 0, 0}, OnGround, {true, {1, 2.3f, 40}, InWater}},
        {"swims on", {0, 2.3f, 40}, {1, 0, 0}, InWater, {true, {1, 2.3f, 40}, InWater}},
        {"wades", {0, 0, 50}, {1, 0, 0}, OnGround, {true, {1, 0, 50}, OnGround}},
        {"floats over nothing", {65, 0, 0}, {1, 0, 0}, OnGround, {true, {66, 0, 0}, InWater}},
        {"has fallen through", {0, -9, 0}, {1, 0, 0}, Jump, {true, {1, 0, 0}, OnGround}},
        {"has sunk in a lake", {85, -9, 0}, {}, Jump, {true, {85, 0, 0}, InWater}},
        {"off the world", {49, 0, 0}, {5, 0, 0}, InWater, {false, {49, 0, 0}, InWater}},
        {"to no place", {0, 0, 0}, {NAN, 0, 0}, OnGround, {false, {0, 0, 0}, OnGround}},
    };
    for (const auto& [what, from, move, state, expected, climbDegrees] : cases) {
        KZUtility::climbAngle = toRadians(climbDegrees);
        // InSky is the state expected when nothing supports the mover, even if it started in Jump.
        // The 0.7 is the floating depth: a surface at 3 gives 2.3, but water only 0.5 deep leaves
        // the walker on the ground.
        const KZUtility::Step step = KZUtility::TryMove(from, move, state, InSky, 0.7f);
        EXPECT_EQ(step.allowed, expected.allowed) << what;
        EXPECT_EQ(step.dest, expected.dest) << what << ": " << step.dest.ToString();
        EXPECT_EQ(step.resultState, expected.resultState) << what;
    }
}

// The second argument widens the search sideways. From x 19.5 the block starting at 20 is missed
// with 0 and found with 1. The wall at x 3.5 never counts, as it is on layer 0.
TEST_F(GroundTest, TerrainHeightSeesOnlyTerrain) {
    box({20, 0, 0}, {30, 4, 5}, LayerDef::Terrain);
    EXPECT_EQ(KZUtility::GetTerrainHeight({3.5f, 0, 10}, 0), 0);
    EXPECT_EQ(KZUtility::GetTerrainHeight({19.5f, 0, 2}, 0), 0);
    EXPECT_NEAR(KZUtility::GetTerrainHeight({19.5f, 0, 2}, 1), 4, 0.002f);
}

// A full turn is 65536 or 256 steps, counted from x towards z. Fractions are cut towards zero
// before wrapping: (1, -2) is about -11547.98 steps, so -11547, or 0xD2E5. A zero vector gets the
// code of -z, and NaN gets 0.
TEST(KZUtility, Codes) {
    const struct {
        float x, z;
        int wide, narrow;
    } cases[]{{0, 1, 0x4000, 64},  {0, 0, 0xC000, 192},    {1, 0, 0, 0},         {-1, 0, 0x8000, 128},
              {1, 0.01f, 0x68, 0}, {1, -0.01f, 0xFF98, 0}, {1, -2, 0xD2E5, 211}, {NAN, 1, 0, 0}};
    for (const auto& [x, z, wide, narrow] : cases) {
        EXPECT_EQ(KZUtility::CompressDirH2(x, z), wide) << x << " " << z;
        EXPECT_EQ(KZUtility::CompressDirH(x, z), narrow) << x << " " << z;
    }
    EXPECT_EQ(KZUtility::DecompressDirH2(0x4000), Vector3::forward());
    EXPECT_EQ(KZUtility::DecompressDirH(128), -Vector3::right());
    EXPECT_EQ(KZUtility::DecompressDir(0xC000, 0x2000), Vector3(0, 1, -1).normalized());
    EXPECT_EQ(KZUtility::FLOATTOFIX8(-1), -255);
    EXPECT_EQ(KZUtility::FIX8TOFLOAT(KZUtility::FLOATTOFIX8(1.5f)), 1.5f);
}

// In the first rows the speed is 5 until 1.5, then falls evenly to nothing at 2.5. At time 2 that
// makes 17.5 + 2.5 - 0.625 = 19.375. A total of 0 gives the target at once.
TEST(KZUtility, AnApproachSlowsDownToItsEnd) {
    const struct {
        float time, total, slowing, expected;
    } cases[]{{0, 2, 1, 10}, {1, 2, 1, 15},    {2, 2, 1, 19.375f}, {2.5f, 2, 1, 20},
              {0, 1, 8, 10}, {2, 1, 8, 17.5f}, {1, 2, 0, 15},      {0, 0, 0, 20}};
    for (const auto& [time, total, slowing, expected] : cases)
        EXPECT_FLOAT_EQ(KZUtility::SmoothMove(10, 20, time, total, slowing), expected)
            << time << " " << slowing;
    // The turn takes the short way through 0: half of 40 degrees past 350 is 370, wrapped to 10.
    EXPECT_FLOAT_EQ(KZUtility::SmoothTurn(350, 30, 1, 2, 0), 10);
}

} // namespace
