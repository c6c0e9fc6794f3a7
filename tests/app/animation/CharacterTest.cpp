/*
 * Follows a knight's LitAnimator through transitions, blend trees, pauses, cloning, changed
 * records and bad data, and then its sound handler and clip list. Most tests read `clips`, which
 * lists the enabled animation states with weight and time, so that the arithmetic of blending can
 * be checked to the digit. Time passes in the steps of `story`, whose frames last an eighth of a
 * second and run before the step's script. Each test gets a fresh clone, but within a story the
 * Lua globals and the animator's state carry on from step to step.
 */
#include "tests/support/Stage.h"

#include "host/log/KZDebug.h"

namespace {

// Idle and Move go over into each other by "speed"; from any state "attack" leads to a blow, which ends in
// Idle.
constexpr const char* knightText = R"(<asset class="SceneNode" name="Knight">
  <component class="Animation"><clips><item value="idle"/><item value="walk"/><item value="run"/><item value="blow"/></clips></component>
  <component class="LitAnimator">
    <layers><item name="Base"><stateMachine>
      <states>
        <item name="Idle" clip="idle"><transitions>
          <item destinationStateID="1" duration="0.25" hasFixedDuration="1"><conditions><item parameter="speed" mode="3"/></conditions></item>
        </transitions></item>
        <item name="Move">
          <m_tree><item>
            <childTrees><item blendParameter="speed"><thresholds><item value="1"/><item value="3"/></thresholds></item></childTrees>
            <parentTreeIDs><item value="-1"/></parentTreeIDs><treeLocalIDs><item value="0"/></treeLocalIDs>
            <childClips><item clip="walk"/><item clip="run"/></childClips>
            <clipParentID><item value="0"/><item value="0"/></clipParentID><clipLocalIDs><item value="0"/><item value="1"/></clipLocalIDs>
            <parametersNames><item value="speed"/></parametersNames>
          </item></m_tree>
          <transitions><item hasExitTime="1" exitTime="0.9"><conditions><item parameter="tired"/></conditions></item></transitions>
        </item>
        <item name="Attack" clip="blow"><transitions><item hasExitTime="1" exitTime="0.75"/></transitions></item>
      </states>
      <anyStateTransitions>
        <item destinationStateID="2" duration="0.25" hasFixedDuration="1"><conditions><item parameter="attack"/></conditions></item>
      </anyStateTransitions>
      <defaultState name="Idle" clip="idle"><transitions>
        <item destinationStateID="1" duration="0.25" hasFixedDuration="1"><conditions><item parameter="speed" mode="3"/></conditions></item>
      </transitions></defaultState>
    </stateMachine></item></layers>
    <parameters><item name="speed"/><item name="attack" type="9"/><item name="tired" type="4"/></parameters>
  </component>
  <component class="AnimationSoundHandler"/><component class="AnimationEventTrigger"/>
  <component class="AnimationClipList">
    <m_Clips><item clip="idle"/><item clip="blow"/></m_Clips>
    <m_ClipPaths><item name="die" path="clips/die" length="2" isLoop="1"/><item name="sit"/></m_ClipPaths>
  </component>
</asset>
<asset class="AnimationClip" as="idle" name="idle" length="1" wrapMode="2"/>
<asset class="AnimationClip" as="walk" name="walk" length="2" wrapMode="2">
  <events><item time="0.5" functionName="OnAnimationSound" stringParameter="step"/></events></asset>
<asset class="AnimationClip" as="run" name="run" length="1" wrapMode="2">
  <events><item time="0.35" functionName="OnAnimationSound" stringParameter="step"/></events></asset>
<asset class="AnimationClip" as="blow" name="Blow" length="1">
  <events><item time="0.5" functionName="Execute" stringParameter="hit"/></events></asset>)";

class CharacterTest : public Stage {
protected:
    // `hero` is a clone, while `knight` stays the untouched model that some tests go back to.
    // `clips` looks at `lit` unless it is given another animator, and passes its lines through
    // `hear` and `heard`.
    CharacterTest() {
        load("knight", knightText);
        EXPECT_EQ(run(R"(
            hero = knight:Instantiate() lit = hero:GetComponent('LitAnimator')
            function clips(animator) -- those that play: name, weight, time in lengths
                for _, state in ipairs((animator or lit):GetAnimationState()) do
                    if state.enabled then hear(state.name, round(state.weight), round(state.normalizedTime)) end
                end
                return heard()
            end)"),
                  "");
    }
};

