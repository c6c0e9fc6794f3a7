#pragma once

#include "engine/animation/Animator.h"
#include "host/lua/LuaOmbraEventHandler.h"

#include <map>

// Tells when a state of the Animator on its node is the current one, once for each registration. It is
// enabled only while it waits for one.
class AnimatorStateNotifier final : public LuaOmbraEventHandler {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    using AnimatiorStateActivateEvent =
        OmbraEngineEx::Events::NamedEvent<"AnimatorStateNotifier+AnimatiorStateActivateEvent", std::string>;
    OmbraEngineEx::Events::OwnEvent<AnimatiorStateActivateEvent> onStateActivate; // with the full path

    bool RegisterState(int layer, std::string_view stateFullPath); // false unless a running animator has it

    void Update() override;

private:
    OmbraEngine::Animator* controlledAnimator() const; // null when there is none, or it has no controller

    NotCopied<std::map<std::int32_t, std::string>> m_registeredStates;
};
