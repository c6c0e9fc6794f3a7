/*
 * Drives the follow camera with rows of Lua and compares what a script can read back as text: the
 * eye's pose, the orbit of distance, yaw and pitch, and the callbacks heard. A row given to play
 * runs its script, plays its number of frames and then compares its expression with the expected
 * text; a row given to check compares a result or an error at once. State carries over between the
 * rows of a test, so the settings and obstacles of one row are where the next begins. The numbers
 * rest on frames of 0.1 seconds.
 */
#include "tests/app/camera/CameraGame.h"
#include "tests/support/Pairs.h"
#include "world/camera/MainCamera.h"

namespace {

using FollowingTest = CameraGame;

TEST_F(FollowingTest, ItStaysBehindItsHostAndTellsTheDistance) {
    // TickGame moves the host and LateTickGame reads the eye, so seen shows the camera catching up
    // within the same frame. heard() empties what it returns, which is why the last row calls it
    // first. A move of 100 stops at 12; one of -0.009 leaves targetDistance at 12 without a
    // distance call, though the orbit then reads 11.99. Yaw 90 plus 100 wraps to -170. The height
    // glides by 2 per second: from y 3, two frames of 0.2 give 2.6, and five more stop at 2
    // instead of 1.6.
    play({
        {"", 0, "pose(eye), cam.targetDistance", "(0 1 -8) (0 0 1), 8"},
        {R"(OnMainCameraTargetDistanceChanged, OnMainCameraEndOp = hear('distance'), hear('end')
            function TickGame() hero.position = v3(5, 2, 0) end
            function LateTickGame() seen = text(eye.position) end)",
         1, "seen, heard()", "(5 3 -8), "},
        {"cam:ManualAdjustCamera('move', 100)", 1, "heard()", "end true false false, distance 12"},
        {"cam:ManualAdjustCamera('move', -0.009)", 1, "cam.targetDistance, heard()",
         "12, end true false false"},
        {"cam:ManualAdjustCamera('pitch', -100) cam:ManualAdjustCamera('yaw', 100)", 1, "orbit(), heard()",
         "11.99 -170 -60, end false true true"},
        {"cam:ManualAdjustCamera(nil, 1) cam.inManualCameraControl = true", 1, "heard()",
         "end false false false"},
        {"cam:SetCameraParam(20, 90, 0) cam:SetTargetHeightOffset(0, 2)", 2, "seen", "(5 2.6 -20)"},
        {"", 5, "seen", "(5 2 -20)"},
        {"cam:SetTargetHeightOffset(3, 2)", 5, "seen", "(5 3 -20)"},
        {"cam:SetTargetHeightOffset(0, 0)", 5, "seen", "(5 2 -20)"}, // the glide is over
        {"heard() cam.enable = false cam:SetCameraParam(1, 2, 3) "
         "cam.LateTickCallbacks:AddListener(hear('late'))",
         1, "seen, heard()", "(5 2 -20), end false false false, late "},
    });
    expectQuietLog();
}

TEST_F(FollowingTest, AnAutoYawIsOneStepAndWaitsForTheEndOfManualControl) {
    // At 100 degrees per second one step is 10 degrees, and three frames still turn just once,
    // from 90 to 80. A direction without a horizontal part turns nothing. The LateTick called by
    // hand uses up the manual control and leaves the yaw at 80; the waiting turn towards -x, which
    // is yaw 180, comes with the next frame.
    play({
        {"cam:AutoYaw(v3(1, 5, 0), 100, 0)", 3, "orbit()", "8 80 0"},
        {"cam:AutoYaw(v3(0, 5, 0), 100, 0)", 1, "orbit()", "8 80 0"},
        {"cam.inManualCameraControl = true cam:AutoYaw(v3(-1, 0, 0), 100, 0) cam:LateTick(0.1)", 0, "orbit()",
         "8 80 0"},
        {"", 1, "orbit()", "8 90 0"},
    });
}

TEST_F(FollowingTest, AWallEasesItInAndGroundSnapsItIn) {
    // The wall's near face is at z -4.5, and a sphere of radius 0.5 stops the eye at -4. The first
    // frame goes from 8 to just 7.6, hence the 80 frames to settle, while with a Terrain component
    // one frame is enough. At pitch 30 the sphere rests on the ground's top at y 0: a distance of
    // 1 puts the eye at 1 - 0.5 = 0.5.
    play({
        {"wall = box('Building', v3(0, 2, -5), v3(9, 4, 1))", 1, "text(cam.targetDistance)", "7.6"},
        {"", 80, "pose(eye)", "(0 1 -4) (0 0 1)"},
        {"cam:SetCameraParam(2, 90, 0)", 1, "pose(eye)", "(0 1 -0.2) (0 0 1)"}, // not in front of him
        {"wall:SetActive(false) cam:SetCameraParam(8, 90, 0)", 1, "text(cam.targetDistance)", "6.38"},
        {"box('Player', v3(0, 2, -3), v3(9, 4, 1))", 80, "text(eye.position)", "(0 1 -8)"},
        // The layer alone doesn't make it terrain. The sphere meets it first, and so says how far.
        {"wall.layer = LayerDef.Terrain wall:SetActive(true)", 1, "text(eye.position)", "(0 1 -7.6)"},
        {"wall:AddComponent('Terrain')", 1, "text(eye.position)", "(0 1 -4)"},
        {"SceneNode.Destroy(wall)", 90, "text(eye.position)", "(0 1 -8)"},
        {"ground = box('Building', v3(0, -1, 0), v3(50, 2, 50)) cam:SetCameraParam(8, 90, 30)", 1,
         "pose(eye)", "(0 0.5 -0.87) (0 0.5 0.87)"},
        // Without the sphere, the corners of the picture meet the ground before its middle does.
        {"cam.sphereCastRadius = 0.01", 1, "text(eye.position.y)", "0.15"},
    });
    expectQuietLog();
}

