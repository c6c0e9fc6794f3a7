/*
 * Moves one clip's time and weight on, step by step. advance() steps the fade first, then the
 * time, and returns the events between the old and the new time; m_isOver and m_hasRunOut record
 * that a fade or the clip has come to its end. m_start marks a state that hasn't moved since it
 * began.
 */
#include "engine/animation/AnimationState.h"

#include "util/object/ReleaseLater.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace OmbraEngine {

constinit TypeInfo AnimationState::Type{describe<AnimationState, Object>("OmbraEngine.AnimationState")};

AnimationState::AnimationState(AnimationClip& clip, std::optional<std::string> name, WrapMode wrapMode)
    : name(std::move(name)), wrapMode(wrapMode), m_clip(&clip) {}

void AnimationState::AddMixingTransform(Transform* transform, bool withChildren) {
    RemoveMixingTransform(transform);
    m_mixing.push_back({transform, withChildren});
}

void AnimationState::RemoveMixingTransform(Transform* transform) {
    if (isNull(transform)) throw ArgumentNullException("transform");
    std::erase_if(m_mixing, [&](const MixingTransform& one) { return one.transform == transform; });
}

void AnimationState::setNormalizedTime(float lengths) {
    time = double(lengths) * length();
    m_hasRunOut = false;
}

// With a clip of 2 seconds, beginAt(0.5, 0.1) gives from = 1 and at = 1.1. The next advance()
// starts at 1 if the time is still 1.1, and otherwise where somebody put it.
void AnimationState::beginAt(float lengths, float secondsAgo) {
    setNormalizedTime(lengths);
    m_start = {time, time + secondsAgo};
    time = m_start->at;
}

// At speed 0.5 and time 0.5, a clip of 2 seconds that ends has (2 - 0.5) / 0.5 = 3 seconds left;
// backwards at speed -1 it has 0.5.
double AnimationState::secondsLeft() const {
    double left = std::numeric_limits<double>::infinity();
    if (ends() && speed != 0) left = ((speed > 0 ? length() : 0) - time) / speed;
    return m_fade && m_fade->stops ? std::fmin(left, m_fade->secondsLeft) : left;
}

void AnimationState::start(float startWeight) {
    enabled = true;
    weight = startWeight;
    m_fade.reset();
    m_turn.reset();
    m_isOver = false;
}

// Asking for the same fade in every frame doesn't put off its end.
void AnimationState::fade(Fade fade) {
    m_hasRunOut = false;
    if (!(fade.secondsLeft > 0)) {
        start(fade.target);
        if (fade.stops) stop();
        return;
    }
    if (m_fade && m_fade->target == fade.target)
        fade.secondsLeft = std::min(fade.secondsLeft, m_fade->secondsLeft);
    start(enabled ? weight : 0);
    m_fade = fade;
}

void AnimationState::fadeOut(float seconds) {
    if (enabled) fade({0, seconds, true});
}

void AnimationState::stop() {
    start(0);
    // Must follow start(), which switches it on. m_hasRunOut stays as it is, so hasRunOut() still
    // answers after the stop.
    enabled = false;
    rewind();
}

void AnimationState::rewind() {
    time = 0;
    m_start = Start();
}

AnimationClip::Events AnimationState::advance(float seconds) {
    const float atSpeed = std::exchange(m_sharedSpeed, {}).value_or(speed);
    if (m_fade) {
        const bool arrives = seconds >= m_fade->secondsLeft;
        // Taking the share of what is left keeps the fade even: from 0 to 1 with 0.4 seconds left,
        // steps of 0.1 give 0.25, then 0.5.
        weight = arrives ? m_fade->target : lerp(weight, m_fade->target, seconds / m_fade->secondsLeft);
        m_fade->secondsLeft -= seconds;
        m_isOver = arrives && m_fade->stops;
        if (arrives) m_fade.reset();
    }
    const double from = m_start && time == m_start->at ? m_start->from : time;
    const double step = double(seconds) * atSpeed;
    if (std::isfinite(step)) time += step;
    m_hasRunOut = ends() && (atSpeed > 0 ? !(time < length()) : atSpeed < 0 && !(time > 0));
    m_isOver |= m_hasRunOut;
    if (m_clip && weight > 0)
        return m_clip->eventsPassed(from, time, wrapMode, std::exchange(m_start, {}).has_value());
    if (seconds > 0) m_start.reset(); // while the game stands still, one that fades in has yet to begin
    return {};
}

void AnimationState::leave() {
    releaseLater(this);
    // From here on length() is 0 and the times in lengths read 0.
    m_clip = nullptr;
    markDestroyed();
}

} // namespace OmbraEngine
