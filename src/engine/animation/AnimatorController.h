#pragma once

#include "engine/animation/AnimatorInfo.h"

namespace OmbraEngine {

class Animator;
class AnimatorController;

// What an animator runs: the state machines of a controller, and the clips that they play.
class RuntimeAnimatorController : public EngineObject {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    virtual AnimatorController* machines() = 0;                    // may be null
    virtual AnimationClip* clipFor(AnimationClip* clip) const = 0; // what plays where a state has that clip

    std::vector<AnimationClip*> animationClips(); // one for each clip of the states
};

// Hangs on a state, and hears when any animator enters or leaves it: with the events of that frame.
class AnimatorStateBehaviour : public EngineObject {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    virtual void OnStateEnter(Animator& animator, const AnimatorStateInfo& state, int layer) = 0;
    virtual void OnStateExit(Animator& animator, const AnimatorStateInfo& state, int layer) = 0;
};

struct AnimatorParameter {
    static TypeInfo Type;
    static std::span<const Field> fields();
    enum Kind : int { Float = 1, Integer = 3, Bool, Trigger = 9, Vector, Rotation };

    AnimatorName name;
    Kind kind = Float;
    double defaultValue = 0; // of those that are one number
};

struct AnimatorCondition {
    static std::span<const Field> fields();
    enum Mode : int { If = 1, IfNot, Greater, Less, Equals = 6, NotEqual };

    AnimatorName parameter;
    Mode mode = If;
    double threshold = 0;
};

struct AnimatorTransition {
    static std::span<const Field> fields();

    AnimatorName destination; // a state of the same layer
    std::vector<AnimatorCondition> conditions = {};
    std::optional<float> exitTime = {}; // in lengths: it is taken only as the state passes this, in any lap
    float duration = 0;
    bool hasFixedDuration = true;    // in seconds; otherwise in lengths of the state that it leaves
    float offset = 0;                // where the destination begins, in its lengths
    bool canTransitionToSelf = true; // from any state
};

struct AnimatorState {
    static std::span<const Field> fields();

    AnimatorName name;
    Ref<AnimationClip> clip = {};
    float speed = 1; // below 0 the clip plays backwards
    AnimatorName tag = {};
    std::vector<AnimatorTransition> transitions = {}; // the first that holds is taken
    std::vector<Ref<AnimatorStateBehaviour>> behaviours = {};
};

struct AnimatorLayer {
    static std::span<const Field> fields();

    // A state goes by the hash of its name, and by that of its full path.
    const AnimatorState* find(std::int32_t hash) const; // null when there is none
    bool goesBy(const AnimatorState& state, std::int32_t hash) const;
    std::int32_t fullPathHash(const AnimatorState& state) const;

    AnimatorName name;
    std::vector<AnimatorState> states = {};
    AnimatorName defaultState = {};                           // without one, the first
    std::vector<AnimatorTransition> anyStateTransitions = {}; // they come before those of the state
    float weight = 1;
    bool additive = false;
};

// Plain data, which stays as it is once an animator runs it, and goes when it is destroyed.
class AnimatorController final : public RuntimeAnimatorController {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    std::vector<AnimatorParameter> parameters;
    std::vector<AnimatorLayer> layers; // from the lowest up

    std::vector<AnimationClip*> clips() const; // each once

    AnimatorController* machines() override { return this; }
    AnimationClip* clipFor(AnimationClip* clip) const override { return clip; }
    void OnLoaded() override; // complains of a transition that can never be taken for a wrong name

protected:
    void die() override;
};

} // namespace OmbraEngine
