#pragma once

#include "effects/FxOne.h"

// An effect, for as long as that life of its player lasts. Afterwards the player serves somebody else.
class EffectLife {
public:
    EffectLife() = default;
    explicit EffectLife(FxOne& player) : m_player(&player), m_lives(player.lives()) {}

    FxOne* player() const { return m_player && m_player->lives() == m_lives ? m_player.get() : nullptr; }
    void StopPlay() const {
        if (FxOne* playing = player()) playing->StopPlay();
    }

private:
    Weak<FxOne> m_player;
    std::uint32_t m_lives = 0;
};
