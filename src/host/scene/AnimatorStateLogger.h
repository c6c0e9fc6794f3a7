#pragma once

#include "engine/animation/AnimatorController.h"

// Logs when the animator of the local player enters or leaves the state that it hangs on.
class AnimatorStateLogger final : public OmbraEngine::AnimatorStateBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    using Animator = OmbraEngine::Animator;
    using StateInfo = OmbraEngine::AnimatorStateInfo;

    std::string ShowName;

    void OnStateEnter(Animator& animator, const StateInfo& state, int layer) override;
    void OnStateExit(Animator& animator, const StateInfo& state, int layer) override;

private:
    void log(std::string_view label, const Animator& animator, const StateInfo& state, int layer) const;
};
