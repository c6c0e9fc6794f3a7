/*
 * Plays tweens on a node and compares the positions, scales, turns, colours and messages that
 * scripts read back. The fixture builds `ball` and gives it a TweenEar, so a tween's Step and Done
 * reach the Lua globals `step` and `hear`, and `heard` hands over the record. A story's row plays
 * its frames first and then runs its chunk. The expected numbers rest on frames of an eighth of a
 * second.
 */
#include "tests/support/Stage.h"

#include "host/lua/OptionalGlobal.h"
#include "util/object/Message.h"

namespace {

// Passes a tween's messages on to the scripts' globals.
struct TweenEar final : OmbraEngine::ScriptBehaviour {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    void Step(Object* value) { LuaInterface::callIfDefined("step", LuaInterface::AnyValue{value}); }
    void Done() { LuaInterface::callIfDefined("hear", std::string("done")); }
};
constexpr Message earMessages[]{message<&TweenEar::Step>("Step"), message<&TweenEar::Done>("Done")};
constinit TypeInfo TweenEar::Type{describe<TweenEar, ScriptBehaviour>("TweenEar", earMessages)};

class TweenTest : public Stage {
protected:
    TweenTest() {
        // SetParent with false keeps the local pose, so the ball stands at the cart's 100 while
        // its local scale stays 1. `step` tells the kinds apart: a table is a vector, a number is
        // itself, and of a colour it hears the green.
        run(R"(local cart = node('cart') cart.position, cart.localScale = v3(100, 0, 0), v3(2, 2, 2)
               ball = node('ball') ball:SetParent(cart, false) place = ball.transform
               function step(value) hear(type(value) == 'table' and xyz(value) or type(value) == 'number' and value or value.g) end
               function told(options) options.onUpdate, options.onFinish = 'Step', 'Done' return options end)");
        OmbraEngine::SceneNode::Find("ball")->AddComponent<TweenEar>();
    }
};

TEST_F(TweenTest, EachKindGlidesToItsTargetExactlyAndTheComponentGoes) {
    // Two frames are half of 0.5 seconds: x goes from 100 to 102, the scale from 1 to 2. The turn
    // takes the short way, so 350 to 30 is 40 degrees and half of it ends at 10. Even without a
    // duration, Look waits for the next frame. Color has done a quarter, hence 0.75, while the
    // alpha of 0.5 is Fade's.
    story({
        {0, R"(place.eulerAngles = v3(0, 350, 0)
               Tween.expand_Move(ball, 104, 0.1, 0, 0.5) Tween.Scale(ball, v3(3, 3, 3), 0.5) Tween.Rotate(ball, v3(0, 30, 0), 0.5))"},
        {2, "return xyz(place.position), xyz(place.localScale), xyz(place.eulerAngles)",
         "102 0.05 0, 2 2 2, 0 10 0"},
        {2, "return xyz(place.position), xyz(place.eulerAngles), ball:GetComponent('Tween')",
         "104 0.1 0, 0 30 0, nil"},
        {0, "Tween.Look(ball, v3(0, 0.1, 0), 0) return xyz(place.eulerAngles)", "0 30 0"},
        {1, "return xyz(place.forward)", "-1 0 0"},
        {0, "image = node('image'):AddComponent('Image') Tween.expand_Color(image.sceneNode, 0, 0, 0, 1, "
            "0.5) Tween.Fade(image.sceneNode, 0, 0.25)"},
        {1, "return image:expand_get_color()", "0.75, 0.75, 0.75, 0.5"},
    });
    load("stone", "<asset class='SceneNode'><component class='MeshRenderer' "
                  "sharedMaterial='grey'/></asset><asset class='Material' as='grey'/>");
    // The fade must reach the clone's own material and leave the one it shares with the template
    // alone.
    story({
        {0, "rock = stone:Instantiate() Tween.Fade_2(rock, {from = 1, target = 0.5, duration = 0.125})"},
        {1,
         "return rock:GetComponent('MeshRenderer').material.color.a, "
         "stone:GetComponent('MeshRenderer').sharedMaterial.color.a ~= 0.5",
         "0.5, true"},
    });
}

TEST_F(TweenTest, TheNodeHearsEachValueAndTheEnd) {
    // Halfway, easeInQuad gives 8 * 0.5 * 0.5 = 2. A punch ends where it began, so its last value
    // is 1 and not 9.
    story({
        {0, "Tween.Value(ball, told{from = 0, target = 8, duration = 0.25, ease = EaseType.easeInQuad})"},
        {3, "return heard()", "2; 8; done"},
        {0, "Tween.Value(ball, told{from = Color.red, target = Color.green, duration = 0.25})"},
        {3, "return heard()", "0.5; 1; done"},
        {0, "Tween.Move_2(ball, told{from = v3(1, 0, 0), target = v3(9, 0, 0), duration = 0.125, ease = "
            "EaseType.punch})"},
        {3, "return heard()", "1 0 0; done"},
    });
}

TEST_F(TweenTest, OneThatIsReplacedStoppedOrDestroyedStaysAndSendsNothing) {
    const std::string grow = "Tween.Scale_2(ball, told{from = v3(), target = v3(4, 4, 4), duration = 0.5}) ";
    // `grow` adds 1 to the scale per frame. A tween that is replaced, or stopped from its own last
    // step, must not send `done`. The move started in that step leaves x at 102 until the next
    // frame.
    story({
        {0, grow + "Tween.Move(ball, v3(108, 0, 0), 1)"},
        {1, "Tween.Stop_2('Scale') Tween.Stop_2(nil) Tween.Stop_3(nil)"},
        {1, "Tween.Stop() return heard(), place.localScale.x, place.position.x, ball:GetComponent('Tween')",
         "1 1 1, 1, 102, nil"},
        {0, grow},
        {1, "Tween.Scale(ball, v3(3, 3, 3), 0.25)"},
        {4, "return heard(), place.localScale.x", "1 1 1, 3"},
        {0, grow + "function step(value) if value.x == 4 then Tween.Stop_3(ball) Tween.Move(ball, v3(), 0) "
                   "end end"},
        {4, "return heard(), place.position.x", ", 102"},
        {1, grow + "function step() ball:DestroyImmediate() hear('gone') end return place.position.x", "0"},
        {6, "return heard()", "gone"},
    });
}

TEST_F(TweenTest, WhatIsWrongIsNamedAndStartsNothing) {
    // The rows with `delay`, `ease` and `onFinish` also lack a target, so a wrong option has to be
    // named before a missing one. The last row proves that no failed call left a component behind.
    check({
        {"Tween.Move(nil, v3(), 1)", "node", error},
        {"Tween.Move(ball, v3(0 / 0), 1)", "'target' is NaN", error},
        {"Tween.Move(ball, v3(), 0 / 0)", "'duration' is NaN", error},
        {"Tween.Fade(ball, 0, 1)", "no colour", error},
        {"Tween.Move_2(ball)", "table expected", error},
        {"Tween.Move_2(ball, {target = 1, duration = 1})", "'target' must be a Vector3", error},
        {"Tween.Move_2(ball, {target = {}, duration = 1})", "'target' must be", error},
        {"Tween.Move_2(ball, {target = v3()})", "'duration' must be given", error},
        {"Tween.Move_2(ball, {delay = 1})", "no option 'delay'", error},
        {"Tween.Move_2(ball, {ease = 29})", "'ease' must be", error},
        {"Tween.Move_2(ball, {onFinish = print})", "'onFinish' must be", error},
        {"Tween.Value(ball, {target = 1, duration = 1})", "'from'", error},
        {"Tween.Stop_2('Jump')", "'Jump'", error},
        {"return ball:GetComponent('Tween')", "nil"},
    });
}

} // namespace
