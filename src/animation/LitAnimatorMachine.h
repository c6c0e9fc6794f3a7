#pragma once

#include "animation/LitAnimatorState.h"

#include <algorithm>

// The states of one layer of a LitAnimator: it takes at most one transition each time it is asked, and plays
// it as a cross-fade on the Animation. What is wrong with its data is logged once, and passed over.
class LitAnimatorMachine {
public:
    static std::span<const Field> fields();

    using Animation = OmbraEngine::Animation;
    using State = LitAnimatorState;
    using Transition = LitAnimatorStateTransition;
    using StateEventHandle = std::function<void(State&)>;

    std::vector<OwnRef<State>> states;
    LitAnimatorTransitions anyStateTransitions; // they interrupt whatever runs
    OwnRef<State> defaultState;                 // a record of its own, equal to one of the states

    // It plays for that component from now on, and checks its data anew. The speed is for clips that have
    // none of their own yet.
    void connect(OmbraEngine::Component& owner, Animation* animation, float speed);
    Animation* animation() const { return m_run.animation.get(); }
    NotCopied<StateEventHandle> OnEnterState, OnExitState;

    void Update(const LitAnimatorParameters& parameters, float deltaTime);
    void ParameterChanged(const LitAnimatorParameters& parameters);
    void Play(std::string_view stateName, float normalizedTime); // starts no clip, and tells nobody
    void Clear();                                                // stops all clips; it begins anew
    void goOn(); // where its state was: the clips have only come now, or somebody else has stopped them
    void SetSpeed(Animation* animation, float speed);

    State* CurrentState() const { return m_run.current.get(); }
    bool isRunning() const { return CurrentState(); }
    bool IsInTransition() const {
        return m_run.transitionTime <= m_run.transitionDuration && m_run.transition;
    }
    State* FindState(std::string_view name) const; // null when there is none
    bool HasState(std::int32_t nameHash) const;
    std::vector<OmbraEngine::AnimationClip*> GetClips() const; // each once
    template <class Visit> void eachClip(Visit visit) {
        for (const auto& state : states)
            if (state) std::ranges::for_each(state->playedClips(), visit);
        if (defaultState) std::ranges::for_each(defaultState->playedClips(), visit);
    }

    // A mode that doesn't suit the parameter is an exception, and so are Equals and NotEqual for any number.
    static bool IsMatch(const LitAnimatorParameter& parameter, const LitAnimatorCondition& condition);

private:
    struct Run {
        const LitAnimatorParameters* parameters = nullptr; // of the call that is running
        Weak<Animation> animation;
        Ref<State> current, last;
        Ref<Transition> transition; // stays when it is over
        float transitionDuration = 0, transitionTime = 0;
        bool isChecked = false;
        Weak<OmbraEngine::Component> owner;
        std::vector<std::string> complaints;
    };

    bool prepare(const LitAnimatorParameters& parameters);
    void check();
    void check(State& state);
    void checkWays(const LitAnimatorTransitions& transitions, std::string_view from);
    void complain(std::string_view stateName, std::string_view fault);

    Transition* MatchedTransition() const;
    Transition* TransitionFromAny() const { return firstMatch(anyStateTransitions, *m_run.current); }
    Transition* FindMatchedTransition(const State* state) const;
    Transition* firstMatch(const LitAnimatorTransitions& transitions, const State& from) const;
    bool hasPassedExit(const State& from, const Transition& way) const;
    bool IsAllConditionsMatched(std::span<const LitAnimatorCondition> conditions) const;
    bool IsConditionMatch(const LitAnimatorCondition& condition) const;
    LitAnimatorParameter* GetParameterByName(std::string_view name) const {
        return findParameter(*m_run.parameters, name);
    }
    State* destinationOf(const Transition& transition) const;

    void Enter();
    void ApplyTransition(Ref<Transition> transition, float delta);
    void ResetTransitionsTriggers(const Transition& transition);
    void setCurrentState(State* state);
    void play(State& state, float fadeLength);
    void fadeOut(State& left, State& entered, float fadeLength);

    NotCopied<Run> m_run;
};
