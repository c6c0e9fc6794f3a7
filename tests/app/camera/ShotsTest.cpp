/*
 * Checks the shots that take the view away from the follow camera and give it back: a forced
 * observation, a lock and a flight along a path. They share one camera, so a shot in progress
 * decides whether another may start, and the tests probe this with canLock. Besides the orbit they
 * watch the lens's field of view, because a shot that ends must restore it. Rows depend on the
 * frames already played, so changing one count shifts the phase that later rows see.
 */
#include "tests/app/camera/CameraGame.h"

namespace {

// From south of its target to west of it, in a little more than a second.
constexpr std::string_view flightText = R"(<bundle name="flight">
  <asset class="SceneNode" name="Flight">
    <component class="CGPath" mInitSpeed="-1"/>
    <child><component class="Transform" localPosition="0 0 -4"/><component class="CGPathPoint" mFov="40"/></child>
    <child><component class="Transform" localPosition="-3 4 0"/><component class="WDE.WPathPoint" mTime="0.8" mFov="20"/></child>
  </asset>
</bundle>)";

class ShotsTest : public CameraGame {
protected:
    ShotsTest() {
        bring("flight", flightText);
        // canLock tries a lock with a field of view of 33, which no shot here uses, and a late
        // tick of zero length applies it without advancing time. It unlocks again before it
        // answers. pathOf strips the copied flight of its own points first, so that the path has
        // just the ones it is given.
        run(R"(tower = node(20, 0, 0)
            function view() return orbit(), text(lens.fieldOfView, eye.position) end
            function canLock()
                cam:StartLockCamera(0, 0, v3(), 33) cam:LateTick(0)
                local locked = lens.fieldOfView == 33
                cam:StopLockCamera()
                return locked
            end
            function pathOf(...) -- of points as {x, y, z}
                local path = flight:Instantiate()
                path.transform:DetachChildren()
                for _, point in ipairs{...} do node(unpack(point)):SetParent(path, false) end
                return path
            end)");
    }
};

TEST_F(ShotsTest, ObserveAndReturn) {
    // Half of the first second is over after six frames, since the first frame is the start: 8 to
    // 4 gives 6, 90 to 0 gives 45. A second start during the shot is ignored, and the moved tower
    // is followed: 30 - 4 * cos 30 = 26.54. Once the tower is destroyed its last place serves.
    // From yaw 170 to -170 the turn takes the short way through 180. A return time of 0 leaves the
    // view where it is, and a lead-in of 0 starts nothing.
    play({
        {"cam:StartForceObserve(hero, tower, 4, 90, -30, 1, 2, 0.95)", 6, "orbit()", "6 45 -15"},
        {"", 0, "canLock()", "false"},
        {"cam:StartForceObserve(hero, hero, 1, 1, 1, 1, 1, 1) cam:StopMoveCamera() tower.position = v3(30, "
         "0, 0)",
         10, "view()", "4 0 -30, 60 (26.54 3 0)"},
        {"SceneNode.Destroy(tower)", 10, "view()", "4 0 -30, 60 (26.54 3 0)"},
        {"", 20, "orbit(), canLock()", "8 90 0, true"},
        {"cam:SetCameraParam(8, 170, 0) cam:StartForceObserve(nil, hero, 8, -80, 0, 1, 0, 1)", 6, "orbit()",
         "8 -180 0"},
        {"cam:StopForceObserve()", 3, "orbit()", "8 -180 0"},
        {"cam:StartForceObserve(hero, hero, 5, -60, -20, 0.25, 0, 0)", 3, "orbit()", "5 -150 -20"}, // stays
        {"cam:StartForceObserve(hero, hero, 1, 1, 1, 0, 1, 1)", 1, "orbit(), canLock()", "5 -150 -20, true"},
    });
    // The start must fail before it takes hold, or the camera would stay busy with a shot that has
    // no target.
    check({{"cam:StartForceObserve(hero, nil, 1, 1, 1, 1, 1, 1)", "NullReferenceException", error},
           {"return canLock()", "true"}});
    expectQuietLog();
}

