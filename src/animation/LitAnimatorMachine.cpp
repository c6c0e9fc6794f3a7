/*
 * Decides which state of a layer is current and moves the clips on the Animation from one state to
 * the next. connect() binds the Animation and calls for a new check of the data. Update() and
 * ParameterChanged() both start with prepare(), which notes the parameters, checks what is
 * unchecked and enters the default state if none is running. MatchedTransition() then picks a
 * transition, and ApplyTransition() carries it out between the exit and the enter event. They
 * share m_run, with the current state, the last one and the latest transition; a listener may
 * change it during an event, so isRunning() is asked again afterwards.
 */
#include "animation/LitAnimatorMachine.h"

#include "engine/Log.h"
#include "engine/animation/AnimatorName.h"
#include "util/object/Field.h"

#include <algorithm>
#include <fmt/format.h>

using namespace OmbraEngine;

namespace {

// Falls back to the number where the list has no name: with the modes below, 3 gives "Greater",
// while 5 has an empty entry and gives "5".
template <class E> std::string nameOfValue(E value, std::initializer_list<std::string_view> names) {
    const auto index = std::size_t(value);
    const std::string_view name = index < names.size() ? names.begin()[index] : "";
    return name.empty() ? std::to_string(int(value)) : std::string(name);
}

} // namespace

std::span<const Field> LitAnimatorMachine::fields() {
    static constexpr Field all[]{
        stored<&LitAnimatorMachine::states>("states"),
        stored<&LitAnimatorMachine::anyStateTransitions>("anyStateTransitions"),
        stored<&LitAnimatorMachine::defaultState>("defaultState"),
    };
    return all;
}

LitAnimatorState* LitAnimatorMachine::FindState(std::string_view name) const {
    // Looks only through the list, not at defaultState; of two states with the same name the first
    // one counts.
    for (const auto& state : states)
        if (state && state->name == name) return state.get();
    return nullptr;
}

bool LitAnimatorMachine::HasState(std::int32_t nameHash) const {
    return std::ranges::any_of(states, [&](const auto& state) {
        return state && state->name && animatorHash(*state->name) == nameHash;
    });
}

std::vector<AnimationClip*> LitAnimatorMachine::GetClips() const {
    std::vector<AnimationClip*> clips;
    for (const auto& state : states) {
        if (!state) continue;
        addDistinctClip(clips, state->clip());
        if (state->isBlendTree())
            for (AnimationClip* clip : state->blendTree()->GetClips()) addDistinctClip(clips, clip);
    }
    return clips;
}

// ---- Checking what was authored

void LitAnimatorMachine::connect(Component& owner, Animation* animation, float speed) {
    m_run.owner = &owner;
    m_run.animation = animation;
    m_run.isChecked = false;
    eachClip([&](ClipLink& clip) {
        // Set before stateIn(), whose lookup hands the speed to a state it finds; the other way
        // round that state would get the former speed.
        clip.setLaterSpeed(speed);
        clip.stateIn(animation);
    });
}

void LitAnimatorMachine::check() {
    m_run.isChecked = true;
    // Nothing else is checked then, and as Enter() does nothing either, prepare() keeps returning
    // false.
    if (!defaultState) return complain("default", "there is none, so the layer is skipped");
    check(*defaultState);
    for (const auto& state : states)
        if (state) check(*state);
    checkWays(anyStateTransitions, "any");
}

void LitAnimatorMachine::check(State& state) {
    const std::string name = state.name.value_or("");
    // Needs m_run.parameters, which prepare() sets before any check.
    const std::string_view fault = state.isBlendTree() ? state.blendTree()->fault(*m_run.parameters) : "";
    state.m_run.isChecked = true;
    state.m_run.isBad = !fault.empty();
    if (state.m_run.isBad) complain(name, fault);
    // Now, while it is known to be sound: a clip may be destroyed before the state is entered.
    if (LitBlendTreeSerialization* tree = state.playedTree(); tree && !tree->IsAssembled())
        tree->AssembleTrees();
    checkWays(state.transitions(), name);
}

void LitAnimatorMachine::checkWays(const LitAnimatorTransitions& transitions, std::string_view from) {
    // This only reports it: firstMatch() passes over such a transition, and the others of the
    // state still work.
    if (std::ranges::any_of(transitions, [&](const auto& way) { return way && !destinationOf(*way); }))
        complain(from, "a transition leads to a state that isn't there");
}

