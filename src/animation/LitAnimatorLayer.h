/*
 * Joins a state machine and a name into one object, which passes clip listing and clearing on to
 * the machine.
 */
#pragma once

#include "animation/LitAnimatorMachine.h"

class LitAnimatorLayer final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    LitAnimatorMachine stateMachine;
    std::string name;

    std::vector<OmbraEngine::AnimationClip*> GetClips() const { return stateMachine.GetClips(); }
    void Clear() { stateMachine.Clear(); }
};
