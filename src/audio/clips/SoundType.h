#pragma once

#include "engine/ScriptBehaviour.h"

class SoundOne;

// A group of sounds that are muted and limited together. Its players in use hang under its node.
class SoundType final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    std::int32_t maxCount = 1; // of those that play at once

    bool mute() const { return m_mute; }
    void setMute(bool mute, bool instant); // instant: also for the players that it has now

    // Whether one more may play. When the type is full, a less important one is faded out for it.
    bool makeRoomFor(std::int32_t priority);

private:
    std::vector<SoundOne*> players() const;

    bool m_mute = false;
};
