/*
 * Checks the components that help an animator: one that restores its state, one that announces
 * states, one that opens and closes panels, and debuggers that show and steer it. The fixture
 * makes a clone `gate` of a door, and the tests drive it through `story`. Each step there gives
 * the number of frames to play, then a script, its expected result and the expected log. The
 * frames come before the script, so what a script starts is seen in a later step.
 */
#include "tests/support/Stage.h"

#include "animation/AnimatorOverriderHelper.h"
#include "engine/animation/AnimatorOverrideController.h"
#include "engine/gui/GUI.h"

namespace {

// The door's controller lays the clip `creak` over `swing` of the base controller `moves`. The
// transition to Wide has a duration of 1, so it is still under way three frames after the trigger.
constexpr const char* doorText = R"(<asset class="SceneNode" name="Door">
  <component class="AnimatorStateRecover">
    <parameters><item name="pace"/><item name="Open" type="9"/></parameters><StateNames><item value="Wide"/></StateNames>
  </component>
  <component class="Animator" controller="dressed"/><component class="AnimatorStateNotifier"/>
</asset>
<asset class="AnimatorOverrideController" as="dressed" baseController="moves">
  <clipPairs><item baseClip="swing" overrideClip="creak"/></clipPairs></asset>
<asset class="AnimatorController" as="moves">
  <parameters><item name="Open" kind="9"/><item name="Close" kind="9"/><item name="pace"/></parameters>
  <layers><item name="Base"><states>
    <item name="Shut" clip="swing"><transitions><item destination="Wide" duration="1"><conditions><item parameter="Open"/></conditions></item></transitions></item>
    <item name="Wide" clip="swing"/>
  </states></item></layers>
</asset>
<asset class="AnimationClip" as="swing" name="swing" length="2" wrapMode="2"/>
<asset class="AnimationClip" as="creak" name="creak" length="2" wrapMode="2"/>)";

class AnimatorHelpersTest : public Stage {
protected:
    // `now` answers 'Shut' for whatever state isn't Wide, together with the time in lengths of the
    // clip.
    AnimatorHelpersTest() {
        load("door", doorText);
        EXPECT_EQ(run(R"(gate = door:Instantiate() gate.name = 'gate' animator = gate:GetComponent('Animator')
                         function now() local state = animator:GetCurrentAnimatorStateInfo(0)
                             return state:IsName('Wide') and 'Wide' or 'Shut', state.normalizedTime end)"),
                  "");
    }
};

// A switched-off node loses its animator's running state, so the recovering component has to note
// it and put it back. In the middle of a transition it is the destination that counts: the current
// state is still Shut, yet Wide is what comes back.
TEST_F(AnimatorHelpersTest, AnAnimatorSwitchedOffInMidTransitionGoesOnAtItsDestination) {
    // The time noted before the node is switched off must be the same three frames later, as time
    // stands still meanwhile. `OnBeginPlay` replaces the noted state, hence Shut at 0.5. With
    // recovery disabled the animator begins at its default state and 0. Once the animator is
    // destroyed, the component still answers from its own values, and false for a name it doesn't
    // have.
    story({
        {1, "recover = gate:GetComponent('AnimatorStateRecover') animator:SetFloat('pace', 3) "
            "animator:SetTrigger('Open')"},
        {3, R"(time = animator:GetNextAnimatorStateInfo(0).normalizedTime gate:SetActive(false)
               return time > 0, (now()))",
         "true, Shut"},
        {3, "gate:SetActive(true) local state, at = now() return state, at == time, recover:GetFloat('pace')",
         "Wide, true, 3"},
        {1, "recover:OnBeginPlay(0, 'Shut', 0.5) gate:SetActive(false) gate:SetActive(true) return now()",
         "Shut, 0.5"},
        {1, "recover:EnableRecover(false) gate:SetActive(false) gate:SetActive(true) return now()",
         "Shut, 0"},
        {0,
         "animator:DestroyImmediate() recover:SetFloat('pace', 5) return recover:GetFloat('pace'), "
         "recover:GetBool('none')",
         "5, false"},
    });
}

TEST_F(AnimatorHelpersTest, AStateIsAnnouncedOnceForEachRegistration) {
    // Two registrations of one path before it is reached give one announcement, after which the
    // component switches itself off. A path without a state is refused. Later `more` is true, so
    // the listener registers once more from within its own call and then clears `more` through
    // `and nil`; this makes two announcements and keeps it from going on for good.
    story({
        {0, R"(notifier = gate:GetComponent('AnimatorStateNotifier')
               notifier:AddOmbraEventListener(notifier.onStateActivate, function(path)
                   hear(path) if more then more = notifier:RegisterState(0, path) and nil end end)
               return notifier:RegisterState(0, 'Base.Wide'), notifier:RegisterState(0, 'Base.Wide'), notifier:RegisterState(0, 'Base.Ajar'))",
         "true, true, false"},
        {3, "animator:SetTrigger('Open') return heard()"},
        {20, "return heard(), notifier.enabled", "Base.Wide, false"},
        {0, "more = notifier:RegisterState(0, 'Base.Wide')"},
        {5, "return heard()", "Base.Wide; Base.Wide"},
    });
}

