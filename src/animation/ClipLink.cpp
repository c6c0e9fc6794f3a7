/*
 * Resolves a clip's name to its state in an Animation, keeping a speed and the wish to play until
 * the state turns up.
 */
#include "animation/ClipLink.h"

#include "engine/Log.h"

using namespace OmbraEngine;

AnimationState* ClipLink::lookUp(const Animation* animation) {
    m_animation = animation;
    m_isPlayed = false;
    m_state = animation ? animation->State(m_name) : nullptr;
    // Equal speeds mean that nobody else has set one: 1 and 1 become m_speed, 0.5 beside 1 stays.
    if (m_state && m_state->speed == m_state->givenSpeed) m_state->speed = m_state->givenSpeed = m_speed;
    return m_state.get();
}

void ClipLink::setSpeed(const Animation* animation, float speed) {
    m_speed = speed;
    if (AnimationState* state = stateIn(animation)) state->speed = state->givenSpeed = speed;
}

AnimationState* ClipLink::stateToPlayIn(const Animation* animation) {
    m_isWanted = true;
    AnimationState* state = stateIn(animation);
    m_isPlayed = state;
    if (!state) Log::info("Can't Find clip: " + m_name);
    return state;
}
