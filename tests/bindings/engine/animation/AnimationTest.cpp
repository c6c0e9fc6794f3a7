/*
 * Checks how Animation plays, mixes, queues and stores clips, by stepping known amounts of time
 * and reading where the node ends up. Two clips serve as measures: `walk` takes x from 0 to 8 in
 * one second, so x is 8 times the clip's time, and `stand` holds x at 100, so a mixed value shows
 * the weight of each. Cases given to checkEach start with a fresh node and fresh clips, while
 * cases given to check carry on from one another.
 */
#include "engine/animation/Animation.h"

#include "tests/bindings/engine/animation/AnimationFixture.h"
#include "tests/support/Bundle.h"
#include "tests/support/Pairs.h"

using namespace OmbraEngine;

namespace {

class AnimationTest : public AnimationFixture {
protected:
    AnimationTest() {
        // add() and prepare() return what they make, so that calls can be chained, as in
        // prepare():State('walk'). event() fills in a parameter of each kind, and the receiving
        // method's argument type decides which one is used. It takes the global `node`, so
        // prepare() has to come first.
        EXPECT_EQ(run(R"(
            function add(name, clip) a:AddClip(clip, name) return a:State(name) end
            function event(state, time, method, text)
                local e = AnimationEvent.AnimationEvent()
                e.time, e.functionName, e.stringParameter = time, method, text
                e.floatParameter, e.integerParameter, e.objectParameter = 0.5, 7, node
                state.clip:AddEvent(e)
            end
            function prepare()
                node = SceneNode.SceneNode('node')
                lantern, a = node:AddComponent('Lantern'), node:AddComponent('Animation')
                walk, stand = add('walk', line(0, 8)), add('stand', line(100, 100))
                return a
            end
            prepare())"),
                  "");
    }
};

TEST_F(AnimationTest, EachPairReadsBack) {
    give("box", make<Box<Bounds>>(Bounds{{1, 2, 3}, {4, 5, 6}}).get());
    // One set of options serves all four types, although a property such as objectParameter
    // belongs to only one of them.
    const PairOptions options{
        .values = "clip = line(0, 1), localBounds = box, objectParameter = node",
        .linked = "animateOnlyIfVisible cullingType, time normalizedTime, speed normalizedSpeed",
        .skipped = "events"};
    EXPECT_EQ(run(eachPair(Animation::Type, "prepare()", options)), "");
    EXPECT_EQ(run(eachPair(AnimationState::Type, "prepare():State('walk')", options)), "");
    EXPECT_EQ(run(eachPair(AnimationClip::Type, "line(0, 1)", options)), "");
    EXPECT_EQ(run(eachPair(AnimationEvent::Type, "AnimationEvent.AnimationEvent()", options)), "");
}

TEST_F(AnimationTest, AClipMovesANodeDrivesAColourAndCallsAComponent) {
    // After 0.25 s x is 2, and y keeps its 3 because no curve drives it. The event at 0.2 already
    // hears a red of 0.25, so curves are written for the whole step before events are sent. The
    // curve for 'nobody' finds no node and leaves alpha at 1. Setting a nil curve removes it, so x
    // stays at 2 while the colour goes on.
    check({
        {"walk.clip:SetCurve('', LanternType, 'color.r', AnimationCurve.Linear(0, 0, 1, 1)) "
         "walk.clip:SetCurve('', LanternType, 'color.b', AnimationCurve.Linear(0, 1, 1, 0)) "
         "walk.clip:SetCurve('nobody', LanternType, 'color.a', AnimationCurve.Linear(0, 0, 1, 1)) "
         "event(walk, 0.2, 'Red') node:expand_set_localPosition(0, 3, 0) a:Play_4('walk') step(0.25) "
         "return x(), node.localPosition.y, lantern.heard, lantern.writes, lantern:expand_get_color()",
         "2, 3, [0.25], 1, 0.25, 0.5, 0.75, 1"},
        {"walk.clip:SetCurve('', TransformType, 'localPosition.x', nil) step(0.25) return x(), "
         "lantern.writes",
         "2, 2"},
        {"line(0, 8):Sample(node, 0.75) return x()", "6"},
    });
}

TEST_F(AnimationTest, WrapModes) {
    // Once ends on the last pose and rewinds to 0, whereas Loop lets its time grow past 1. Frames
    // 15 to 45 last 0.5 s, so a new clip has 60 frames a second. In the last case frames 1 to 3 at
    // 4 a second run from x = 2 to 6, and the loop flag adds one frame that leads back to 2; 0.625
    // s into the part is the middle of that frame, hence 4.
    checkEach({
        {"a:Play_4('walk') step(1.25) return x(), a.isPlaying, walk.time", "8, false, 0"},
        {"walk.wrapMode = WrapMode.Loop a:Play_4('walk') step(2.25) return x(), walk.normalizedTime",
         "2, 2.25"},
        {"a.wrapMode = WrapMode.PingPong a:Play_4('walk') step(1.25) return x()", "6"},
        {"walk.wrapMode = WrapMode.ClampForever a:Play_4('walk') step(3) return x(), a.isPlaying", "8, true"},
        {"walk.speed, walk.time = -1, 1 a:Play_4('walk') step(0.25) local at = x() step(1) return at, x(), "
         "a.isPlaying",
         "6, 0, false"},
        {"a:AddClip_3(walk.clip, 'part', 15, 45) a:Play_4('part') step(0.25) return x(), "
         "a:State('part').length",
         "4, 0.5"},
        {"walk.clip.frameRate = 4 a:AddClip_2(walk.clip, 'part', 1, 3, true) a:Play_4('part') step(0.25) "
         "local at = x() step(0.375) return at, x()",
         "4, 4"},
    });
}

TEST_F(AnimationTest, Mixing) {
    // Halfway through the fade x is 0.5 * 100 + 0.5 * 2 = 51. Calling CrossFade again does not
    // restart it, so four steps of 0.125 complete it. Weights 1 and 3 on one layer are divided by
    // their sum: (4 + 300) / 4 = 76. A higher layer takes its weight first and leaves the rest to
    // the one below: 0.25 * 100 + 0.75 * 4 = 28. The additive clip counts from its own first
    // value, so 50 to 54 adds 2 at 0.5 s to the node's 1, without piling up over frames.
    // Synchronized speeds 1 and 3 average 2, so 0.125 s moves both to 0.25.
    checkEach({
        {"a:Play_4('stand') a:CrossFade_2('walk', 0.5) step(0.25) local at = x() step(0.25) "
         "return at, x(), a:IsPlaying('stand')",
         "51, 4, false"},
        {"a:Play_4('stand') for i = 1, 4 do a:CrossFade_2('walk', 0.5) step(0.125) end return walk.weight",
         "1"},
        {"a:Play_4('walk') a:Blend('stand', 3, 0) step(0.5) return x()", "76"},
        {"stand.layer = 1 a:Play_4('stand') a:Play_4('walk') stand.weight = 0.25 step(0.5) return x()", "28"},
        {"stand.layer = 1 a:Play_4('stand') a:Play_3('walk', AnimationPlayMode.StopAll) return stand.enabled",
         "false"},
        {"local lean = add('lean', line(50, 54)) lean.blendMode, lean.layer = AnimationBlendMode.Additive, 1 "
         "node:expand_set_localPosition(1, 0, 0) a:Play_4('lean') step(0.25) step(0.25) local alone = x() "
         "a:Play_4('stand') step(0.25) return alone, x()",
         "3, 103"},
        {"local arm = SceneNode.SceneNode('arm') arm.parent = node "
         "walk.clip:SetCurve('arm', TransformType, 'localPosition.x', AnimationCurve.Linear(0, 0, 1, 4)) "
         "walk:AddMixingTransform(arm.transform, true) a:Play_4('walk') step(0.5) return x(), x(arm)",
         "0, 2"},
        {"stand.speed, stand.time = 3, 0.5 a:SynchronizeLayer(0) a:Play_4('walk') a:Blend('stand', 1, 0) "
         "step(0.125) "
         "return walk.time, stand.time",
         "0.25, 0.25"},
    });
}

// A character that leans gets another weapon, whose bone his clip moves: while it plays alone, and with
// another.
TEST_F(AnimationTest, WhatDroveADestroyedPartGoesWithItAndTheRestGoesOn) {
    // `lean` ends 4 above its start and holds there, so the node rests at 1 + 4 = 5 and the weapon
    // at 0 + 4. `nod` drives only y, so as company it changes what is playing but not the expected
    // x.
    run(R"(
        function lean(company)
            prepare()
            local lean, nod = add('lean', line(50, 54)), add('nod', line(0, 1, 'localPosition.y'))
            lean.blendMode, lean.wrapMode, nod.wrapMode = AnimationBlendMode.Additive, WrapMode.ClampForever, WrapMode.Loop
            lean.clip:SetCurve('weapon', TransformType, 'localPosition.x', AnimationCurve.Linear(0, 0, 1, 4))
            node:expand_set_localPosition(1, 0, 0)
            arm()
            a:Play_4('lean')
            if company then a:Blend('nod', 1, 0) end
            step(1)
        end
        function arm()
            weapon = SceneNode.SceneNode('weapon')
            weapon.transform:SetParent(node.transform, false)
        end)");
    for (const char* company : {"false", "true"}) {
        run(fmt::format("lean({})", company));
        // This weak reference counts as one observer, and it keeps the link readable after the
        // transform is destroyed.
        const Weak<Transform> weapon = SceneNode::Find("weapon")->transform();
        const WeakLink* link = weakLinkOf(*weapon.get());
        // More than one means that the animation observes the weapon as well as the test.
        EXPECT_GT(link->observers, 1);
        run("SceneNode.DestroyImmediate(weapon) step(1)");
        EXPECT_EQ(link->observers, 1) << company; // the test itself
        // A new node of the same name is found by its path while the clip plays on, and the
        // character still stands at 5, so rebinding adds no second offset.
        check({{"arm() step(1) return x(), x(weapon)", "5, 4"}});
        // Takes the new weapon along, so that Find in the second round cannot come upon this one.
        run("SceneNode.DestroyImmediate(node)");
    }
}

TEST_F(AnimationTest, Rotations) {
    // Writes all four parts of the quaternion: y and w run from the first pair to the second, or
    // stay constant without it, while x and z are held at 0.
    run(R"(function turn(y, w, toY, toW)
        local clip = line(y, toY or y, 'localRotation.y')
        clip:SetCurve('', TransformType, 'localRotation.w', AnimationCurve.Linear(0, w, 1, toW or w))
        for _, part in ipairs{'x', 'z'} do
            clip:SetCurve('', TransformType, 'localRotation.' .. part, AnimationCurve.Constant(0, 1, 0))
        end
        return clip
    end
    function yaw() return math.floor(node.localEulerAngles.y + 0.5) end
    half = math.sqrt(0.5))");
    // (-half, -half) is a quarter turn about y with its sign reversed. Mixed as it stands with (0,
    // 1) it would give 225 degrees; turned to the same side first it gives 45.
    // EnsureQuaternionContinuity does this for the keys within one clip. The additive clip has
    // turned 45 degrees by halfway, on top of 90. The roll passes 90 degrees about x, where Euler
    // angles read back are ambiguous, and still ends upside down with its right side unchanged.
    checkEach({
        {"add('a', turn(0, 1)) add('b', turn(-half, -half)) a:Play_4('a') a:Blend('b', 1, 0) step(0.5) "
         "return yaw()",
         "45"},
        {"local clip = turn(0, 1, -half, -half) clip:EnsureQuaternionContinuity() clip:Sample(node, 0.5) "
         "return yaw()",
         "45"},
        {"add('a', turn(half, half)) add('b', turn(0, 1, half, half)).blendMode = 1 "
         "a:Play_4('a') a:Blend('b', 1, 0) step(0.5) return yaw()",
         "135"},
        {"add('roll', line(0, 180, 'localEulerAngles.x')) a:Play_4('roll') for i = 1, 4 do step(0.25) end "
         "return round(node.up.y), round(node.right.x)",
         "-1, 1"},
    });
}

TEST_F(AnimationTest, TheQueue) {
    // A queued clip plays as a copy of its state: 'walk' counts as playing while walk.enabled is
    // false, the clip count stays 2, and the copy is destroyed when it ends. On an idle animation
    // it starts at once. A queued cross-fade of 0.5 s begins when `stand` has that long left, so
    // 0.25 s later x is 51. Play empties the queue, and removing a clip takes its queued copies
    // along.
    checkEach({
        {"a:Play_4('stand') local copy = a:QueuedPlay_3('walk') copy.speed = 2 step(0.5) local waited = x() "
         "step(0.5) step(0.25) return waited, x(), a:IsPlaying('walk'), walk.enabled, a:GetClipCount()",
         "100, 4, true, false, 2"},
        {"local copy = a:QueuedPlay_3('walk') step(1) return copy.time", "destroyed", error},
        {"a:QueuedPlay_3('walk') a:QueuedPlay_3('stand') a:QueuedPlay_3('walk') local seen = {} "
         "for i = 1, 3 do step(0.5) seen[i] = x() step(0.5) end return a.isPlaying, unpack(seen)",
         "false, 4, 100, 4"},
        {"a:Play_4('stand') a:QueuedCrossFade_3('walk', 0.5) step(0.5) step(0.25) return x()", "51"},
        {"a:Play_4('stand') a:QueuedPlay_2('walk', AnimationQueueMode.Now) step(0.5) return x()", "4"},
        {"a:Play_4('stand') a:QueuedPlay_3('walk') a:Play_4('stand') step(1) return a.isPlaying", "false"},
        {"a:QueuedPlay_3('walk') a:RemoveClip_2('walk') return a.isPlaying, a:State('walk'), "
         "a:QueuedPlay_3('walk')",
         "false, nil, nil"},
    });
}

TEST_F(AnimationTest, Events) {
    // Added out of order on purpose, since events have to be heard by time and not by insertion.
    run("function marks(mode) walk.wrapMode = mode event(walk, 1, 'Text', 'c') event(walk, 0, 'Text', 'a') "
        "event(walk, 0.5, 'Text', 'b') a:Play_4('walk') end");
    // An event is sent once, when the time reaches it. Looping from 0.7 to 1.7 passes c at 1, a at
    // the new start and b at 1.5, hence "abcab"; backwards from 0.7 the order is b, a, c. A speed
    // of 1e30 must not send events for each lap, and times or weights that are not finite must not
    // reach the position. If an event destroys the animation, the pose of that frame is already
    // written, so x is 4, and later events are dropped.
    checkEach({
        {"for _, method in ipairs{'Text', 'Number', 'Count', 'Node', 'Whole'} do event(walk, 0.5, method, "
         "'t') end "
         "a:Play_4('walk') step(0.5) step(0.25) return lantern.heard",
         "t[0.5][7]nodewalk"},
        {"marks(WrapMode.Once) step(0) step(0.5) step(5) step(1) return lantern.heard", "abc"},
        {"marks(WrapMode.Loop) step(0.7) step(1) return lantern.heard", "abcab"},
        {"marks(WrapMode.Loop) walk.time, walk.speed = 0.7, -1 step(1) return lantern.heard", "bac"},
        {"marks(WrapMode.Once) a:Play_4('stand') a:CrossFade_3('walk') step(0) step(0.25) return "
         "lantern.heard",
         "a"},
        {"marks(WrapMode.PingPong) step(2.5) return lantern.heard", "abcbab"},
        {"marks(WrapMode.Once) walk.time, walk.speed = 1, -1 step(1) return lantern.heard", "cba"},
        {"marks(WrapMode.Loop) walk.speed = 1e30 step(1) return #lantern.heard < 30", "true"},
        {"marks(WrapMode.Loop) walk.speed = 0/0 step(1) walk.speed, walk.time, walk.weight = 1, 1/0, 1/0 "
         "step(1) "
         "walk.time = 0/0 step(1) return x()",
         "0"},
        {"event(walk, 1, 'Run', [[a:Play_4('walk')]]) a:Play_4('walk') step(1) step(0.5) return x()", "4"},
        {"event(walk, 0.1, 'Run', 'SceneNode.DestroyImmediate(a)') event(walk, 0.2, 'Text', 'late') "
         "a:Play_4('walk') step(0.5) step(0.5) return x(), lantern.heard",
         "4, "},
        {"event(walk, 0.5, 'Nobody') local events = walk.clip.events events[1].time = 9 a:Play_4('walk') "
         "step(1) "
         "walk.clip.events = nil return #walk.clip.events, walk.length",
         "0, 1"},
    });
    EXPECT_TRUE(logged("Nobody has no receiver"));
}

TEST_F(AnimationTest, NamesAndSwitches) {
    // A number serves as a name, so State(7) finds '7'. Rewind leaves the clip playing, while Stop
    // ends it. A disabled animation stands still, so only the 0.25 s after enabling count and x is
    // 2. Activating the node again starts the default clip `walk` in place of `stand`. An
    // instantiated twin plays on its own without disturbing the original.
    checkEach({
        {"add('7', walk.clip) return a:State(7).name, a:State({}), a:State(), a:Play_4('fly'), a:Play()",
         "7, nil, nil, false, false"},
        {"a:Play_4('walk') step(0.5) a:Rewind('walk') local on = a.isPlaying a:Stop_2('walk') return "
         "walk.time, on, a.isPlaying",
         "0, true, false"},
        {"a:RemoveClip(walk.clip) return walk.time", "destroyed", error},
        {"a:AddClip(nil, 'none')", "ArgumentNullException", error},
        {"a:Play_4('walk') a.enabled = false step(0.5) a.enabled = true step(0.25) return x()", "2"},
        {"a.clip = walk.clip a:Play_4('stand') node:SetActive(false) node:SetActive(true) step(0.5) return "
         "x()",
         "4"},
        {"a:Play_4('stand') local twin = SceneNode.Instantiate(node) "
         "twin:GetComponent('Animation'):Play_4('walk') "
         "step(0.5) return x(), x(twin)",
         "100, 4"},
    });
}

TEST_F(AnimationTest, AStoredAnimationPlaysByItself) {
    // The door refers to its clips by their `as` names, although they come later in the bundle.
    // Both tangents are 2, so the curve is a straight line from 0 to 4 over two seconds.
    const TestBundle bundle(R"(<bundle name="door">
      <asset class="SceneNode" name="Door">
        <component class="Animation" clip="open"><clips><item value="shut"/></clips></component>
        <component class="Lantern"/>
      </asset>
      <asset class="AnimationClip" as="shut" name="shut" length="3"/>
      <asset class="AnimationClip" as="open" name="open" wrapMode="2">
        <curves><item type="Transform" property="localPosition.x">
          <curve><keys><item outTangent="2"/><item time="2" value="4" inTangent="2"/></keys></curve>
        </item></curves>
        <events><item time="1" functionName="Text" stringParameter="creak"/></events>
      </asset>
    </bundle>)",
                            {&Animation::Type, &AnimationClip::Type, &Lantern::Type});
    give("node", bundle.clone());
    // No script calls Play. The clip loops after 2 s, so 2.5 s in it is at 0.5 and x is 1; the
    // event at 1 has come once and would next be due at 3.
    check({{"step(2.5) return x(), node:GetComponent('Lantern').heard, "
            "node:GetComponent('Animation'):State('shut').length",
            "1, creak, 3"}});
    // gtest evaluates the streamed part only on failure, so log[0] is not read from an empty log.
    EXPECT_TRUE(log.empty()) << log[0];
}

} // namespace
