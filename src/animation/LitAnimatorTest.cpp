/*
 * Turns mouse input and GUI buttons into the same calls on two animators, so that their reactions
 * can be compared side by side. Update handles presses on the open part of the screen through
 * showAs, and OnGUI draws the buttons; both send their calls through tellBoth, which leaves out an
 * animator that isn't there.
 */
#include "animation/LitAnimatorTest.h"

#include "engine/Engine.h"
#include "engine/gui/GUI.h"
#include "util/object/Field.h"

using namespace OmbraEngine;

constinit TypeInfo LitAnimatorTest::Type{describe<LitAnimatorTest, ScriptBehaviour>("LitAnimatorTest")};

std::span<const Field> LitAnimatorTest::fields() {
    using T = LitAnimatorTest;
    static constexpr Field all[]{
        stored<&T::frameRate>("frameRate"),
        stored<&T::ator>("ator"),
        stored<&T::lator>("lator"),
        stored<&T::triggerNames>("triggerNames"),
        stored<&T::boolNames>("boolNames"),
        stored<&T::boolValues>("boolValues"),
        stored<&T::floatNames>("floatNames"),
        stored<&T::floatValues>("floatValues"),
        stored<&T::intNames>("intNames"),
        stored<&T::intValues>("intValues"),
        stored<&T::targetFrameRate>("targetFrameRate"),
    };
    return all;
}

// A template, so that one generic lambda serves both animator types; it may use only what the two
// have in common.
template <class Tell> void LitAnimatorTest::tellBoth(Tell tell) {
    if (ator) tell(*ator);
    if (lator) tell(*lator);
}

void LitAnimatorTest::showAs(std::string_view look) {
    tellBoth([&](auto& animator) {
        // A trigger that no transition has used yet would stay set and could fire later, after the
        // new look.
        for (const std::string_view other : {"Normal", "Highlighted", "Pressed", "Disabled"})
            animator.ResetTrigger(other);
        animator.SetTrigger(look);
    });
}

void LitAnimatorTest::Update() {
    Engine& engine = Engine::current();
    if (!ator) ator = sceneNode()->GetComponent<Animator>();
    engine.application.targetFrameRate = targetFrameRate;
    // The two rows of buttons are a tenth of the height each, so with a height of 1000 a mouse
    // above 800 belongs to them and doesn't press the screen.
    if (engine.input.mousePosition().y > 0.8f * float(engine.screen.height)) return;
    if (engine.input.GetMouseButtonDown(0)) showAs("Pressed");
    if (engine.input.GetMouseButtonUp(0)) showAs("Normal");
}

void LitAnimatorTest::OnGUI() {
    const Screen& screen = Engine::current().screen;
    const float width = float(screen.width) / 10, height = float(screen.height) / 10;
    const auto cell = [&](std::size_t column, float row) {
        return Rect{float(column) * width, row * height, width, height};
    };
    for (std::size_t i = 0; i < triggerNames.size(); ++i)
        if (GUI::Button(cell(i, 0), triggerNames[i]))
            tellBoth([&](auto& animator) { animator.SetTrigger(triggerNames[i]); });
    // Every name needs a value before the loop indexes them; added ones begin as false, and
    // surplus ones are dropped.
    boolValues.resize(boolNames.size());
    for (std::size_t i = 0; i < boolNames.size(); ++i) {
        GUI::setColor(boolValues[i] ? Color::white() : Color{0, 1, 0, 1});
        if (!GUI::Button(cell(i, 1), boolNames[i])) continue;
        // Flipped first, so that both animators are told the new value.
        boolValues[i].flip();
        tellBoth([&](auto& animator) { animator.SetBool(boolNames[i], boolValues[i]); });
    }
}