// The default state has the faults of the one it was copied from, and the data is checked again and again.
void LitAnimatorMachine::complain(std::string_view stateName, std::string_view fault) {
    const std::string node = m_run.owner ? m_run.owner->name().value_or("") : "";
    const std::string line = fmt::format("LitAnimator on {}, state {}: {}", node, stateName, fault);
    if (std::ranges::find(m_run.complaints, line) != m_run.complaints.end()) return;
    m_run.complaints.push_back(line);
    Log::error(line);
}

// ---- Deciding

bool LitAnimatorMachine::prepare(const LitAnimatorParameters& parameters) {
    // Comes first, as both the check and the entering of a blend tree read the parameters. Only a
    // pointer is kept, so they must outlive its use.
    m_run.parameters = &parameters;
    if (!m_run.isChecked) check();
    if (!isRunning()) Enter();
    // Enter() may have found no default state, or its listener may have cleared the machine, so
    // whether it runs is asked anew.
    if (isRunning() && !m_run.current->m_run.isChecked) check(*m_run.current);
    return isRunning();
}

void LitAnimatorMachine::Update(const LitAnimatorParameters& parameters, float deltaTime) {
    if (!prepare(parameters)) return;
    Animation* played = animation();
    State& current = *m_run.current;
    // A clip that was missing when its state was played has turned up in the Animation, so the
    // state is played again from where it is.
    if (std::ranges::any_of(current.playedClips(), [&](ClipLink& clip) { return clip.hasArrivedIn(played); }))
        goOn();
    if (IsInTransition()) {
        if (m_run.last)
            m_run.last->Update(played);
        else
            Log::error("last State == null");
        m_run.transitionTime += deltaTime;
    }
    current.Update(played);
    // The time added above may have ended the transition. The state that was left is then dropped,
    // but m_run.transition stays for MatchedTransition() to compare with.
    if (m_run.last && m_run.transition && !IsInTransition()) m_run.last = nullptr;
    if (Transition* transition = MatchedTransition()) ApplyTransition(transition, deltaTime);
}

void LitAnimatorMachine::ParameterChanged(const LitAnimatorParameters& parameters) {
    if (!prepare(parameters)) return;
    // No time has passed since the last update, hence the 0.
    if (Transition* transition = MatchedTransition()) ApplyTransition(transition, 0);
    // A listener may have stopped the machine during the transition. The weights are computed here
    // so that a blend tree follows the new value without waiting for an update.
    if (LitBlendTreeSerialization* tree = isRunning() ? m_run.current->playedTree() : nullptr) {
        tree->CalculateWeights(parameters);
        tree->ApplyWeight(animation());
    }
}

LitAnimatorStateTransition* LitAnimatorMachine::MatchedTransition() const {
    if (!isRunning()) return nullptr;
    // Transitions from any state go first. The latest one is refused unless it may lead to itself;
    // otherwise it would start its state over as long as its conditions hold.
    if (Transition* any = TransitionFromAny(); any && (m_run.transition != any || any->canTransitionToSelf))
        return any;
    if (!IsInTransition()) return FindMatchedTransition(CurrentState());

    // The first state has priority, and the second is only asked if the first has no match. Either
    // may be null.
    const auto firstOf = [&](const State* first, const State* second) {
        Transition* found = FindMatchedTransition(first);
        return found ? found : FindMatchedTransition(second);
    };
    using enum LitAnimatorTransitionInterruptionSource;
    switch (m_run.transition->interruptionSource) {
    case Destination:
        return FindMatchedTransition(CurrentState());
    case SourceThenDestination:
        return firstOf(m_run.last.get(), CurrentState());
    case DestinationThenSource:
        return firstOf(CurrentState(), m_run.last.get());
    // Only the transitions from any state, tried above, can interrupt this one.
    default:
        return nullptr;
    }
}

LitAnimatorStateTransition* LitAnimatorMachine::FindMatchedTransition(const State* state) const {
    return state ? firstMatch(state->transitions(), *state) : nullptr;
}

LitAnimatorStateTransition* LitAnimatorMachine::firstMatch(const LitAnimatorTransitions& transitions,
                                                           const State& from) const {
    // The order of the list is the priority: the first transition that meets its exit time and
    // conditions and has a destination is taken.
    for (const auto& way : transitions)
        if (way && (!way->hasExitTime || hasPassedExit(from, *way)) &&
            IsAllConditionsMatched(way->conditions) && destinationOf(*way))
            return way.get();
    return nullptr;
}

