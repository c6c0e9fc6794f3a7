/*
 * Checks how positions map to the blades of a patch and how shakes reach the mesh. patch builds a
 * patch on its own node, a test shakes it directly or through InteractiveGrassManager or
 * InteractiveGrassMove, and after engine.Step the result is read with tip from the mesh's second
 * coordinates. A tip x of -1 means that the blade hasn't been touched.
 */
#include "engine/Engine.h"
#include "engine/rendering/MeshFilter.h"
#include "environment/grass/InteractiveGrass.h"
#include "environment/grass/InteractiveGrassManager.h"
#include "environment/grass/InteractiveGrassMove.h"

#include <gtest/gtest.h>

#include <chrono>

using namespace OmbraEngine;

namespace {

using Ids = std::vector<int>;

class Grass : public testing::Test {
protected:
    // Five columns and three rows of one unit, with a mesh of 15 blades. With a mask it is sparse.
    static InteractiveGrass& patch(std::vector<std::uint8_t> mask = {}) {
        SceneNode& node = *SceneNode::Create();
        node.SetActive(false);
        // Each blade has eight vertices, 15 * 8 = 120 in all, and tip reads the last of the eight.
        node.AddComponent<MeshFilter>()->mesh()->secondCoordinates.assign(15 * 8, {-1, -1});
        auto& grass = *node.AddComponent<InteractiveGrass>();
        grass.xCount = 5;
        grass.zCount = 3;
        grass.size = 1;
        grass.IsSparse = !mask.empty();
        if (grass.IsSparse) grass.grassesMask = std::make_shared<std::vector<std::uint8_t>>(mask);
        // The node stays inactive until here so that the patch starts with its counts, size and
        // mask already set.
        node.SetActive(true);
        return grass;
    }
    static Vector4 tip(const InteractiveGrass& grass, int blade) {
        return grass.sceneNode()->GetComponent<MeshFilter>()->sharedMesh->secondCoordinates.at(8 * blade + 7);
    }

    Engine engine;
};

TEST_F(Grass, ABladeIsFoundByItsPlace) {
    // The rows are 10110, 01011 and 00101; the short mask ends within the second.
    const InteractiveGrass &dense = patch(), &sparse = patch({0b01001101, 0b1010011}),
                           &cut = patch({0b01001101});
    // Mask bits run from the lowest up: 0b01001101 gives 10110 and then 010, the start of the
    // second row. A sparse id counts the set bits before the blade, so column 3 of row 0 is id 2.
    // The middle row is shifted by half a unit: x 0.4 falls into column 1 there, 5 + 1 = 6, but
    // into column 0 of row 0.
    const struct {
        float x, z;
        int dense, sparse, cut;
    } cases[]{
        {0, 0, 0, 0, 0},        {-0.5f, -0.5f, 0, 0, 0}, {0.4f, 0, 0, 0, 0},     {0.6f, 0, 1, -1, -1},
        {3, 0, 3, 2, 2},        {-0.4f, 1, 5, -1, -1},   {0.4f, 1, 6, 3, 3},     {0.6f, 1, 6, 3, 3},
        {2, 1, 8, 4, -1},       {4.5f, 1, 9, 5, -1},     {2, 2, 12, 6, -1},      {4, 2, 14, 7, -1},
        {4.5f, 0, -1, -1, -1},  {0, 2.5f, -1, -1, -1},   {-0.6f, 0, -1, -1, -1}, {0, -0.6f, -1, -1, -1},
        {1e30f, 1, -1, -1, -1}, {NAN, 0, -1, -1, -1},
    };
    for (const auto& c : cases) {
        const Vector3 place{c.x, 0, c.z};
        EXPECT_EQ(
            (Ids{dense.GetIDByLocalPos(place), sparse.GetIDByLocalPos(place), cut.GetIDByLocalPos(place)}),
            (Ids{c.dense, c.sparse, c.cut}))
            << c.x << " " << c.z;
    }
}

TEST_F(Grass, ASquareIsSampledOnlyWhereItMeetsThePatch) {
    InteractiveGrass& grass = patch();
    EXPECT_EQ(grass.GetIDsByLocalPos({2, 0, 1}, 0), Ids{8});
    // Ids come in the order they are first hit, x by x, without repeats: x 1 gives 1 and 7, 1.67
    // adds 2, 2.33 adds 8.
    EXPECT_EQ(grass.GetIDsByLocalPos({2, 0, 1}, 2), (Ids{1, 7, 2, 8})); // at 1, 1.67, 2.33 and 0, 0.67, 1.33
    EXPECT_EQ(grass.GetIDsByLocalPos({2, 0, 1}, 30000).size(), 15u);
    EXPECT_LE(grass.GetIDsByLocalPos({2, 0, 1}, 3e38f).size(), 15u);
    for (const float side : {-1.0f, INFINITY, NAN}) EXPECT_EQ(grass.GetIDsByLocalPos({2, 0, 1}, side), Ids{});
    EXPECT_EQ(grass.GetIDsByLocalPos({20, 0, 1}, 3), Ids{});
    for (const float spacing : {0.0f, -1.0f, NAN}) {
        grass.SetGrassParameters(5, 3, spacing, 8, {2});
        EXPECT_FALSE(grass.ShakeAt({}, 1, 1) || grass.ShakeAt({}, 1, 0) || grass.ShakeAt({}, 1));
    }
}

TEST_F(Grass, TinyCellsCostNoFrame) {
    InteractiveGrass& grass = patch();
    const auto start = std::chrono::steady_clock::now();
    grass.SetGrassParameters(700, 700, 0.001f, 8, {7});
    EXPECT_TRUE(grass.ShakeAt({0.35f, 0, 0.35f}, 1, 0.7f));
    engine.Step(0.1f);
    EXPECT_GT(tip(grass, 0).x, 0);
    // A side of 0.5 is 0.5 / 0.00002 = 25,000 cells, 625 million in the square, and is refused;
    // 0.005 is 250 cells, 62,500 in the square, and is taken.
    grass.SetGrassParameters(40000, 40000, 0.00002f, 8, {7});
    EXPECT_FALSE(grass.ShakeAt({0.4f, 0, 0.4f}, 1, 0.5f));
    EXPECT_TRUE(grass.ShakeAt({0.4f, 0, 0.4f}, 1, 0.005f));
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(20));
}

