/*
 * Checks the small components that move a node by themselves: a spring arm and a follower, a
 * shake, a look that keeps a node in line with two others, and a marker. Rows run in order on the
 * same nodes, and each row plays its frames before its expression is compared. Most expected
 * numbers are positions that can be worked out by hand from the row's input and a frame of 0.1
 * seconds.
 */
#include "tests/app/camera/CameraGame.h"

namespace {

using RigsTest = CameraGame;

TEST_F(RigsTest, ASpringArmLagsOnItsLeashAndAFollowerDoesNot) {
    bring("rig", R"(<bundle name="rig"><asset class="SceneNode" name="Rig">
        <child name="Cart"><component class="Transform" as="cart" localEulerAngles="0 90 0" localScale="2 2 2"/></child>
        <child name="Arm"><component class="SpringArm" target="cart" offset="0 1 -1" enableRotaionLag="1" angleSpeed="5"/></child>
        <child name="Shadow"><component class="Follow" Target="cart"/></child>
      </asset></bundle>)");
    // The offset (0 1 -1) is doubled by the cart's scale and turned by its yaw of 90, so the arm
    // starts at (-2 2 0). After the jump its goal is (18 2 0), and the leash of 5 pulls it to 13
    // at once; the next frame closes 1.5 of the gap. An angle speed of 5 over 0.1 seconds covers
    // half of the 90 degrees, hence 45. Once the cart is gone the arm stays put.
    play({
        {"function part(name) return rig.transform:Find(name).sceneNode end cart, arm = part('Cart'), "
         "part('Arm')",
         0, "pose(arm)", "(-2 2 0) (1 0 0)"},
        {"cart.position = v3(20, 0, 0)", 1, "pose(arm), pose(part('Shadow'))",
         "(13 2 0) (1 0 0), (20 0 0) (1 0 0)"},
        {"", 1, "pose(arm)", "(14.5 2 0) (1 0 0)"},
        {"cart.transform.eulerAngles = v3(0, 0, 0)", 1, "text(arm.transform.eulerAngles.y)", "45"},
        {"before = pose(arm) SceneNode.DestroyImmediate(cart)", 2, "pose(arm) == before", "true"},
    });
    expectQuietLog();
}

TEST_F(RigsTest, ShakesSwingWanderAndFadeOut) {
    // The linear shake is a cosine that starts at 90 degrees and gains 45 a frame: after two
    // frames it is -1, giving -0.16 and a yaw of -0.1, read as 359.9. Four frames later it is 1,
    // halved by the fade. A second stop returns 0 because the first is already under way. The
    // random fade of 4.98 seconds is still on after 49 frames and over after 50. The cosine passed
    // to acos is held to 1, since rounding above it would give NaN.
    play({
        {R"(mount = node(0, 0, 0) shake = mount:AddComponent('ParameterizedCameraShake')
            shake:StartLinearShake(1.25, 90, v3(0.16, 0, 0), v3(0, 0.1, 0)))",
         2, "text(mount.localPosition, mount.transform.localEulerAngles.y)", "(-0.16 0 0) 359.9"},
        {"", 0, "shake:StopRandomShake(1), text(shake:StopLinearShake(1)), shake:StopLinearShakeRaw(9)",
         "0, 1.6, 0"},
        {"", 4, "text(mount.localPosition)", "(0.08 0 0)"},
        {"", 13, "shake.enabled, text(mount.localPosition)", "false, (0 0 0)"},
        {R"(shake:StartRandomShake(2, 1, 10) reach, turn = 0, 0
            function LateTickGame()
                local p = mount.localPosition
                reach = math.max(reach, math.sqrt(p.x^2 + p.y^2 + p.z^2))
                turn = math.max(turn, math.deg(math.acos(math.min(mount.transform.forward.z, 1))))
            end)",
         200, "reach > 0.2 and reach <= 2, turn > 3 and turn <= 20", "true, true"},
        {"fade = shake:StopRandomShakeRaw(0.5)", 40, "text(fade)", "4.98"},
        {"reach, turn = 0, 0", 9, "shake.enabled, reach < 0.05, turn < 0.5", "true, true, true"},
        {"", 1, "shake.enabled, pose(mount)", "false, (0 0 0) (0 0 1)"},
        {"shake:StartRandomShake(2, 0/0, 10)", 2, "shake:StopRandomShake(1), shake.enabled, pose(mount)",
         "0, false, (0 0 0) (0 0 1)"}, // it could never fade
    });
}

TEST_F(RigsTest, ALookFollowsItsNodesAndTellsOnceWhenOneIsGone) {
    // The matrix is applied along the line from the base to the bird: 5 back from the origin
    // against (0.6 0.8 0) is (-3 -4 0), and with the height dropped it is (-5 0 0). Looking
    // forward uses the base's own direction, so it works while the bird is inactive. It also
    // re-arms the notice, which is why losing the base is told again. With no event set, a loss
    // passes silently.
    play({
        {R"(drone, bird = node(1, 1, 1), node(3, 4, 0) hero.position = v3(0, 0, 0)
            look = drone:AddComponent('LookAndTransform') look.baseObj = hero
            look:AddOmbraEventListener(look.onLookAtInvalidate, hear('lost')))",
         2, "heard(), pose(drone)", ", (1 1 1) (0 0 1)"},
        {"look.lookAtObj = bird", 1, "pose(drone)", "(0 0 0) (0 0 1)"}, // a matrix of zeros
        {"look.transformMatrix = Matrix4x4.Translate(v3(0, 0, -5))", 1, "pose(drone)",
         "(-3 -4 0) (0.6 0.8 0)"},
        {"look.isHorizontal = true", 1, "pose(drone)", "(-5 0 0) (1 0 0)"},
        {"look.transformChangeType, bird.position = 1, v3(0, 7, -2)", 1, "pose(drone)", "(-5 0 0) (0 0 -1)"},
        {"bird:SetActive(false)", 3, "heard()", "lost "},
        {"look.isLookForward = true", 1, "pose(drone)", "(0 0 -5) (0 0 1)"},
        {"look.baseObj = nil", 3, "heard()", "lost "},
        {"look.baseObj, look.onLookAtInvalidate = hero, nil", 1, "heard()", ""},
        {"SceneNode.Destroy(hero)", 3, "heard()", ""},
    });
    expectQuietLog();
}

TEST_F(RigsTest, AMarkerFarAheadComesNearer) {
    // With a reference object the target counts from it: (0 3 20) plus (4 0 2) is (4 3 22), and
    // the marker is put halfway to the eye at (0 1 -8), which is (2 2 7). Without a lens it keeps
    // its last place.
    play({
        {"flag = node(0, 0, 0) marker = flag:AddComponent('WalkingTarget') marker.targetPosition = v3(4, 0, "
         "2)",
         1, "text(flag.position)", "(4 0 2)"},
        {"marker.referenceObj = node(0, 3, 20)", 1, "text(flag.position)", "(2 2 7)"},
        {"cam.CurCam, marker.referenceObj = nil, nil", 1, "text(flag.position)", "(2 2 7)"},
    });
}

} // namespace
