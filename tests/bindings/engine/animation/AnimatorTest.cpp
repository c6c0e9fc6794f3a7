/*
 * Drives the animator from Lua chunks and compares what they return or log with expected strings.
 * The bundle text supplies a node with an animator, a controller with two layers, an override
 * controller, a logger and three clips, and the fixture hands these to Lua as globals. Chunks set
 * parameters, play or fade states and step time by fixed amounts, so the expected numbers can be
 * worked out from the curves in the bundle. Rows under check build on the rows before them, while
 * rows under checkEach count on a fresh animator. Tests that need reference counts or a component
 * of their own do part of the work in C++.
 */
#include "engine/animation/Animator.h"

#include "engine/animation/AnimatorOverrideController.h"
#include "host/scene/AnimatorStateLogger.h"
#include "tests/bindings/engine/animation/AnimationFixture.h"
#include "tests/support/Bundle.h"
#include "tests/support/Pairs.h"

using namespace OmbraEngine;

namespace {

// Idle stands at 100 for a second, Jump goes from 0 to 8 in two; the layer Arms holds 20.
constexpr std::string_view heroText = R"(<bundle name="hero">
  <asset class="SceneNode" name="Hero">
    <component class="Animator" controller="moves"/>
    <component class="Lantern"/>
  </asset>
  <asset class="AnimatorController" as="moves">
    <parameters>
      <item name="jump" kind="9"/><item name="pace" defaultValue="0.5"/><item name="mood" kind="3"/>
      <item name="dead" kind="4"/><item name="aim" kind="10"/>
    </parameters>
    <layers>
      <item name="Base" defaultState="Idle">
        <states>
          <item name="Jump" clip="jump" tag="air">
            <transitions><item destination="Idle" exitTime="0.75" duration="0.25" hasFixedDuration="0"/></transitions>
            <behaviours><item value="logger"/></behaviours>
          </item>
          <item name="Idle" clip="idle"><transitions>
            <item destination="Jump" duration="1"><conditions><item parameter="jump"/></conditions></item>
            <item destination="Land">
              <conditions><item parameter="pace" mode="3" threshold="1"/><item parameter="mood" mode="6" threshold="2"/></conditions>
            </item>
          </transitions></item>
          <item name="Land" clip="jump" speed="-2"/>
          <item name="Odd"><transitions>
            <item destination="Idle"><conditions><item parameter="pace" mode="6"/></conditions></item>
          </transitions></item>
          <item name="Dead"/>
        </states>
        <anyStateTransitions>
          <item destination="Dead" canTransitionToSelf="0"><conditions><item parameter="dead"/></conditions></item>
        </anyStateTransitions>
      </item>
      <item name="Arms" weight="0"><states><item name="Hold" clip="hold"/></states></item>
    </layers>
  </asset>
  <asset class="AnimatorOverrideController" as="calm" baseController="moves">
    <clipPairs><item baseClip="idle" overrideClip="hold"/></clipPairs>
  </asset>
  <asset class="AnimatorStateLogger" as="logger" ShowName="up"/>
  <asset class="AnimationClip" as="idle" name="idle" wrapMode="2">
    <curves><item type="Transform" property="localPosition.x"><curve><keys><item time="1" value="100"/></keys></curve></item></curves>
  </asset>
  <asset class="AnimationClip" as="hold" name="hold">
    <curves><item type="Transform" property="localPosition.x"><curve><keys><item value="20"/></keys></curve></item></curves>
  </asset>
  <asset class="AnimationClip" as="jump" name="jump">
    <curves><item type="Transform" property="localPosition.x">
      <curve><keys><item outTangent="4"/><item time="2" value="8" inTangent="4"/></keys></curve>
    </item></curves>
    <events><item time="0.5" functionName="Text" stringParameter="hop"/></events>
  </asset>
</bundle>)";

