#pragma once

#include "animation/LitAnimatorParameter.h"

enum class LitAnimatorConditionMode { If = 1, IfNot, Greater, Less, Equals = 6, NotEqual };
enum class LitAnimatorTransitionInterruptionSource {
    None,
    Source, // interrupts as little as None
    Destination,
    SourceThenDestination,
    DestinationThenSource
};

struct LitAnimatorCondition {
    static std::span<const Field> fields();

    LitAnimatorConditionMode mode = LitAnimatorConditionMode::If;
    float threshold = 0;
    LitParameterName parameter;

    std::int32_t ParameterHash() const { return parameter.hash(); }
};

// The way from one state of a LitAnimator to another.
class LitAnimatorStateTransition final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    std::vector<LitAnimatorCondition> conditions; // all must hold
    int destinationStateID = 0;                   // among the states of its machine
    bool isExit = false;                          // only recorded
    bool canTransitionToSelf = false;             // from any state: again, while it is the current one
    bool hasExitTime = false;
    float exitTime = 0;            // within a loop of the state that it leaves
    bool hasFixedDuration = false; // in seconds; otherwise in lengths of the clip that it leaves
    float duration = 0;
    float offset = 0; // where the destination's clip begins, in its lengths
    LitAnimatorTransitionInterruptionSource interruptionSource{};
};

using LitAnimatorTransitions = std::vector<OwnRef<LitAnimatorStateTransition>>; // an element may be null