// The fade lasts 0.25 seconds, which is two frames, so after one frame both clips weigh 0.5. By
// then the trigger has been used up and reads false.
TEST_F(CharacterTest, ATriggerStartsABlowAndItsExitTimeEndsIt) {
    // The blow has a length of 1 and gains 0.125 in each frame. After five frames it is at 0.625,
    // past its event at 0.5, which has sent 'hit'. The next frame brings it to its exit time of
    // 0.75, and as that transition has no duration, idle has the whole weight at once. Switching
    // the node off and on starts again from idle at 0.
    story({
        {2, R"(local events = hero:GetComponent('AnimationEventTrigger')
               events:AddOmbraEventListener(events.onTrigger, function(text) hits = text end)
               lit:SetTrigger_2(reflect(lit.parameters[2], 'nameHash')) return clips())",
         "idle 1 0.25; Blow 0 0"},
        {1, "return clips(), reflect(lit.parameters[2], 'defaultBool')",
         "idle 0.5 0.375; Blow 0.5 0.125, false"},
        {4, "return clips(), hits, lit:GetStatebyName('Attack').normalizedTime", "Blow 1 0.625, hit, 0.625"},
        {1, "return clips()", "idle 1 0.125"},
        {0, "hero:SetActive(false) hero:SetActive(true) return clips()", "idle 1 0"},
    });
}

// The thresholds are 1 and 3, so a speed of 2.5 gives run (2.5 - 1) / 2 = 0.75 and walk the rest.
// Both clips share one time in lengths, which keeps the steps of the feet together though walk is
// twice as long.
TEST_F(CharacterTest, ATreeBlendsBySpeedInStepAndAnAttackLeavesIt) {
    // Four frames of walk alone are 0.5 of 2 seconds, hence 0.25. Then the rates are mixed, not
    // the lengths: 0.25 * 0.5 + 0.75 * 1 = 0.875 lengths a second, which adds 0.4375 in the next
    // half second and gives 0.6875, rounded to 0.688.
    story({
        {0, "lit:SetFloat('speed', 1) return clips()", "idle 1 0; walk 1 0"},
        {4, "lit:SetFloat('speed', 2.5) return clips()", "walk 0.25 0.25; run 0.75 0.25"},
        {4, "return clips()", "walk 0.25 0.688; run 0.75 0.688"},
        {0, "lit:SetTrigger('attack')"},
        {2, "return clips()", "Blow 1 0.25"}, // in its own time
    });
}

TEST_F(CharacterTest, ATreesExitTimeComesWhateverClipPlaysByThen) {
    // Run reaches 0.5 in four frames. A speed of 0 lies below the lowest threshold, so walk takes
    // over at that same time and adds 0.0625 a frame: 0.875 after six frames, still short of 0.9.
    // The seventh passes it, and `tired` lets the tree go over to idle.
    story({
        {0, "lit:SetFloat('speed', 3) lit:SetBool('tired', true)"},
        {4, "lit:SetFloat('speed', 0)"},
        {6, "return clips()", "walk 1 0.875"},
        {1, "return clips()", "idle 1 0.125"},
    });
}

TEST_F(CharacterTest, ATreePlaysWithoutAClipThatWasDestroyedBeforeItsTurn) {
    // The clip is destroyed while idle plays, before the tree has used it. The tree must still
    // start and give run its full weight: two frames are 0.25 of its length.
    story({
        {1, "lit.animation:GetClip('walk'):DestroyImmediate(true) lit:SetFloat('speed', 3)"},
        {2, "return clips()", "run 1 0.25"},
    });
}

