#pragma once

#include "effects/FxOne.h"

// The effect that a motor carries, for as long as that life of its player lasts. Afterwards the player serves
// somebody else.
class CarriedEffect {
public:
    CarriedEffect() = default;
    explicit CarriedEffect(FxOne& player) : m_player(&player), m_lives(player.lives()) {}

    FxOne* player() const { return m_player && m_player->lives() == m_lives ? m_player.get() : nullptr; }
    // A motor on the player's own node went back to the pool with it, and must not fly the next effect.
    bool wasRecycledWith(const OmbraEngine::Component& motor) const {
        return m_player && !player() && m_player->sceneNode() == motor.sceneNode();
    }
    void StopPlay() const {
        if (FxOne* playing = player()) playing->StopPlay();
    }

private:
    Weak<FxOne> m_player;
    std::uint32_t m_lives = 0;
};