TEST_F(FollowingTest, APondLiftsTheViewWhichLooksDownAtTheDiver) {
    // The host stands in the pond while the eye at z -8 is outside it. The surface is at y 2 and
    // the eye settles 1 above it, then looks back down at height 1: 2 down over 8 along gives (0
    // -0.24 0.97). At distance 1 the same aim would be far steeper, but the tilt stops at 30
    // degrees, hence (0 -0.5 0.87).
    play({
        {"pond = box('Water', v3(0, 1, 0), v3(1, 2, 1))", 1, "text(eye.position)", "(0 1.02 -8)"},
        {"", 700, "pose(eye)", "(0 3 -8) (0 -0.24 0.97)"},
        {"cam:SetCameraParam(1, 90, 0)", 1, "text(eye.transform.forward)", "(0 -0.5 0.87)"},
        {"SceneNode.Destroy(pond)", 800, "pose(eye)", "(0 1 -1) (0 0 1)"},
    });
}

TEST_F(FollowingTest, FirstPersonNeedsNoLens) {
    // The offset is scaled and turned with the host: (0 2 1) doubled is (0 4 2), and a yaw of 90
    // makes it (2 4 0). The look may turn at most 90 degrees from the host, so 480 ends at -90,
    // which cancels the host's own yaw. The orbit stays untouched for the return to the follow
    // view.
    play({
        {R"(cam.CurCam, cam.firstPersonMode, cam.firstPersonOffset = nil, true, v3(0, 2, 1)
            hero.transform.eulerAngles, hero.transform.localScale = v3(0, 90, 0), v3(2, 2, 2))",
         1, "pose(eye)", "(2 4 0) (1 0 0)"},
        {"cam.minCameraRaw = -90 cam:ManualAdjustCamera('yaw', 480) cam:ManualAdjustCamera('pitch', 30)", 1,
         "pose(eye), text(cam.firstPersonAngles), orbit()", "(2 4 0) (0 0.5 0.87), (-30 -90 0), 8 90 0"},
    });
}

TEST_F(FollowingTest, BadNumbersChangeNothing) {
    // In Lua 0/0 is NaN and 1/0 is infinity, and neither raises an error by itself. The last row
    // shows that the refused yaw adjustment did not switch manual control on before it failed.
    check({
        {"cam:SetCameraParam(0/0, 1, 1)", "distance must be a finite number", error},
        {"cam:SetCameraParam(1, 1/0, 1)", "yaw must be", error},
        {"cam:ManualAdjustCamera('yaw', -1/0)", "delta must be", error},
        {"cam:StartLockCamera(0, 0/0, v3(), 40)", "pitch must be", error},
        {"cam:StartForceObserve(hero, hero, 1, 0/0, 1, 1, 1, 1)", "yaw must be", error},
        {"cam:LateTick(0/0)", "delta time must be", error},
        {"return cam.inManualCameraControl", "false"},
    });
    play({{"cam.minCameraRaw = 1/0 cam:AutoYaw(v3(0/0, 0, 1), 90, 0)", 1, "orbit(), pose(eye)",
           "8 90 0, (0 1 -8) (0 0 1)"}});
}

TEST_F(FollowingTest, TheFrameGoesOnWhateverIsDestroyed) {
    for (const std::string victim : {"hero", "eye", "lens"})
        for (const std::string callback : {"OnMainCameraTargetDistanceChanged", "OnMainCameraEndOp"}) {
            // Both callbacks are cleared first, or the one from the previous round would still
            // destroy its victim. The forced observation is there to make the camera call them
            // from inside its own late tick, where the victim vanishes at once.
            ASSERT_EQ(
                run("follow() cam:StartForceObserve(hero, node(9, 0, 0), 2, 0, 0, 1, 1, 1) lateTicks = 0 "
                    "OnMainCameraTargetDistanceChanged, OnMainCameraEndOp = nil, nil "
                    "function " +
                    callback + "() SceneNode.DestroyImmediate(" + victim + ") end"),
                "");
            frames(5);
            // Five late ticks mean that no frame was cut short. Without its lens the camera goes
            // on working, but it cannot without its host or its eye.
            EXPECT_EQ(run("cam:StopForceObserve() return lateTicks, cam:IsWorking(), cam.host ~= nil and "
                          "cam.CurCam ~= nil"),
                      victim == "lens" ? "5, true, false" : "5, false, false")
                << victim << " in " << callback;
        }
    expectQuietLog();
}

TEST_F(FollowingTest, PropertiesReadBack) {
    EXPECT_EQ(
        run(eachPair(
            MainCamera::Type, "cam",
            {.values =
                 "host = node(), CurCam = node():AddComponent('Camera'), ControledCamObject = node()"})),
        "");
}

} // namespace