// prepare() leaves a new copy of the hero in the globals node, a and lantern, which the chunks use
// without passing them around. Changing one of these names or the bundle's numbers shifts
// expectations in many tests at once.
class AnimatorTest : public AnimationFixture {
protected:
    AnimatorTest() {
        give("hero", bundle.asset<SceneNode>());
        // The bundle's "as" names become the Lua globals of the same name, so chunks can write
        // a.controller = calm or compare clips directly.
        for (const char* name : {"moves", "calm", "idle", "hold", "jump"})
            give(name, bundle.find<Object>(name));
        // state() asks for four names in turn and adds '>' while layer 0 is in a transition, so
        // "Idle>" means Idle is still the current state but is being left. If none of the four
        // fits, it returns no value at all, not nil, which shortens the result string. at() gives
        // normalized time: 0.5 is half way through the clip, whatever its length in seconds.
        EXPECT_EQ(run(R"(
            function prepare()
                node = SceneNode.Instantiate(hero)
                a, lantern = node:GetComponent('Animator'), node:GetComponent('Lantern')
                return a
            end
            function state()
                for _, name in ipairs{'Idle', 'Jump', 'Land', 'Dead'} do
                    if a:CheckAnimatorStateByName(0, name) then return name .. (a:IsInTransition(0) and '>' or '') end
                end
            end
            function at() return a:GetCurrentAnimatorStateInfo(0).normalizedTime end
            function overrides()
                local o = AnimatorOverrideController.AnimatorOverrideController()
                o.baseController = moves
                return o
            end)"),
                  "");
        // Loading must leave the log empty, because later tests count its entries or compare it
        // whole.
        EXPECT_TRUE(log.empty()) << log[0];
    }

    // As a member it is built after the base fixture and before the constructor's body, which
    // already reads assets from it. The list names the types that the text's class attributes
    // refer to.
    const TestBundle bundle{heroText,
                            {&Animator::Type, &AnimatorController::Type, &AnimatorOverrideController::Type,
                             &AnimatorStateLogger::Type, &AnimationClip::Type, &Lantern::Type}};
};

TEST_F(AnimatorTest, EachPairReadsBack) {
    give("body", make<Avatar>().get());
    EXPECT_EQ(run(eachPair(
                  Animator::Type, "prepare()",
                  {.values = "controller = calm, avatar = body", .linked = "updateMode animateInPhysics"})),
              "");
    // The goal position is set with two coordinates, and the third reads back as 0. Hint 3 stays
    // at 0 although goal 3 has moved, so the two sets of positions are kept apart.
    checkEach({
        {"a:expand_SetIKGoalPosition(AvatarIKGoal.RightHand, 1, 2) return a:GetIKHintPosition(3).x, "
         "a:expand_GetIKGoalPosition(3)",
         "0, 1, 2, 0"},
        {"a:GetIKGoalPositionWeight(-1)", "ArgumentOutOfRange", error},
        {"return HumanBodyBones.Jaw, HumanBodyBones.RightThumbProximal, a:GetBoneTransform(0)",
         "23, 39, nil"},
    });
}

// Follows one round trip, Idle to Jump by trigger and back by exit time, with the clock running on
// from row to row.
TEST_F(AnimatorTest, ATriggerLeadsToAStateAndItsExitTimeBack) {
    // The first step only starts the one-second fade, so x is still 100, and the trigger is used
    // up. Half a second later Jump is at 0.5 s with value 2, and half of 100 plus half of 2 makes
    // 51; the event at 0.5 s has fired too. Another half second ends the fade with Jump at 1 s,
    // value 4, normalized time 0.5. The exit time 0.75 is 1.5 s of the two-second clip, and the
    // duration 0.25 is a fraction of it as well, so 0.5 s more brings Idle back.
    check({
        {"prepare() a:SetTrigger('jump') step(0.25) return state(), a:GetBool('jump'), x()",
         "Idle>, false, 100"},
        {"step(0.5) local next = a:GetNextAnimatorClipInfo_2(0, {})[1] return x(), next.clip.name, "
         "next.weight, lantern.heard",
         "51, jump, 0.5, hop"},
        {"step(0.5) return state(), x(), a:CheckAnimatorStateByName(0, 'Base.Jump')", "Jump, 4, false"},
        {"local info = a:GetCurrentAnimatorStateInfo(0) return info:IsName('Base.Jump'), "
         "info:IsName('Jump'), info:IsTag('air')",
         "true, true, true"},
        {"local all = {a:ExpandGetCurrentAnimatorStateInfo(0)} local hash = Animator.StringToHash "
         "return #all, all[1] == hash('Base.Jump'), all[2], all[3], all[4], all[5] == hash('Jump'), all[8] "
         "== hash('air')",
         "8, true, 2, false, 0.5, true, true"},
        {"step(0.5) local first = state() step(0.25) local second = state() step(0.25) return first, second, "
         "state()",
         "Jump>, Jump>, Idle"},
        {"return Animator.StringToHash('a'), a:ExpandGetNextAnimatorStateInfo(0)",
         "-468965076, 0, 0, false, 0, 0, 0, 0, 0"},
    });
}

