/*
 * Plays a small scripted game frame by frame and compares what it reports about colliders,
 * walking, animation, bundle loading and touches. The fixture puts its files into the game's
 * folder, then starts the game with a preload script whose globals, such as `height` and `round`,
 * the tests use later. A test changes the scene through `run`, lets time pass with `frames` and
 * reads the outcome with `check`, which compares the returned values as text. Lua globals outlive
 * a call, so later rows depend on the ones before them.
 */
#include "tests/support/GameTest.h"
#include "world/KZUtility.h"

using namespace OmbraEngine;

namespace {

// The sound lasts 200 / 100 = 2 seconds, longer than the frames its test plays after loading, so
// silence there can't come from the clip's own end. The clip of Big sets the collider's radius to
// 3, which lets a test see the state as a height.
constexpr std::string_view heroText = R"(<bundle name="hero">
  <asset class="SceneNode" name="Hero">
    <component class="Animator" controller="moves"/>
    <component class="SphereCollider"/>
    <component class="AudioSource" clip="shout"/>
  </asset>
  <asset class="AudioClip" as="shout" sampleFrequency="100" lengthInSamples="200"/>
  <asset class="AnimatorController" as="moves">
    <parameters><item name="swell" kind="9"/></parameters>
    <layers><item name="Base"><states>
      <item name="Idle">
        <transitions><item destination="Big"><conditions><item parameter="swell"/></conditions></item></transitions>
      </item>
      <item name="Big" clip="big"/>
    </states></item></layers>
  </asset>
  <asset class="AnimationClip" as="big">
    <curves><item type="SphereCollider" property="radius"><curve><keys><item value="3"/></keys></curve></item></curves>
  </asset>
</bundle>)";

