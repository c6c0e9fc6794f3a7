/*
 * Moves one layer of a controller through its states. A frame goes through advance: the visits
 * move and hand over the events that they pass, a fade whose time is up ends, and only then may a
 * new transition begin. play and crossFade change the same two visits from outside, at any time
 * between frames. What is entered and left waits in m_changes until takeChanges fetches it, and
 * addPose gives the sampler the clips of both visits with weights that add up to 1.
 */
#include "engine/animation/StateMachine.h"

#include "engine/animation/Sampler.h"

#include <cmath>

namespace OmbraEngine {

namespace {

StateMachine::Visit visitOf(const AnimatorState* state, std::optional<double> time) {
    // A time that is NaN or infinite begins at 0. Both times of the visit start out equal, so that
    // nothing before the start counts as passed.
    const double start = time && std::isfinite(*time) ? *time : 0;
    return {state, start, start};
}

} // namespace

StateMachine::StateMachine(const AnimatorLayer& layer, const RuntimeAnimatorController& controller)
    : weight(layer.weight), m_layer(&layer), m_controller(&controller) {
    // Without a default state the first one serves. A layer without states keeps null here, and
    // advance then does nothing.
    m_current.state = layer.find(layer.defaultState.hash());
    if (!m_current.state && !layer.states.empty()) m_current.state = &layer.states.front();
}

// ---- Answers

AnimationClip* StateMachine::clipOf(const AnimatorState* state) const {
    AnimationClip* clip = state ? m_controller->clipFor(state->clip.get()) : nullptr;
    return isNull(clip) ? nullptr : clip;
}

double StateMachine::secondsOf(const AnimatorState* state) const {
    // Never 0, since move divides by it. A state without a clip thus takes one second for each
    // length at speed 1.
    const AnimationClip* clip = clipOf(state);
    return clip && clip->length() > 0 ? clip->length() : 1;
}

// A state's own time always runs forwards, so that exit times hold at any speed.
double StateMachine::clipTime(const AnimatorState& state, double time) const {
    // With speed -1 and a clip of 2 seconds, time 0.25 gives (1 - 0.25) * 2 = 1.5 seconds. From
    // time 1 on the result is negative, and addPose leaves it to wrap.
    return (state.speed < 0 ? 1 - time : time) * secondsOf(&state);
}

// The duration is above 0 whenever there is a next state, as crossFade hands all others to play.
float StateMachine::progress() const { return m_next.state ? clamp01(float(m_elapsed / m_duration)) : 0; }

AnimatorStateInfo StateMachine::infoOf(const Visit& visit) const {
    if (!visit.state) return {};
    const AnimationClip* clip = clipOf(visit.state);
    return {.fullPathHash = m_layer->fullPathHash(*visit.state),
            .shortNameHash = visit.state->name.hash(),
            .tagHash = visit.state->tag.hash(),
            .normalizedTime = float(visit.time),
            .length = clip ? clip->length() : 0,
            .speed = visit.state->speed,
            .speedMultiplier = 1,
            .loop = clip && clip->isLooping()};
}

std::vector<AnimatorClipInfo> StateMachine::clipsOf(const Visit& visit) const {
    // weightOf goes by the address of the visit: a copy of next() would be weighed as if it were
    // the current one.
    if (AnimationClip* clip = clipOf(visit.state)) return {{clip, weightOf(visit)}};
    return {};
}

AnimatorTransitionInfo StateMachine::transitionInfo() const {
    return {m_next.state ? float(m_duration) : 0, progress()};
}

// ---- From state to state

void StateMachine::leave(Visit& visit) {
    // Only a state whose entry was announced is reported as left, so the two come in pairs. The
    // info must be taken before the visit is cleared.
    if (visit.isAnnounced) m_changes.push_back({visit.state, infoOf(visit), false});
    visit = {};
}

void StateMachine::endTransition() {
    if (!m_next.state) return;
    // The old state has to leave before the next visit overwrites it. That visit moves over whole,
    // with its time and its flags, so its state isn't announced a second time.
    leave(m_current);
    m_current = std::exchange(m_next, {});
}

void StateMachine::play(const AnimatorState& state, std::optional<double> time) {
    // A state that is being faded in becomes the current one first. Without a time it then simply
    // goes on from where it is; with one it is left and entered anew.
    if (m_next.state == &state) endTransition();
    leave(m_next);
    if (m_current.state == &state && !time) return;
    leave(m_current);
    m_current = visitOf(&state, time);
}

void StateMachine::crossFade(const AnimatorState& state, double seconds, std::optional<double> time,
                             float done) {
    // Written this way round so that NaN, too, switches at once.
    if (!(seconds > 0)) return play(state, time);
    if (!time && &state == (m_next.state ? m_next : m_current).state) return;
    if (progress() >= 0.5f) endTransition(); // of two, it fades from the one that shows more
    // After endTransition there is nothing left here. In the first half of a fade, this drops the
    // state that was coming in.
    leave(m_next);
    m_next = visitOf(&state, time);
    m_duration = seconds;
    // done is the part of the fade that counts as over: 0.25 of 2 seconds starts it at 0.5.
    m_elapsed = done > 0 ? seconds * done : 0;
}

bool StateMachine::hasPassed(float exitTime) const {
    const double from = m_current.previousTime, to = m_current.time, mark = std::floor(from) + exitTime;
    return to - from >= 1 || (from < mark && mark <= to);
}

bool StateMachine::tryTransition(const AnimatorTransition& transition, AnimatorValues& values) {
    if ((transition.exitTime && !hasPassed(*transition.exitTime)) || !values.hold(transition.conditions))
        return false;
    const AnimatorState* destination = m_layer->find(transition.destination.hash());
    if (!destination) return false;
    // Triggers are used up only once the destination is known, so a transition that leads nowhere
    // leaves them to the ones after it.
    values.useTriggers(transition.conditions);
    // A duration that isn't fixed counts in lengths of the current state: 0.25 with a clip of 2
    // seconds fades for 0.5.
    crossFade(*destination,
              transition.duration * (transition.hasFixedDuration ? 1 : secondsOf(m_current.state)),
              transition.offset, 0);
    return true;
}

void StateMachine::takeTransition(AnimatorValues& values) {
    // These go before the state's own, and in both lists the first that succeeds wins. The current
    // state must not be null.
    for (const AnimatorTransition& transition : m_layer->anyStateTransitions) {
        const bool isBarred = !transition.canTransitionToSelf &&
                              m_layer->goesBy(*m_current.state, transition.destination.hash());
        if (!isBarred && tryTransition(transition, values)) return;
    }
    for (const AnimatorTransition& transition : m_current.state->transitions)
        if (tryTransition(transition, values)) return;
}

// ---- The frame

void StateMachine::move(Visit& visit, double seconds, AnimationClip::Events& passed) const {
    if (!visit.state) return;
    // In lengths: half a second at speed 2 in a clip of 4 seconds is 0.25. A step that isn't
    // finite is dropped below, since the time could never recover from it.
    const double step = seconds * std::abs(visit.state->speed) / secondsOf(visit.state);
    visit.previousTime = visit.time;
    if (std::isfinite(step)) visit.time += step;
    // True for the first move of a visit only.
    const bool begins = !std::exchange(visit.hasMoved, true);
    const AnimationClip* clip = clipOf(visit.state);
    // A layer without weight keeps its time running, but raises no events.
    if (!clip || !(weight > 0)) return;
    const AnimationClip::Events events =
        clip->eventsPassed(clipTime(*visit.state, visit.previousTime), clipTime(*visit.state, visit.time),
                           clip->wrapMode, begins);
    passed.insert(passed.end(), events.begin(), events.end());
}

void StateMachine::advance(double seconds, AnimatorValues& values, AnimationClip::Events& passed) {
    if (!m_current.state) return;
    // Reports what play or crossFade entered since the last frame, before its time moves. The call
    // at the end reports what a transition has just entered.
    announce();
    move(m_current, seconds, passed);
    move(m_next, seconds, passed);
    if (std::isfinite(seconds)) m_elapsed += std::abs(seconds);
    if (m_elapsed >= m_duration) endTransition();
    // A running fade isn't interrupted by conditions, but a state whose fade ended just now may
    // already leave again.
    if (!m_next.state) takeTransition(values);
    announce();
}

void StateMachine::announce() {
    // The flag is set last in the condition, so a state without behaviours stays unmarked and
    // leave is silent about it too.
    for (Visit* visit : {&m_current, &m_next})
        if (visit->state && !visit->state->behaviours.empty() && !std::exchange(visit->isAnnounced, true))
            m_changes.push_back({visit->state, infoOf(*visit), true});
}

void StateMachine::addPose(Sampler& sampler, const SceneNode& root) const {
    if (!(weight > 0)) return;
    for (const Visit* visit : {&m_current, &m_next}) {
        // Also null for the empty next visit. If one side of a fade has no clip, the weights stay
        // below 1 and the layers below show through.
        const AnimationClip* clip = clipOf(visit->state);
        if (!clip) continue;
        sampler.add(root, {*clip, clip->wrap(clipTime(*visit->state, visit->time), clip->wrapMode),
                           weightOf(*visit), m_layer->additive});
    }
    sampler.endLayer(weight);
}

} // namespace OmbraEngine