// The bundle's transitions out of Idle and Odd, and the one to Dead from any state, cover the
// cases: a trigger, two conditions that must both hold, and a comparison that its parameter's type
// does not allow.
TEST_F(AnimatorTest, Conditions) {
    // Land needs pace above 1 and mood equal to 2; a pace of exactly 1 is not enough. When dead
    // and jump are both set, the transition from any state goes first and the jump trigger stays
    // set for later. Once the fade to Jump has begun, dead has to wait until that second is over.
    // A setter whose type differs from the parameter's changes nothing, so SetFloat on mood leaves
    // 0. Damping moves pace from 0.5 only part of the way to 1.
    checkEach({
        {"a:SetFloat('pace', 2) step(0) local first = state() a:SetInteger('mood', 2) step(0) return first, "
         "state()",
         "Idle, Land"},
        {"a:SetInteger('mood', 2) a:SetFloat_3(Animator.StringToHash('pace'), 1) step(0) return state()",
         "Idle"},
        {"a:SetTrigger('jump') a:ResetTrigger('jump') step(0) return state()", "Idle"},
        {"a:SetTrigger('jump') a:SetBool('dead', true) step(0) step(0.5) return state(), at(), "
         "a:GetBool('jump')",
         "Dead, 0.5, true"},
        {"a:SetTrigger('jump') step(0) a:SetBool('dead', true) step(0.5) local first = state() step(0.5) "
         "return first, state()",
         "Idle>, Dead"},
        {"a:Play_2('Odd') a:Evaluate(0)",
         "mode not match type Equals   Float: a condition on \"pace\" of Hero", error},
        {"a:SetFloat_2('pace', 1, 1, 0.25) local pace = a:GetFloat('pace') return pace > 0.5 and pace < 0.75",
         "true"},
        {"a:expand_SetVector('aim', 1, 2, 3) return a.parameterCount, #a.parameters, a:GetParameter(5), "
         "a:GetVector('aim').z",
         "5, 5, nil, 3"},
        {"a:SetFloat('mood', 3) a:SetBool('none', true) return a:GetInteger('mood'), a:GetBool('none')",
         "0, false"},
    });
    // The unknown name used in the last row raises no Lua error; it is reported in the log
    // instead.
    EXPECT_TRUE(logged("has no parameter \"none\""));
}

// Checks the messages for curves and parameters that find no target, and that they are not
// repeated needlessly.
TEST_F(AnimatorTest, SaysWhatItMisses) {
    // Both clips are sampled on two nodes, which makes four failed lookups, yet the log gets one
    // message for each clip. The other two come from the animators: bare had its controller taken
    // away, while the controller of a was destroyed under it, and the messages tell these cases
    // apart.
    run(R"(
        prepare()
        other = SceneNode.Instantiate(hero)
        for name, at in pairs{wave = {'Arm'}, nod = {'', 'localPosition.w'}} do
            local clip = line(0, 1, at[2], at[1])
            clip.name = name
            for _, one in ipairs{node, other} do clip:Sample(one, 0) end
        end
        bare = other:GetComponent('Animator')
        bare.controller = nil
        SceneNode.DestroyImmediate(moves, true)
        for _, one in ipairs{a, bare} do one:SetBool('dead', true) end)");
    // The exact count is what shows that sampling the second node added nothing. pairs visits wave
    // and nod in no fixed order, so the checks after this search the whole log instead of using
    // positions.
    ASSERT_EQ(log.size(), 4u) << testing::PrintToString(log);
    EXPECT_TRUE(
        logged("wave (OmbraEngine.AnimationClip) has a curve for OmbraEngine.Transform.localPosition.x "
               "at \"Arm\", but Hero (OmbraEngine.SceneNode) has no such node"));
    EXPECT_TRUE(logged("localPosition.w at \"\", but Hero (OmbraEngine.SceneNode) has no such property"));
    EXPECT_TRUE(logged("has no parameter \"dead\": it has no controller"));
    EXPECT_TRUE(logged("has no parameter \"dead\": its controller was destroyed"));
}