// Disabling the animator also holds a clip that was started on the Animation component directly,
// here `late`. The animator's speed reaches only its own clips.
TEST_F(CharacterTest, APauseHoldsAllClipsAndASpeedCountsFromItsEnd) {
    // Switching off and on within one script loses no time. The three frames of the long pause add
    // nothing; after it idle gains 2 * 0.125 = 0.25 in a frame, while `late` gains 0.125.
    story({
        {1, "lit.enabled = false lit.enabled = true lit.animation:AddClip(lit.animation:GetClip('run'), "
            "'late') lit.animation:Blend('late', 1, 0)"},
        {1, "lit.enabled = false lit.speed = 2"},
        {3, "lit.enabled = true return clips()", "idle 1 0.25; late 1 0.125"},
        {1, "return clips()", "idle 1 0.5; late 1 0.25"},
    });
}

// The clone takes over the parameter values, but not the place in the state machine: it begins
// with idle at 0 while the hero is in the middle of his blow. After that a speed set on the one
// doesn't reach the other, whose blow stands at 5 * 0.125 = 0.625.
TEST_F(CharacterTest, ACloneHasTheValuesAndAStateOfItsOwn) {
    story({
        {0, "lit:SetBool('tired', true) lit:SetTrigger('attack')"},
        {3,
         "twin = hero:Instantiate():GetComponent('LitAnimator') return clips(twin), "
         "reflect(twin.parameters[3], 'defaultBool')",
         "idle 1 0, true"},
        {0, "twin:SetFloat('speed', 3)"},
        {2, "return clips(twin), clips()", "run 1 0.25, Blow 1 0.625"},
    });
}

// Scripts may put in lists with gaps or with records of another animator. The list is read anew at
// once, and a record read back is the same object that was put in, not a copy.
TEST_F(CharacterTest, ScriptsChangeTheVeryRecordsAndThatCountsAtOnce) {
    // `tired` is missing from the new list, so setting it is only logged. The layer taken from the
    // model sits in the second place, which is index 1 for `HasState`; index 2 lies beyond the end
    // and gives false. A state whose clip was removed is entered all the same, with one line in
    // the log, and plays the clip once it is added again.
    story({
        {0, R"(local speed, attack = unpack(lit.parameters) lit:SetFloat('speed', 0)
               lit.parameters = {attack, nil, speed} lit:SetFloat('speed', 3) return clips(), lit.parameters[3] == speed)",
         "idle 1 0; run 1 0, true"},
        {2, "lit:SetBool('tired', true)", "",
         "Can't find parameter by nameHash: 110369276\nCan't find parameter by nameHash: tired"},
        {0,
         "lit.layers = {nil, knight:GetComponent('LitAnimator').layers[1]} lit:SetFloat('speed', 0) return "
         "clips()",
         "idle 1 0"},
        {0,
         "local blow = lit.animation:GetClip('Blow') lit.animation:RemoveClip(blow) lit:SetTrigger('attack') "
         "kept = blow",
         "", "Can't Find clip: Blow"},
        {3, "lit.animation:AddClip(kept, 'Blow') return clips()"},
        {2, "return clips(), lit:HasState(1, Animator.StringToHash('Move')), lit:HasState(2, 0)",
         "Blow 1 0.125, true, false"},
    });
    // Rows marked with `error` expect the script to fail with the given text. Two layers are left,
    // so index 2 is out of range for `Play`, though `HasState` just answered false for it.
    check({{"lit:Play('Move', 2, 0)", "ArgumentOutOfRange", error},
           {"lit:AddEnterHandler() lit:AddEnterHandler(print)", "bad argument", error},
           {"lit:GetStatebyName('Idle'):Update(nil)", "NullReference", error}});
}

// At a speed of 2 walk and run weigh the same and move on by 0.75 lengths a second, about 0.094 a
// frame. Walk's sound lies at 0.5 / 2 = 0.25 and is passed in the third frame, run's at 0.35 in
// the fourth. They are one sound by name, so the second is dropped.
TEST_F(CharacterTest, ASoundThatTwoClipsAskForInTwoFramesIsHeardOnce) {
    // In 'abaca' the second a is dropped, since only b came between. The last one is heard,
    // because b and c have both been heard since. A handler of nil is still called and logs an
    // error, whereas after `ClearHandler` a sound passes in silence.
    story({
        {0, R"(handler = hero:GetComponent('AnimationSoundHandler')
               handler:SetHandler(function(parameter, sound, on) hear(parameter[1], sound, tostring(on == hero)) end, {'mine'})
               lit:SetFloat('speed', 2))"},
        {5, "return heard()", "mine step true"},
        {0, "for sound in ('abaca'):gmatch('.') do handler:OnAnimationSound(sound) end return heard()",
         "mine a true; mine b true; mine c true; mine a true"},
        {0,
         "handler:SetHandler(nil) handler:OnAnimationSound('x') handler:ClearHandler() "
         "handler:OnAnimationSound('y')",
         "", "LuaError: attempt to call a nil value"},
    });
}

