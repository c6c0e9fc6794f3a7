/*
 * Tests where the orbit camera ends up and how long a stopped shake takes to fade. The camera's
 * fields are wired by hand and one LateTick places it, after which its position is measured from a
 * pivot 1.02 above the host. The shakes run on a stepped engine instead, because their fade goes
 * on over many frames until the component disables itself.
 */
#include "engine/Engine.h"
#include "world/camera/MainCamera.h"
#include "world/camera/ParameterizedCameraShake.h"

#include <gtest/gtest.h>

using namespace OmbraEngine;

namespace {

// Without limits or tilt, the eye sits at minus distance times its look direction. Yaw limits are
// relative to the host, whose heading 0 faces z, or orbit yaw 90. So with limits of 30, a yaw of 0
// is held at 30 degrees from z, looking along (0.5, 0, root). Differences wrap: heading 180
// against a host at -170 is 10 away, not 350. If the limits contradict each other, the minimum
// wins. Tilt turns the eye without moving it.
TEST(MainCamera, Orbit) {
    const float root = std::sqrt(0.75f);
    const struct {
        const char* what;
        CameraOrbit orbit;
        Vector3 place, look; // from the pivot
        float hostHeading = 0, minYaw = -180, maxYaw = 180, tilt = 0;
    } cases[]{
        {"yaw 0 looks along x", {8, 0, 0}, {-8, 0, 0}, {1, 0, 0}},
        {"yaw 90 along z, however the host turns", {4, 90, 0}, {0, 0, -4}, {0, 0, 1}, 135},
        {"a positive pitch looks up", {2, 180, 30}, {2 * root, -1, 0}, {-root, 0.5f, 0}},
        {"straight down", {3, 0, -90}, {0, 3, 0}, {0, -1, 0}},
        {"on its aim point it isn't tilted", {0, 90, 0}, {0, 0, 0}, {0, 0, 1}},
        {"the heading's upper limit", {2, 0, 0}, {-1, 0, -2 * root}, {0.5f, 0, root}, 0, -30, 30},
        {"the nearer limit, across 180", {2, -90, 0}, {0, 0, 2}, {0, 0, -1}, -170, -30, 30},
        {"the lower one", {2, 90, 0}, {-2 * root, 0, -1}, {root, 0, 0.5f}, 90, -30, 30},
        {"limits that contradict each other", {2, 90, 0}, {-2, 0, 0}, {1, 0, 0}, 0, 90, -90},
        {"tilted up", {2, 0, 0}, {-2, 0, 0}, {root, 0.5f, 0}, 0, -180, 180, 30},
        {"tilted down", {2, 0, 0}, {-2, 0, 0}, {root, -0.5f, 0}, 0, -180, 180, -30},
    };
    Engine engine;
    // A host far from the origin exposes any mix-up of world and pivot coordinates.
    const Vector3 far{900, 20, -700};
    for (const auto& c : cases) {
        const auto camera = make<MainCamera>();
        camera->host = SceneNode::Create();
        camera->host->transform()->SetPositionAndRotation(far, Quaternion::Euler(0, c.hostHeading, 0));
        camera->ControledCamObject = SceneNode::Create();
        camera->CurCam = camera->ControledCamObject->AddComponent<Camera>();
        camera->minCameraRaw = c.minYaw;
        camera->maxCameraRaw = c.maxYaw;
        camera->targetOffsetAngle = c.tilt;
        camera->SetCameraParam(c.orbit.distance, c.orbit.yaw, c.orbit.pitch);
        camera->LateTick(0.1f);

        const Transform& eye = *camera->CurCam->transform();
        const Vector3 place = eye.position() - far - Vector3{0, 1.02f, 0};
        EXPECT_LT(distanceBetween(place, c.place), 1e-3f) << c.what << ": " << place.ToString();
        EXPECT_LT(distanceBetween(eye.forward(), c.look), 1e-3f)
            << c.what << ": " << eye.forward().ToString();
    }
}

// The positive durations fit ratio times the base-4 logarithm of the larger amplitude over 0.01,
// divided by frequency. For 0.16 at frequency 2 that is log4(16) / 2 = 1 second. An amplitude
// already at 0.01, a frequency of 0, or a ratio that is zero, negative, infinite or NaN ends the
// shake at once.
TEST(ParameterizedCameraShake, FadeOutTimes) {
    const float inf = std::numeric_limits<float>::infinity();
    const struct {
        float frequency, position, rotation, ratio, seconds;
    } cases[]{
        {2, 0.16f, 0, 1, 1}, {2, 0.04f, 0.64f, 1, 1.5f}, {1, 0.04f, 0.02f, 2, 2}, {2, 0.01f, 0.005f, 1, 0},
        {2, 1, 1, 0, 0},     {2, 1, 1, -1, 0},           {2, 1, 1, inf, 0},       {2, 1, 1, inf - inf, 0},
        {0, 1, 1, 1, 0},
    };
    Engine engine;
    for (const auto& [frequency, position, rotation, ratio, seconds] : cases)
        for (const bool linear : {true, false}) {
            SCOPED_TRACE(testing::Message() << frequency << " " << position << " " << ratio << " " << linear);
            auto& shake = *SceneNode::Create()->AddComponent<ParameterizedCameraShake>();
            if (linear)
                shake.StartLinearShake(frequency, 0, {0, position, 0}, {rotation, 0, 0});
            else
                shake.StartRandomShake(frequency, position, rotation);
            engine.Step(0.01f);
            EXPECT_NEAR(linear ? shake.StopLinearShake(ratio) : shake.StopRandomShake(ratio), seconds, 1e-5f);

            float lasted = 0;
            // The limit of 5 seconds turns a shake that never ends into a failure instead of a
            // hang.
            for (; shake.enabled() && lasted < 5; lasted += 0.01f) engine.Step(0.01f);
            EXPECT_NEAR(lasted, seconds, 0.015f);
            // The fade must leave no residual offset or rotation on the node.
            EXPECT_EQ(shake.transform()->localPosition(), Vector3{});
            EXPECT_EQ(shake.transform()->localRotation(), Quaternion::identity());
        }
}

} // namespace
