#pragma once

#include "engine/animation/Animation.h"

// Leads from a clip to its state in an Animation, which is looked up by name only once. The Animation may
// lack the clip for a while, and there may be no Animation: then there is no state.
class ClipLink {
public:
    using Animation = OmbraEngine::Animation;
    using AnimationState = OmbraEngine::AnimationState;

    explicit ClipLink(std::string name = {}) : m_name(std::move(name)) {}
    const std::string& name() const { return m_name; }

    AnimationState* stateIn(const Animation* animation) {
        return m_state && m_animation == animation ? m_state.get() : lookUp(animation);
    }

    // A clip that is only found later gets it then, unless it has a speed of its own.
    void setSpeed(const Animation* animation, float speed);
    void setLaterSpeed(float speed) { m_speed = speed; }

    // For whoever is about to play it: a missing one is a line in the log, and is looked out for.
    AnimationState* stateToPlayIn(const Animation* animation);
    bool hasArrivedIn(const Animation* animation) { return m_isWanted && stateIn(animation) && !m_isPlayed; }

private:
    AnimationState* lookUp(const Animation* animation);

    Weak<AnimationState> m_state;
    const Animation* m_animation = nullptr; // only compared
    float m_speed = 1;
    bool m_isWanted = false, m_isPlayed = false;
    std::string m_name;
};
