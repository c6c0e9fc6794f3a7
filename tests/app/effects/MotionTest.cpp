/*
 * Drives an animation by a progress value instead of by time, once through an Animator and once
 * through a LitAnimator, and expects the same pose from both. Each effect is played, left alone
 * for some frames and then read, so a state that ran on by itself would show as a wrong height.
 * The parameters set from Lua are read back in C++ from whichever animator the motor uses.
 */
#include "tests/app/effects/EffectsFixture.h"

#include "effects/motion/FxMotorController.h"
#include "tests/support/Pairs.h"

using namespace OmbraEngine;

namespace {

using MotorEffectTest = EffectsFixture;

TEST_F(MotorEffectTest, TheProgressHoldsAStateOfEitherAnimator) {
    // The component tag is left open on purpose: the heavy effect adds its m_animator attribute
    // before closing it, and the light one closes it at once.
    const std::string controller = R"(<child name="head"/>
        <component class="FxMotorController" m_animatorStateName="Fly" m_progress="0.25" bRandomY="1" )";
    // Both tangents equal the slope 8 / 2 = 4, so the curve is a straight line. Progress 0.25 is
    // time 0.5 and height 2, and 0.75 is time 1.5 and height 6.
    const std::string clip = R"(<asset class="AnimationClip" as="rise" name="rise">
        <curves><item path="head" type="Transform" property="localPosition.y">
          <curve><keys><item outTangent="4"/><item time="2" value="8" inTangent="4"/></keys></curve></item></curves></asset>)";
    addEffect("heavy",
              controller +
                  R"(m_animator="animator"/><component class="Animator" as="animator" controller="flight"/>)",
              clip + R"(<asset class="AnimatorController" as="flight">
        <parameters><item name="distance" kind="1"/><item name="x" kind="1"/><item name="y" kind="1"/></parameters>
        <layers><item name="Base Layer"><states><item name="Rest"/><item name="Fly" clip="rise"/></states></item></layers></asset>)");
    addEffect(
        "light",
        controller +
            R"(/><component class="Animation" playAutomatically="0"><clips><item value="rise"/></clips></component>
        <component class="LitAnimator">
          <parameters><item name="distance" type="1"/><item name="x" type="1"/><item name="y" type="1"/></parameters>
          <layers><item><stateMachine><defaultState name="Base Layer.Fly" clip="rise"/>
            <states><item name="Base Layer.Fly" clip="rise"/></states>
          </stateMachine></item></layers></component>)",
        clip);

    for (const std::string name : {"heavy", "light"}) {
        SCOPED_TRACE(name);
        warmUp(name);
        run("player = play('" + name +
            "') motor = player.mFx:GetComponent('FxMotorController') "
            "function height() return round(part(player, 'head').localPosition.y) end");
        frames(3);
        check({{"return height()", "2"},
               {"motor.progress, motor.totalDistance, motor.animatorParamX = 0.75, 30, -0.5", ""}});
        frames(3);
        check({{"return height()", "6"}});

        auto& motor = *SceneNode::Find(name)->GetComponent<FxMotorController>();
        const auto parameter = [&](std::string_view which) {
            return motor.m_animator ? motor.m_animator->GetFloat(which)
                                    : motor.litAnimator()->GetParameter(which)->defaultFloat;
        };
        EXPECT_EQ((Vector3{parameter("distance"), parameter("x"), parameter("y")}),
                  (Vector3{30, -0.5f, motor.animatorParamY()}));
        // The comparison above would also hold if both sides had stayed at 0, so the random value
        // has to be shown to exist.
        EXPECT_NE(motor.animatorParamY(), 0);
    }
    EXPECT_EQ(log, std::vector<std::string>());
    // The global motor is the light one, from the last round of the loop. Its progress is 0.75
    // already, so setting that again looks up no state; the change to 1 does, and reports the
    // missing one.
    run("motor.animatorStateName = 'Swim' motor.progress = 0.75");
    EXPECT_FALSE(logged("Can't find"));
    run("motor.progress = 1");
    EXPECT_TRUE(logged("Can't find: Base Layer.Swim"));
    EXPECT_EQ(run(eachPair(FxMotorController::Type, "node('m'):AddComponent('FxMotorController')",
                           {.values = "Animator = node('a'):AddComponent('Animator')"})),
              "");
}

} // namespace
