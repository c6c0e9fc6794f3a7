/*
 * Checks how a camera maps world points to pixels and back, under perspective, orthographic,
 * custom and oblique projections. Each test gets a new engine with one camera, sets it up, then
 * compares pixels, rays or clip depths with values worked out by hand or with the starting point.
 */
#include "engine/rendering/Camera.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"

#include <gtest/gtest.h>

using namespace OmbraEngine;

namespace {

struct CameraView : testing::Test {
    Engine engine;
    Camera& camera = *SceneNode::Create()->AddComponent<Camera>();
};

#define EXPECT_AT(point, ...) EXPECT_LT(((point)-Vector3{__VA_ARGS__}).length(), 2e-3f) << (point).ToString()

TEST_F(CameraView, KnownPointsLandOnKnownPixels) {
    camera.transform()->SetPositionAndRotation({1, 2, 3}, Quaternion::Euler({0, 90, 0}));
    camera.transform()->setLocalScale({2, 3, 4});
    camera.fieldOfView = 90;
    // Yaw 90 turns the view along +x, so the offset (10, 5, -10) lies 10 ahead, 10 right and 5 up.
    // The half height there is 10 units or 360 pixels: 640 + 360 and 360 + 180. The node's scale
    // plays no part.
    EXPECT_AT(camera.WorldToScreenPoint({11, 7, -7}), 1000, 540, 10);
    camera.viewportRect = {0.5f, 0, 1, 1}; // the right half
    EXPECT_AT(camera.WorldToScreenPoint({11, 2, 3}), 960, 360, 10);
    camera.orthographic = true;
    EXPECT_AT(camera.WorldToScreenPoint({101, 7, 2}), 1032, 720, 100);
}

TEST_F(CameraView, EveryProjectionLeadsBackToThePoint) {
    camera.transform()->SetPositionAndRotation({1, 2, 3}, Quaternion::Euler({20, 30, 10}));
    const Vector3 point{9, -3, 25};
    const auto goesBack = [&] {
        const Vector3 pixel = camera.WorldToScreenPoint(point);
        EXPECT_AT(camera.ScreenToWorldPoint(pixel), point);
        const Ray ray = camera.ScreenPointToRay(pixel);
        EXPECT_AT(ray.GetPoint((point - ray.origin).length()), point);
        EXPECT_NEAR(camera.WorldToScreenPoint(ray.origin).z, camera.nearClipPlane, 1e-4);
    };
    goesBack();
    camera.orthographic = true;
    goesBack();
    camera.setProjectionMatrix(Matrix4x4::Frustum(-1, 3, -2, 1, 2, 50));
    goesBack();
}

TEST_F(CameraView, AnObliqueProjectionBeginsAtItsPlane) {
    // Both points below lie on the plane, as 0.8 * 5 - 4 = 0 and 0.6 * 2 + 0.8 * 3.5 - 4 = 0, so
    // they get the near depth -1.
    const Matrix4x4 oblique = camera.GetObliqueProjectionMatrix({0, 0.6f, 0.8f, -4});
    EXPECT_NEAR(oblique.MultiplyPoint({1, 0, 5}).z, -1, 1e-5);
    EXPECT_NEAR(oblique.MultiplyPoint({0, 2, 3.5f}).z, -1, 1e-5);
    camera.setProjectionMatrix(oblique);
    EXPECT_TRUE(camera.frustum().intersects({{0, 0, 900}, {}}));
    EXPECT_FALSE(camera.frustum().intersects({{0, 0, 4}, {}}));
}

} // namespace