// The source has to convert its entries into a map first; `CopyClip` then gives the answers to a
// list that has no entries of its own. Lookup depends on the spelling: 'blow' finds the clip,
// although the clip calls itself 'Blow'.
TEST_F(CharacterTest, AClipListAnswersByNameAndHandsOnWhatItHasConverted) {
    // 'die' has only a path, so `FindClipOrPath` gives nil for the clip and then the path. 'sit'
    // has neither and counts as not found. An empty clip is reported once for each name, so the
    // second message adds no line.
    story({
        {0, R"(local source = hero:GetComponent('AnimationClipList') source:ConvertClipInfoToMap()
               list = node('other'):AddComponent('AnimationClipList') list:CopyClip(source)
               return list:Find('blow').name, list:Find('Blow'), list:FindClipOrPath('die'))",
         "Blow, nil, nil, clips/die"},
        {0, "return list:FindPathInfo('sit'), list:FindPathInfo('die')", "false, true, clips/die, 2, true"},
        {0, "AnimationClipList.LogEmptyClip = true list:Message_EmptyClip('a') list:Message_EmptyClip('a')",
         "", "Empty AnimationClip: a  @ other"},
    });
    // The log is a single shared instance, so the switch must be set back below, or later messages
    // would be lost.
    KZDebug::Instance()->SetSuppressLog(true);
    EXPECT_EQ(run("AnimationClipList.LogEmptyClip = false return AnimationClipList.isSuppressLog"), "true");
    KZDebug::Instance()->SetSuppressLog(false);
    check({{"list:Find(nil)", "ArgumentNull", error}});
}

TEST_F(CharacterTest, BadDataIsOneLineEachAndTheFrameGoesOn) {
    // The tree names itself as its parent, which makes a circle. The first transition leads to
    // state 7, which doesn't exist, the second to the sound state Rest. The text begins with an
    // attribute because it is put into an open tag, once for a listed state and once for the
    // default.
    const std::string knot = R"(name="Knot"><m_tree><item>
        <childTrees><item blendParameter="go"><thresholds><item value="0"/></thresholds></item></childTrees>
        <parentTreeIDs><item value="0"/></parentTreeIDs><treeLocalIDs><item value="0"/></treeLocalIDs></item></m_tree>
        <transitions><item destinationStateID="7"/><item destinationStateID="1"><conditions><item parameter="go"/></conditions></item></transitions>)";
    load(
        "wreck",
        R"(<asset class="SceneNode" name="Wreck"><component class="Animation" clip="rest" playAutomatically="0"/>
        <component class="LitAnimator"><parameters><item name="go" type="9"/></parameters><layers><item/><item><stateMachine>
          <states><item )" +
            knot + R"(</item><item name="Rest" clip="rest"/></states><defaultState )" + knot +
            R"(</defaultState>
        </stateMachine></item></layers></component></asset><asset class="AnimationClip" as="rest" name="rest" length="1"/>)");
    run("lit = wreck:Instantiate():GetComponent('LitAnimator')");
    // The name is asked for at run time, so the expected lines hold whatever name the clone was
    // given.
    const std::string on = "LitAnimator on " + run("return lit.name");
    // Five frames and two uses of the knot still give one line for each problem. The layer without
    // a state machine is skipped, and the next one goes on: nothing plays in it at first, but the
    // trigger still leads out of the broken state, and `rest` starts at once.
    story({{5, "local before = clips() lit:SetTrigger('go') return before, clips()", ", rest 1 0",
            on + ", state default: there is none, so the layer is skipped\n" + on +
                ", state Knot: its tree has a circle, or is too deep\n" + on +
                ", state Knot: a transition leads to a state that isn't there"}});
}

} // namespace
