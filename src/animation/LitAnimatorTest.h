#pragma once

#include "animation/LitAnimator.h"
#include "engine/animation/Animator.h"
#include "engine/gui/GUIBehaviour.h"

// Gives an Animator and a LitAnimator the same inputs, so that they can be compared: a row of buttons for
// triggers, one for truth values, and below them the screen, which is pressed like a button.
class LitAnimatorTest final : public OmbraEngine::GUIBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    Weak<OmbraEngine::Animator> ator; // without one, that of its node
    Weak<LitAnimator> lator;
    std::vector<std::string> triggerNames, boolNames;
    std::vector<bool> boolValues;
    int targetFrameRate = 25;

    // Only recorded.
    int frameRate = 25;
    std::vector<std::string> floatNames, intNames;
    std::vector<float> floatValues;
    std::vector<int> intValues;

    void Update() override;
    void OnGUI() override;

private:
    template <class Tell> void tellBoth(Tell tell);
    void showAs(std::string_view look);
};