// Covers the calls that change state without the controller's conditions, with start times and
// fade lengths given in seconds or as fractions.
TEST_F(AnimatorTest, PlayingAndFading) {
    // Playing the state that already runs keeps its time: 0.25 of two seconds plus 0.5 s is 1 s,
    // so x is 4, not 2. Land runs backwards at double speed, so after 0.25 s the clip is read at
    // 1.5 s, value 6, while the normalized time counts up to 0.25. CrossFade_3 takes 0.5 as a
    // fraction of Jump's two seconds, hence a one-second fade that is half done at 51. A second
    // fade to the same target does not start over. The Arms layer at weight 0.25 gives 100 * 0.75
    // + 20 * 0.25 = 80.
    checkEach({
        {"a:Play_3('Jump', 0, 0.25) a:Play_2('Base.Jump') a:Evaluate(0.5) return x()", "4"},
        {"a:PlayInSeconds_4(Animator.StringToHash('Jump'), -1, 0.5) return at()", "0.25"},
        {"a:Play_2('Land') step(0.25) return x(), at()", "6, 0.25"},
        {"a:Play_2('Jump') a:CrossFade_3('Idle', 0.5) step(0.5) return x()", "51"},
        {"a:CrossFadeInSeconds_4('Jump', 2, 0, 1, 0.5) step(0) return x()", "52"},
        {"for i = 1, 2 do a:CrossFadeInSeconds_3('Jump', 0.5) step(0.25) end return state()", "Jump"},
        {"a:SetTrigger('jump') step(0) a:Play_2('Land') return state()", "Land"},
        {"a:Play('Jump', 1) a:Play_2('Nowhere') return state(), a:GetLayerName(2), a:GetLayerIndex('Arms')",
         "Idle, nil, 1"},
        {"a:SetLayerWeight(1, 0.25) step(1) return x()", "80"},
        {"a.speed = 2 Time.timeScale = 0 step(0.5) a.updateMode = AnimatorUpdateMode.UnscaledTime step(0.25) "
         "Time.timeScale = 1 return at()",
         "0.5"},
        {"a.fireEvents = false a:Play_2('Jump') step(1) return lantern.heard", ""},
        {"a:CrossFade_4('Jump', 1/0, 0, 0/0, 0/0) a:Evaluate(0/0) a.speed = 1/0 step(1) return x()", "100"},
        {"SceneNode.DestroyImmediate(node) local ani = a node = nil ani:SetBool('dead', true)",
         "ArgumentNullException: ani", error},
    });
}

TEST_F(AnimatorTest, ItKeepsItsStateWhileInactiveAndThenStartsAnew) {
    // Disabling the component only pauses it, so Jump is still there at time 0 afterwards.
    // Deactivating the node also keeps state and parameters readable, but activating it again
    // starts from Idle. The stored hero itself is never initialized; only its copies run.
    checkEach({
        {"a:Play_2('Jump') a:SetInteger('mood', 3) node:SetActive(false) step(1) return a.initialized, "
         "state(), a:GetInteger('mood')",
         "true, Jump, 3"},
        {"a:Play_2('Jump') node:SetActive(false) node:SetActive(true) return state()", "Idle"},
        {"a:Play_2('Jump') a.enabled = false step(1) a.enabled = true return state(), at()", "Jump, 0"},
        {"a:Play_2('Jump') a.controller = nil step(1) return a.initialized, a.layerCount", "false, 0"},
        {"return hero:GetComponent('Animator').initialized", "false"},
    });
}

// It comes before the animator on its node, and so hears of the activation first.
struct Restorer final : Behaviour {
    // Behaviours are told apart by this static description, which type() returns, so a local test
    // component needs one of its own.
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    void OnEnable() override {
        if (Animator* animator = sceneNode()->GetComponent<Animator>()) animator->Play("Jump");
    }
};
// constinit makes the compiler refuse a description that would need code at start-up, so it is
// complete before other static objects are built.
constinit TypeInfo Restorer::Type{describe<Restorer, Behaviour>("Restorer")};

// Starting anew on activation must not wipe out a state that a neighbour has asked for during that
// same activation.
TEST_F(AnimatorTest, ANeighbourRestoresItBeforeItsOwnOnEnable) {
    SceneNode* node = SceneNode::Create();
    // The order of the two AddComponent calls is the point of the test. No animator exists when
    // Restorer is added, which is why its OnEnable checks for null.
    node->AddComponent<Restorer>();
    Animator& animator = *node->AddComponent<Animator>();
    animator.controller = bundle.find<AnimatorController>("moves");
    // Off and on again gives a second activation, now with an animator and a controller in place.
    // Without it Restorer would have had nothing to play on.
    node->SetActive(false);
    node->SetActive(true);
    EXPECT_TRUE(animator.GetCurrentAnimatorStateInfo(0).IsName("Jump"));
}