TEST_F(Grass, TheFirstPatchTakesAShakeAndABladeRestsForASecond) {
    InteractiveGrass &first = patch(), &second = patch();
    const auto shake = [&](float amount) {
        InteractiveGrassManager::ShakeAt({}, amount, 0);
        engine.Step(0.3f);
        return tip(first, 0).x;
    };
    const float bent = shake(1);
    EXPECT_NEAR(bent, 10.5f, 1.5f);
    // These three come 0.3, 0.6 and 0.9 seconds after the first and change nothing; the next, at
    // 1.2, is taken.
    for (int i = 0; i < 3; ++i) EXPECT_EQ(shake(5), bent);
    EXPECT_NEAR(shake(5), 50.5f, 5.5f);
    EXPECT_FLOAT_EQ(tip(first, 0).y, 1.5f);
    EXPECT_EQ(tip(second, 0).x, -1);

    first.OnBecameInvisible();
    second.ShakeAt({1, 0, 0}, 3); // of two in a frame the stronger one counts
    second.ShakeAt({1, 0, 0}, 2);
    second.Shake(15, 1); // beyond the mesh
    shake(1);
    EXPECT_GT(tip(second, 0).x, 0);
    EXPECT_NEAR(tip(second, 1).x, 30.5f, 0.5f);

    first.OnBecameVisible();
    first.sceneNode()->SetActive(false); // as that of a map that waits
    EXPECT_FALSE(first.ShakeAt({}, 1, 0) || first.ShakeAt({}, 1));
    // These 1.2 seconds let blade 0 of the second patch come to rest after shake(1), or the 7
    // would be ignored.
    for (int i = 0; i < 4; ++i) engine.Step(0.3f);
    shake(7);
    EXPECT_NEAR(tip(second, 0).x, 70.5f, 7.5f);
}

TEST_F(Grass, AMoverShakesOnEveryThirdCallAfterHalfAUnit) {
    const InteractiveGrass& grass = patch();
    InteractiveGrassMove mover;
    mover.influencedSize = 0;
    for (int call = 1; call <= 6; ++call) {
        // The third call, at 0.4, must not bend blade 0; calls 4 and 5 are at 0.6 already, but
        // only the sixth bends blade 1.
        mover.Update({call <= 3 ? 0.4f : 0.6f, 0, 0});
        engine.Step(0.1f);
        EXPECT_EQ(tip(grass, 1).x > 0, call == 6);
    }
    EXPECT_EQ(tip(grass, 0).x, -1);
}

} // namespace