TEST_F(ShotsTest, LockAndUnlock) {
    // A new lock replaces the running one but keeps what the first one saved, so unlocking brings
    // back the maximum distance of 12 and not the 5 set in between. While it lasts that 5 also
    // shortens the orbit. The flight asked for during the lock is dropped without an error.
    play({
        {"cam:StartLockCamera(0, 0, v3(20, 0, 0), 30)", 1, "view()", "8 0 0, 30 (12 1 0)"},
        {"cam.maxCameraDistance = 5 cam:StartLockCamera(180, 0, v3(), 40) cam:StartMoveCamera(nil, nil, nil)",
         1, "view()", "5 180 0, 40 (5 1 0)"},
        {"OnMainCameraEndOp = hear('end') cam:StopLockCamera()", 1, "cam.maxCameraDistance, heard(), view()",
         "12, end false false false, 8 90 0, 60 (0 1 -8)"},
        // Without a lens it waits, and still gives back the field of view of the one that it gets.
        {"cam.CurCam = nil cam:StartLockCamera(0, 0, v3(), 30)", 1, "view()", "8 90 0, 60 (0 1 -8)"},
        {"cam.CurCam = lens", 1, "view()", "8 0 0, 30 (-8 1 0)"},
        {"cam:StopLockCamera()", 1, "view()", "8 90 0, 60 (0 1 -8)"},
        // Another lens in the middle of a shot: each gets its own back.
        {"other = node(0, 0, 0):AddComponent('Camera') other.fieldOfView = 50 cam:StartLockCamera(0, 0, "
         "v3(), 30)",
         1, "lens.fieldOfView", "30"},
        {"cam.CurCam = other", 1, "lens.fieldOfView, other.fieldOfView", "60, 30"},
        {"cam.CurCam = lens cam:StopLockCamera()", 1, "lens.fieldOfView, other.fieldOfView", "60, 50"},
    });
    expectQuietLog();
}

TEST_F(ShotsTest, AFlightComesBackToTheOldView) {
    // The path is laid out around the tower, 1 above it, so its points are (20 1 -4) and (17 5 0).
    // The camera first takes 0.5 seconds to reach the first one: the third frame is at 0.2, two
    // fifths of the way, so the field of view has gone from 60 to 52. The tenth is halfway along
    // the 0.8 seconds between the points. Looking straight down leaves no heading, and the yaw
    // holds at 89.96.
    play({
        {"cam:StartMoveCamera(flight, hero, tower)", 3, "view()", "6.4 90 0, 52 (8 1 -6.4)"},
        {"", 7, "view()", "3.2 53.02 -38.73, 29.98 (18.5 3 -2)"},
        {"", 4, "view()", "5 0 -53.13, 20 (17 5 0)"},
        {"", 2, "canLock()", "false"},
        {"", 5, "view()", "8 90 0, 60 (0 1 -8)"},
        {"", 0, "canLock()", "true"},
        {"cam:StartMoveCamera(flight, hero, tower)", 9, "lens.fieldOfView < 40", "true"},
        {"cam:StartMoveCamera(nil, nil, nil)", 6, "view()",
         "4 89.96 -0.06, 39.98 (20 1 -4)"}, // again, on its own path
        {"cam:StopMoveCamera()", 0, "lens.fieldOfView, canLock()", "60, true"},
        {"cam:StartMoveCamera(pathOf({0, 0, 0}, {0, 5, 0}), hero, tower)", 12,
         "text(select(2, cam:GetCameraParam()))", "89.96 -90"},
    });
    expectQuietLog();
}

TEST_F(ShotsTest, AFlightThatLacksSomethingEndsWithOneLine) {
    // The order matters: the sixth case destroys the tower, so the last one aims at the hero, and
    // it destroys the flight, which no later case needs.
    const struct {
        const char *start, *later, *line;
    } cases[]{
        {"hero, hero, tower", "", "no wpath component founded!"},
        {"pathOf(), hero, tower", "", "fewer than two points"},
        {"pathOf({1, 0, 0}), hero, tower", "", "fewer than two points"},
        {"flight, hero, nil", "", "'to' is missing"},
        {"flight, nil, tower", "", "'from' is missing"},
        {"flight, hero, tower", "SceneNode.Destroy(tower)", "'to' is missing"},
        {"flight, hero, hero", "SceneNode.Destroy(flight)", "its path is gone"},
    };
    for (const auto& [start, later, line] : cases) {
        log.clear();
        EXPECT_EQ(run(std::string("lateTicks = 0 cam:StartMoveCamera(") + start + ")"), "");
        frames(7);
        run(later);
        frames(3);
        // Lua evaluates from left to right, so the tick count and the field of view are read
        // before canLock changes the lens. Ten ticks show that the failure stopped no frame.
        EXPECT_EQ(run("return lateTicks, lens.fieldOfView, canLock()"), "10, 60, true") << start;
        EXPECT_TRUE(log.size() == 1 && logged(line)) << start << testing::PrintToString(log);
    }
    check({{"cam:StartMoveCamera(nil, hero, hero)", "NullReferenceException", error}});
}

} // namespace