// Destroying a controller must release its clips at once, even while an animator is in the middle
// of playing one of them.
TEST_F(AnimatorTest, ADestroyedControllerLetsGoOfItsClipsWhileAnAnimatorRunsIt) {
    run("prepare() a:Play_2('Jump') step(0.5)");
    // The Ref keeps the controller object itself in memory, so that what is tested is the
    // destruction and not the release of the last reference.
    const Ref<AnimatorController> moves = bundle.find<AnimatorController>("moves");
    // A Weak pointer, so that the test does not hold the clip by itself. The clip of the state
    // listed first, Jump, comes first in the list.
    const Weak<AnimationClip> jump = moves->clips().at(0);
    const int users = jump->references();
    EngineObject::DestroyImmediate(moves.get(), true);
    // Compared with "fewer" and not with zero, since others, such as the bundle, may still hold
    // the clip.
    EXPECT_LT(jump->references(), users);
    // The animator must outlive its controller: setting a trigger and stepping raise no error.
    // state() finds no name and returns nothing, so the expected string has two values.
    check({{"a:SetTrigger('jump') step(0.5) return a.initialized, a.layerCount, state()", "false, 0"}});
}

TEST_F(AnimatorTest, Overrides) {
    // A swap in mid-play keeps the normalized time: 0.25 s of two is 0.125, and 0.125 s more on a
    // one-second line makes 0.25, where 0 to 16 stands at 4. overrideCount gives 3 with no
    // override left, so it counts the base clips. A table with one bad value is refused whole,
    // leaving idle as it was. Two controllers can't be each other's base, since looking up a clip
    // would never end.
    checkEach({
        {"a.controller = calm step(0) return x(), #calm.animationClips, calm.animationClips[2].name",
         "20, 3, hold"},
        {"local o = overrides() a.controller = o a:Play_2('Jump') step(0.25) "
         "o:setOverridedClipByName('jump', line(0, 16)) "
         "step(0.125) return x()",
         "4"},
        {"local o = overrides() o:assignOverrideClips(calm) local first = o:getOverridedClip('idle').name "
         "o:resetOverrideClips() return first, o:getOverridedClip('idle').name, o:getOverridedClip('none')",
         "hold, idle, nil"},
        {"local o = overrides() o.clipPairs = calm.clipPairs local first = o:getOverridedClip('idle').name "
         "o:setOverridedClip(idle, nil) return first, o:getOverridedClip('idle').name, o.overrideCount",
         "hold, idle, 3"},
        {"local o = overrides() local ok = pcall(o.setMultiOverridedClips, o, {[idle] = hold, [jump] = 1}) "
         "o:setMultiOverridedClips{[jump] = hold} return ok, o:getOverridedClip('idle').name, "
         "o:getOverridedClip('jump').name",
         "false, idle, hold"},
        {"overrides():assignOverrideClips(nil)", "ArgumentNullException: other", error},
        {"local o, p = overrides(), overrides() o.baseController = p p.baseController = o",
         "can't build on itself", error},
    });
}

TEST_F(AnimatorTest, TheLoggerKnowsOnlyTheLocalPlayer) {
    // visit() enters and leaves Jump, the one state with the logger attached. step(0) runs a frame
    // without letting time pass, so no exit time can interfere.
    run("function visit() a:Play_2('Jump') step(0) a:Play_2('Idle') step(0) end prepare() node.name = 'Hero' "
        "visit()");
    // The same visit, made while the node has no parent, has to stay silent.
    EXPECT_TRUE(log.empty());
    run("node.parent = SceneNode.SceneNode('HostPlayer') visit()");
    // The text in front of the brackets is the logger's ShowName from the bundle, and the number
    // is the hash of the full path with the layer's name, not of "Jump" alone.
    const std::string rest =
        fmt::format(", animator: Hero, layer: 0, state: up({})", animatorHash("Base.Jump"));
    EXPECT_EQ(log, (std::vector{"Entering" + rest, "Leaving" + rest}));
}

} // namespace