TEST_F(AnimatorHelpersTest, APanelOpensByItselfAndClosesWithItsSounds) {
    // The first transition names no destination and so leads to state 0 with the clip `in`; the
    // second leads to state 1 with `out`. Clips of 9 seconds can't end while the test runs.
    load(
        "panel",
        R"(<asset class="SceneNode"><component class="UIAnimator" m_OpenSoundPath="event:/On" m_CloseSoundPath="event:/Off"/>
        <component class="Animation"><clips><item value="in"/><item value="out"/></clips></component>
        <component class="LitAnimator"><parameters><item name="Open" type="9"/><item name="Close" type="9"/></parameters>
          <layers><item><stateMachine><defaultState/><states><item clip="in"/><item clip="out"/></states><anyStateTransitions>
            <item><conditions><item parameter="Open"/></conditions></item>
            <item destinationStateID="1"><conditions><item parameter="Close"/></conditions></item>
          </anyStateTransitions></stateMachine></item></layers></component></asset>
        <asset class="AnimationClip" as="in" name="in" length="9"/><asset class="AnimationClip" as="out" name="out" length="9"/>)");
    // The same component works on a LitAnimator in the panel and on an Animator in the gate. It
    // gives false when that animator is disabled. Of two triggers in one frame the later one wins:
    // closing takes back the Open that was set just before.
    story({
        {0, "hearSounds() ui = panel:Instantiate():GetComponent('UIAnimator')"},
        {1, "return ui.LitAnimator.animation:IsPlaying('in'), sounds()", "true, event:/On"},
        {3,
         "return ui:TriggerDefault(), ui:TriggerClose(), ui.LitAnimator.animation:IsPlaying('out'), sounds()",
         "false, true, true, event:/Off"},
        {0, "animator.enabled = false ui = gate:AddComponent('UIAnimator') return ui:TriggerOpen()", "false"},
        {0,
         "animator.enabled = true ui:TriggerOpen() ui:TriggerClose() return animator:GetBool('Open'), "
         "animator:GetBool('Close')",
         "false, true"},
    });
}

TEST_F(AnimatorHelpersTest, ACloneOfAModelHasOverridesOfItsOwn) {
    using namespace OmbraEngine;
    const auto overridesOf = [](SceneNode* model) {
        return as<AnimatorOverrideController>(model->GetComponent<Animator>()->controller.get());
    };
    SceneNode* gate = SceneNode::Find("gate");
    // The clone starts with a copy of the pairs, so clearing them there must leave the gate's own
    // pair in place. A shared controller would lose both.
    AnimatorOverrideController* own = overridesOf(AnimatorOverriderHelper::CloneModel(gate));
    EXPECT_EQ(own->clipPairs().at(0).overrideClip->name(), "creak");
    own->setClipPairs({});
    EXPECT_TRUE(overridesOf(gate)->clipPairs().at(0).overrideClip);
}

TEST_F(AnimatorHelpersTest, TheDebuggersShowAndSteerAnAnimator) {
    load("bench",
         R"(<asset class="SceneNode" name="Bench"><component class="AnimatorDebugger" EnableStateLog="1"/>
        <component class="LitAnimatorTest"><triggerNames><item value="Open"/></triggerNames></component></asset>)");
    // The rig gets its animator before a frame has passed, so only the lonely one complains, and
    // once in three frames. It is destroyed before the click, so its buttons can't take it.
    story({
        {0, "lonely = bench:Instantiate() lonely.name = 'lonely' rig = bench:Instantiate() rig.name = 'rig'"},
        {0, R"(rig:AddComponent('Animator').controller = animator.controller
               rig:AddComponent('AnimatorStateRecover').StateNames = {'Shut', 'Wide'})"},
        {3, "lonely:DestroyImmediate()", "", "lonely (OmbraAssist.AnimatorDebugger) has no Animator to show"},
    });
    // The mouse counts y from the bottom, so this is ten pixels below the top edge.
    engine.input.setMousePosition({10, float(engine.screen.height) - 10});
    // Press and release fall into different frames, as a click needs both to be seen.
    engine.input.pressMouseButton(0);
    play(1);
    engine.input.releaseMouseButton(0);
    play(12);
    // One line in all these frames: the change is logged when it happens and not again while Wide
    // lasts.
    ASSERT_EQ(log.size(), 1u) << takeLog();
    EXPECT_TRUE(log[0].ends_with(": layer#0 state Shut => Wide"));
}

} // namespace