// A game that stands on the sample's meadow. Its frames last a tenth of a second.
class WorldTest : public GameTest {
protected:
    WorldTest() {
        // The bundle and the maps have to be on disk before `start`, since `StartGame` creates the
        // scene 'meadow' from them.
        write("assets/models/hero.ombext", heroText);
        std::filesystem::copy("sample/assets/maps", folder / "assets/maps",
                              std::filesystem::copy_options::recursive);
        // A mask of -1 has each bit set, so all layers count as ground until a test narrows it.
        // `height` looks from y = 20, so it sees only what lies below that.
        start({{"preload", R"(
            local function nothing() end
            EarlyTickGame, TickGame, LateTickGame, ReleaseGame = nothing, nothing, nothing, nothing
            function GetGameDataSendFilter() return {} end
            function StartGame()
                SceneManager.SetActiveScene(SceneManager.CreateScene('meadow'))
                KZUtility.SupportPlaneRaycastMask = -1
            end
            function round(number) return math.floor(number * 100 + 0.5) / 100 end
            function height(x, z) return round(GameUtil.GetSupportPlaneHeight(nil, v3(x, 20, z))) end
            return function() return true end)"}});
        // Lines from the start don't belong to a test; some tests end by expecting an empty log.
        log.clear();
    }
    // The mask is static and would otherwise carry over into the next test.
    ~WorldTest() override { KZUtility::SupportPlaneRaycastMask = 0; }

    void frames(int count) {
        while (count-- > 0) frame();
    }
};

// Tops follow from centre and half size: the ledge's is 0.5 + 1.5 = 2, the pond's 0.5, and -1
// stands for no ground. The wall's near face is at z = 6 - 1 = 5, and at 8 once it has moved, with
// no frame in between. Without layer 4 in the mask the pond no longer counts, so the height there
// falls to 0.
TEST_F(WorldTest, CollidersCarryAndTheMapSaysWhereOneMayWalk) {
    check({
        {R"(function box(center, size, layer)
                local node = SceneNode.SceneNode('box')
                node.position, node.layer = center, layer
                node:AddComponent('BoxCollider').size = size
                return node
            end
            ground, ledge = box(v3(0, -1, 0), v3(100, 2, 100), 8), box(v3(10, 0.5, 0), v3(4, 3, 4), 9)
            wall, pond = box(v3(0, 2, 6), v3(9, 4, 2), 9), box(v3(0, 0, 16), v3(16, 1, 16), 4)
            return height(0, 0), height(10, 0), height(0, 16), height(500, 0))",
         "0, 2, 0.5, -1"},
        {"function ahead() return KZUtilityForLua.RaycastSimple(nil, v3(0, 1, 0), v3(0, 0, 1), 50, 2^9) end "
         "return ahead()",
         "true, 5"},
        {"wall.position = v3(0, 2, 9) return ahead()", "true, 8"},
        {"KZUtility.SupportPlaneRaycastMask = 2^8 + 2^9 return height(0, 16)", "0"},
        {"return GameUtil.CheckLinePointAvailable(v3(-12, 0, 16.5), v3(12, 0, 16.5))", "false, -8, 16.5"},
        {"return GameUtil.CheckLinePointAvailableInThinMode(v3(-12, 0, 16.5), v3(12, 0, 16.5))",
         "true, 11.5, 16.5"},
    });

    // Settings stay in force from one call to the next, so the order of the three expectations
    // matters. The ledge's near face is at x = 8, half a unit ahead of the start.
    const auto stepsOnTheLedge = [&](const char* settings) {
        EXPECT_EQ(run(settings), "");
        using enum KZObjectMoveStyle;
        return KZUtility::TryMove({7.5f, 0, 0}, {1, 0, 0}, OnGround, Jump, 0).dest;
    };
    // A rise of 2 is within the ignored 2.5, so the whole step is taken and ends on top of the
    // ledge.
    EXPECT_EQ(stepsOnTheLedge("GameUtil.SetMoveIgnoreHeight(2.5)"), Vector3(8.5f, 2, 0));
    EXPECT_EQ(stepsOnTheLedge("GameUtil.SetMoveIgnoreHeight(1) GameUtil.SetMoveClimbAngle(80)"),
              Vector3(7.95f, 0, 0));
    // The ignored height is still 1 here; only the angle differs from the call before.
    EXPECT_EQ(stepsOnTheLedge("GameUtil.SetMoveClimbAngle(45)"), Vector3(7.5f, 0, 0));
}

TEST_F(WorldTest, AClipOfAScriptMovesColoursCallsAndFadesIntoAnother) {
    ASSERT_EQ(run(R"(
        node = SceneNode.SceneNode('lamp')
        light, slider, a = node:AddComponent('Light'), node:AddComponent('Slider'), node:AddComponent('Animation')
        local function clip(name, from, to)
            local clip = AnimationClip.AnimationClip()
            clip:SetCurve('', node.transform:GetType(), 'localPosition.x', AnimationCurve.Linear(0, from, 1, to))
            a:AddClip(clip, name)
            return clip
        end
        local walk, event = clip('walk', 0, 10), AnimationEvent.AnimationEvent()
        walk:SetCurve('', light:GetType(), 'color.r', AnimationCurve.Linear(0, 1, 1, 0))
        event.time, event.functionName, event.floatParameter = 0.15, 'set_value', 0.75
        walk:AddEvent(event)
        clip('stand', 100, 100)
        a:Play_4('walk')
        function LateTickGame() x = round(node.localPosition.x) end)"),
              "");
    frames(2);
    // After 0.2 seconds the line from 0 to 10 is at 2 and the red from 1 to 0 at 0.8. The event at
    // 0.15 has passed, so the slider has its value.
    check({{"a:CrossFade_2('stand', 0.4) return x, round(light.color.r), slider.value", "2, 0.8, 0.75"}});
    frames(2);
    // Half of the 0.4 seconds of fading is over: walk has gone on to 4, and 4 * 0.5 + 100 * 0.5 =
    // 52.
    check({{"return x", "52"}});
    frames(3);
    check({{"return x, a:IsPlaying('walk')", "100, false"}});
    EXPECT_TRUE(log.empty()) << log[0];
}

TEST_F(WorldTest, AModelOfABundleFollowsATriggerAndOutlivesItsAssets) {
    // The load ends in a later frame, so the loop below runs until the callback has set `hero`, or
    // until an error is logged. The id is kept for the release.
    run("GameUtil.SetLoadTimeLimit(1) id = GameUtil.AsyncLoadManually('models/hero.ombext', "
        "function(_, template) hero = template:Instantiate() end)");
    while (log.empty() && run("return hero") == "nil") frame();
    // The trigger is set, but no frame has run yet, so the state is still Idle and the sphere has
    // its first radius.
    check(
        {{"a, sound = hero:GetComponent('Animator'), hero:GetComponent('AudioSource') a:SetTrigger('swell') "
          "return a:CheckAnimatorStateByName(0, 'Idle'), height(0, 0), sound.isPlaying",
          "true, 0.5, true"}});
    frame();
    check(
        {{"return a:CheckAnimatorStateByName(0, 'Big'), height(0, 0), sound.position > 0", "true, 3, true"}});
    run("GameUtil.AsyncReleaseManually(id)");
    frames(5);
    // The release takes the controller and the sound away, but the radius the clip wrote last
    // stays on the collider.
    check({{"return a.controller, a.layerCount, sound.isPlaying, height(0, 0)", "nil, 0, false, 3"}});
    EXPECT_TRUE(log.empty()) << log[0];
}

TEST_F(WorldTest, TheScriptsFollowATouchFromItsBeginningToItsEnd) {
    run("seen = '' function TickGame() for _, touch in ipairs(Input.get_touches()) do "
        "seen = seen .. touch.phase .. '@' .. touch.position.x .. ' ' end end");
    engine.input.setTouches({{.position{1, 0}}});
    frames(2);
    engine.input.setTouches({{.position{2, 0}, .phase = TouchPhase::Moved}});
    frame();
    engine.input.setTouches({{.position{3, 0}, .phase = TouchPhase::Ended}});
    frames(2);
    // The second frame without news turns phase 0 into 2, and an ended touch is gone a frame
    // later, so 3 appears once.
    check({{"return seen, TouchPhase.Ended", "0@1 2@1 1@2 3@3 , 3"}});
}

} // namespace
