#include "effects/meshes/SimpleDecal.h"

#include "engine/Engine.h"
#include "engine/rendering/MeshFilter.h"

#include <gtest/gtest.h>

using namespace OmbraEngine;

namespace {

TEST(SimpleDecal, ItsBandWidensWithItsScale) {
    const SimpleDecal decal;
    for (const Vector3 c :
         {Vector3{0.5f, -5, 1}, {1, -5, 1}, {25.5f, -12.5f, 5.5f}, {50, -20, 10}, {80, -20, 10}}) {
        const auto [lower, upper] = decal.GetMinMaxLimtByScale(c.x);
        EXPECT_EQ((Vector3{c.x, lower, upper}), c);
    }
}

TEST(SimpleDecal, FitsAnewAfterAChangeThatMattersButNotTooOften) {
    Engine engine;
    const struct {
        Vector3 position, angles, scale;
        int frames; // until the next fit; 0: none comes
        float lift;
    } cases[]{
        {{0.6f, 0, 0}, {}, {1, 1, 1}, 3, 1}, {{0.4f, 0, 0}, {}, {1, 1, 1}, 0, 0.2f},
        {{}, {0, 6, 0}, {1, 1, 1}, 3, 1},    {{}, {0, 4, 0}, {1, 1, 1}, 0, 0.2f},
        {{}, {}, {1.2f, 1.25f, 1}, 3, 0.8f}, {{}, {}, {1.1f, 1.1f, 1}, 0, 0.2f},
        {{}, {}, {1, 0.5f, 1}, 3, 2},        {{}, {}, {1, NAN, 1}, 0, 0.2f},
    };
    for (const auto& c : cases) {
        SceneNode& node = *SceneNode::Create();
        Mesh& mesh = *node.AddComponent<MeshFilter>()->mesh();
        mesh.setVertices({{}});
        SimpleDecal& decal = *node.AddComponent<SimpleDecal>();
        do engine.Step(0.1f);
        while (mesh.vertices()[0].y == 0);

        decal.verticleOffset = 1;
        node.transform()->SetPositionAndRotation(c.position, Quaternion::Euler(c.angles));
        node.transform()->setLocalScale(c.scale);
        int frames = 0;
        for (; frames < 9 && mesh.vertices()[0].y == 0.2f; ++frames) engine.Step(0.1f);
        EXPECT_EQ(frames % 9, c.frames) << &c - cases;
        EXPECT_FLOAT_EQ(mesh.vertices()[0].y, c.lift) << &c - cases;
    }
}

} // namespace