// A clip that ends is rewound at once, so that nobody sees the last of its way. Of a state that is being
// left, the exit time that was passed counts until its next update, but the way that has begun by it goes on.
bool LitAnimatorMachine::hasPassedExit(const State& from, const Transition& way) const {
    if (&from != CurrentState()) return from.IsCrossed(way.exitTime) && m_run.transition != &way;
    // For the current state, having run out counts as passing whatever exit time the transition
    // has.
    return from.IsCrossed(way.exitTime) || m_run.current->hasRunOut(animation());
}

LitAnimatorState* LitAnimatorMachine::destinationOf(const Transition& transition) const {
    // A negative ID becomes a huge index, so -1 also yields null.
    const auto index = std::size_t(transition.destinationStateID);
    return index < states.size() ? states[index].get() : nullptr;
}

bool LitAnimatorMachine::IsAllConditionsMatched(std::span<const LitAnimatorCondition> conditions) const {
    // True for an empty list, so a transition without conditions waits only for its exit time, or
    // is taken at once if it has none.
    return std::ranges::all_of(conditions,
                               [&](const auto& condition) { return IsConditionMatch(condition); });
}

bool LitAnimatorMachine::IsConditionMatch(const LitAnimatorCondition& condition) const {
    const LitAnimatorParameter* parameter = findParameter(*m_run.parameters, condition.ParameterHash());
    // A condition on an unknown parameter fails, and its transition with it.
    return parameter && IsMatch(*parameter, condition);
}

bool LitAnimatorMachine::IsMatch(const LitAnimatorParameter& parameter,
                                 const LitAnimatorCondition& condition) {
    using enum LitAnimatorParameterType;
    using enum LitAnimatorConditionMode;
    // The mode isn't looked at: a trigger matches while it is set.
    if (parameter.kind == Trigger) return parameter.defaultBool;
    if (parameter.kind == Bool) {
        if (condition.mode == If) return parameter.defaultBool;
        if (condition.mode == IfNot) return !parameter.defaultBool;
    } else {
        // Integers are compared as floats, so 3 is greater than a threshold of 2.5.
        const float value = parameter.kind == Int ? float(parameter.defaultInt) : parameter.defaultFloat;
        if (condition.mode == Greater) return value > condition.threshold;
        if (condition.mode == Less) return value < condition.threshold;
    }
    // Reached when mode and kind don't fit, as with Greater on a Bool or Equals on an Int.
    throw InvalidOperationException(fmt::format(
        "mode not match type {}   {}",
        nameOfValue(condition.mode, {"", "If", "IfNot", "Greater", "Less", "", "Equals", "NotEqual"}),
        nameOfValue(parameter.kind, {"", "Float", "", "Int", "Bool"})));
}

// ---- Playing

void LitAnimatorMachine::setCurrentState(State* state) {
    // Comes before the exchange, while m_run.current is still the state whose tree has to leave.
    if (isRunning() && m_run.current->isBlendTree()) m_run.current->blendTree()->leave(animation());
    m_run.last = std::exchange(m_run.current, Ref(state));
}

// A single clip fades all others out.
void LitAnimatorMachine::play(State& state, float fadeLength) {
    if (LitBlendTreeSerialization* tree = state.playedTree()) {
        // The weights have to fit the present parameters before the tree fades in with them.
        tree->CalculateWeights(*m_run.parameters);
        return tree->CrossFade(animation(), fadeLength);
    }
    // stateToPlayIn() also notes that a missing clip is wanted, which lets Update() start it once
    // it arrives.
    for (ClipLink& clip : state.playedClips())
        if (clip.stateToPlayIn(animation())) animation()->CrossFade(clip.name(), fadeLength);
}

// What the new state doesn't play too. A single clip stops at once where nothing follows it.
void LitAnimatorMachine::fadeOut(State& left, State& entered, float fadeLength) {
    const std::span<ClipLink> next = entered.playedClips();
    if (next.empty() && left.playedTree()) return left.playedTree()->Stop(animation(), fadeLength);
    // If A and B were playing and the new state has B and C, only A fades out here; B is left to
    // play().
    for (ClipLink& clip : left.playedClips())
        if (AnimationState* state = clip.stateIn(animation());
            state && std::ranges::find(next, clip.name(), &ClipLink::name) == next.end())
            state->fadeOut(next.empty() ? 0 : fadeLength);
}

