/*
 * Checks how a decal fits its mesh to its place: the height band it derives from its scale, which
 * changes lead to a new fit and after how many frames, and when a fit may show a hidden renderer
 * again. The fitting happens in engine frames, so each change is followed by steps before anything
 * is read.
 */
#include "effects/meshes/SimpleDecal.h"

#include "engine/Engine.h"
#include "engine/rendering/MeshFilter.h"
#include "engine/rendering/MeshRenderer.h"

#include <gtest/gtest.h>

using namespace OmbraEngine;

namespace {

TEST(SimpleDecal, ItsBandWidensWithItsScale) {
    const SimpleDecal decal;
    // Each vector holds a scale with its lower and upper limit. Between scales 1 and 50 the limits
    // move linearly: 25.5 is halfway, so -5 and -20 give -12.5, and 1 and 10 give 5.5.
    for (const Vector3 c :
         {Vector3{0.5f, -5, 1}, {1, -5, 1}, {25.5f, -12.5f, 5.5f}, {50, -20, 10}, {80, -20, 10}}) {
        const auto [lower, upper] = decal.GetMinMaxLimtByScale(c.x);
        EXPECT_EQ((Vector3{c.x, lower, upper}), c);
    }
}

TEST(SimpleDecal, FitsAnewAfterAChangeThatMattersButNotTooOften) {
    Engine engine;
    // The lift is the offset divided by the node's y scale, so an offset of 1 gives 0.8 at scale
    // 1.25 and 2 at 0.5. Where the change is too small, or NaN, no fit comes and the old 0.2
    // stays, although the offset was changed as well.
    const struct {
        Vector3 position, angles, scale;
        int frames; // until the next fit; 0: none comes
        float lift;
    } cases[]{
        {{0.6f, 0, 0}, {}, {1, 1, 1}, 3, 1}, {{0.4f, 0, 0}, {}, {1, 1, 1}, 0, 0.2f},
        {{}, {0, 6, 0}, {1, 1, 1}, 3, 1},    {{}, {0, 4, 0}, {1, 1, 1}, 0, 0.2f},
        {{}, {}, {1.2f, 1.25f, 1}, 3, 0.8f}, {{}, {}, {1.1f, 1.1f, 1}, 0, 0.2f},
        {{}, {}, {1, 0.5f, 1}, 3, 2},        {{}, {}, {1, NAN, 1}, 0, 0.2f},
        {{0, 0.1f, 0}, {}, {1, 1, 1}, 3, 1}, // the end of a fall
    };
    for (const auto& c : cases) {
        SceneNode& node = *SceneNode::Create();
        Mesh& mesh = *node.AddComponent<MeshFilter>()->mesh();
        mesh.setVertices({{}});
        SimpleDecal& decal = *node.AddComponent<SimpleDecal>();
        // The first fit lifts the vertex off zero; the change must come after it to be measured
        // against a fitted state.
        do engine.Step(0.1f);
        while (mesh.vertices()[0].y == 0);

        decal.verticleOffset = 1;
        node.transform()->SetPositionAndRotation(c.position, Quaternion::Euler(c.angles));
        node.transform()->setLocalScale(c.scale);
        int frames = 0;
        for (; frames < 9 && mesh.vertices()[0].y == 0.2f; ++frames) engine.Step(0.1f);
        // Nine frames without a fit become 0 here, the table's mark for none.
        EXPECT_EQ(frames % 9, c.frames) << &c - cases;
        EXPECT_FLOAT_EQ(mesh.vertices()[0].y, c.lift) << &c - cases;
    }
}

// An invisible hero's ring doesn't betray him, but marks the next target.
TEST(SimpleDecal, StaysHiddenWhereverItsHeroGoesUntilItHangsOnSomebodyElse) {
    Engine engine;
    SceneNode &hero = *SceneNode::Create("hero"), &next = *SceneNode::Create("next");
    next.transform()->setPosition({5, 0, 0});
    SceneNode &holder = *SceneNode::Create("holder", hero.transform()),
              &node = *SceneNode::Create("ring", holder.transform());
    node.AddComponent<MeshFilter>()->mesh()->setVertices({{}});
    Renderer& renderer = *node.AddComponent<MeshRenderer>();
    renderer.setEnabled(false); // as some templates have it
    node.AddComponent<SimpleDecal>();
    const auto showsAfter = [&](auto change) {
        change();
        // Four frames are one more than a fit needed in the test above.
        for (int i = 0; i < 4; ++i) engine.Step(0.1f);
        return renderer.enabled();
    };
    const auto walk = [&] { hero.transform()->setPosition(hero.transform()->position() + Vector3::one()); };
    const auto hide = [&] { renderer.setEnabled(false); };
    const auto arrive = [&] {
        node.SetActive(false);
        node.SetActive(true);
    };
    EXPECT_TRUE(showsAfter([] {}));
    EXPECT_FALSE(showsAfter(hide));
    EXPECT_FALSE(showsAfter(walk));
    EXPECT_FALSE(showsAfter([&] { // it lies where it lay, in a leap, and a new fit was due
        for (int i = 0; i < 2; ++i) {
            walk();
            engine.Step(0.1f);
        }
        hero.transform()->setPosition(hero.transform()->position() + Vector3::up() * 0.3f);
        holder.transform()->SetParent(nullptr, true);
    }));
    EXPECT_TRUE(showsAfter([&] { holder.transform()->SetParent(next.transform(), false); }));
    // Hidden right after arriving, before a frame has run, the ring stays hidden through the move
    // back to the hero.
    EXPECT_FALSE(showsAfter([&] {
        arrive();
        hide();
        holder.transform()->SetParent(hero.transform(), false);
    }));
    EXPECT_TRUE(showsAfter(arrive));
    EXPECT_FALSE(showsAfter([&] { // a window that fades out
        renderer.hide();
        walk();
    }));
}

} // namespace
