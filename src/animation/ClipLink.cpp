#include "animation/ClipLink.h"

#include "engine/Log.h"

using namespace OmbraEngine;

AnimationState* ClipLink::lookUp(const Animation* animation) {
    m_animation = animation;
    m_state = animation ? animation->State(m_name) : nullptr;
    return m_state.get();
}

AnimationState* ClipLink::stateToPlayIn(const Animation* animation) {
    m_isWanted = true;
    m_played = stateIn(animation);
    if (!m_played) Log::info("Can't Find clip: " + m_name);
    return m_played.get();
}