void LitAnimatorMachine::Enter() {
    if (!defaultState) return;
    if (!defaultState->m_run.isChecked) check(*defaultState);
    setCurrentState(defaultState.get());
    play(*defaultState, 0);
    // The event comes last, since its listener may change or clear the machine.
    if (OnEnterState) OnEnterState(*defaultState);
}

// Holds its own reference to the transition, because a listener may replace the layers that own
// it.
void LitAnimatorMachine::ApplyTransition(Ref<Transition> transition, float delta) {
    // There is a destination, as firstMatch() returns no transition without one.
    State& entered = *destinationOf(*transition);
    if (!entered.m_run.isChecked) check(entered);
    if (OnExitState && isRunning()) OnExitState(*m_run.current);
    if (!isRunning()) return; // the listener has switched the node off
    State& left = *m_run.current;
    setCurrentState(&entered);

    const float fadeLength = transition->duration;
    // A duration that isn't fixed is a share of the left state's length: 0.25 of a length of 2
    // gives 0.5.
    m_run.transitionDuration = transition->hasFixedDuration ? fadeLength : fadeLength * left.length();
    m_run.transitionTime = 0;
    m_run.transition = transition;

    fadeOut(left, entered, fadeLength);
    // The transition's offset and the time of this frame go only to a single clip; a blend tree
    // begins at 0.
    if (entered.isBlendTree())
        entered.beginAt(animation(), 0, 0);
    else
        entered.beginAt(animation(), transition->offset, delta);
    play(entered, fadeLength);
    entered.Enter(animation());
    // Done before the enter event, or a trigger that the listener sets there would be wiped out
    // again.
    ResetTransitionsTriggers(*transition);
    if (OnEnterState) OnEnterState(entered);
}

void LitAnimatorMachine::ResetTransitionsTriggers(const Transition& transition) {
    for (const LitAnimatorCondition& condition : transition.conditions) {
        // Only a condition with mode If uses up its trigger; under another mode the trigger stays
        // set.
        if (condition.mode != LitAnimatorConditionMode::If) continue;
        LitAnimatorParameter* parameter = GetParameterByName(condition.parameter.text());
        if (parameter && parameter->kind == LitAnimatorParameterType::Trigger) parameter->defaultBool = false;
    }
}

void LitAnimatorMachine::Play(std::string_view stateName, float normalizedTime) {
    State* state = FindState(stateName);
    if (!state) return Log::info(fmt::format("Can't find {}", stateName));
    if (state != CurrentState()) setCurrentState(state);
    state->SetNormalizedTime(animation(), normalizedTime);
}

void LitAnimatorMachine::Clear() {
    if (animation() && animation()->isPlaying()) animation()->Stop();
    // Forgotten too, so that the same transition from any state can be taken again after the new
    // beginning.
    m_run.transition = nullptr;
    m_run.transitionDuration = m_run.transitionTime = 0;
    // Without a current state the next prepare() enters the default one. No exit event is sent.
    setCurrentState(nullptr);
}

// One that had run out before it was stopped only shows its end.
void LitAnimatorMachine::goOn() {
    if (!isRunning()) return;
    // Taken before play(), which may start the clips over: a state at 0.4 returns to 0.4, and one
    // that had run out goes to 1.
    const float time = m_run.current->hasRunOut(animation()) ? 1 : m_run.current->normalizedTime();
    play(*m_run.current, 0);
    m_run.current->SetNormalizedTime(animation(), time);
}

void LitAnimatorMachine::SetSpeed(Animation* played, float speed) {
    for (std::size_t i = 0; i < states.size(); ++i) {
        if (!states[i] || !(states[i]->isBlendTree() || states[i]->clip())) {
            Log::warning(fmt::format("state/clip null @state {}  ", i));
            continue;
        }
        for (ClipLink& clip : states[i]->playedClips()) {
            // The link keeps the speed even if the clip is missing, and passes it on when the clip
            // is found.
            clip.setSpeed(played, speed);
            if (states[i]->isBlendTree() && !clip.stateIn(played))
                Log::warning(fmt::format("missing clip: {}  ", clip.name()));
        }
    }
    // The default state is an object apart from the list, with clip links of its own, so the loop
    // above doesn't reach it.
    if (defaultState)
        for (ClipLink& clip : defaultState->playedClips()) clip.setSpeed(played, speed);
}
