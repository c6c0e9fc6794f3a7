#pragma once

#include "engine/ScriptBehaviour.h"
#include "engine/audio/AudioClip.h"

class SoundOne;

// A clip of the cache: loaded once, and lent to a few players at a time.
class SoundClip final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    void load(std::string name); // a path among the resources
    const std::string& clipName() const { return m_name; }

    // Lends it to the player until that one's life ends; while it is loading, the player waits for it.
    // Refused too soon after the last time, with too many players, and after a load that has failed.
    bool touch(SoundOne& player);
    bool isStale() const; // nobody has used it for a while

    SoundClip() = default;
    SoundClip& operator=(const SoundClip&) { return *this; } // a clone has no clip, and no players

protected:
    void letGo() override { m_clip = nullptr; }

private:
    static constexpr double m_touchGap = 0.2, m_keptFor = 10; // seconds of game time
    static constexpr int m_maxInstanceCount = 5;

    void onLoaded(EngineObject* asset);
    void onPlayerEnded(SoundOne& player, bool gone);

    std::string m_name;
    Ref<OmbraEngine::AudioClip> m_clip;
    bool m_loading = false;
    int m_usedCount = 0;
    double m_lastTouchTime = -1, m_lastReleaseTime = 0;
    std::vector<Weak<SoundOne>> m_deferGetSounds; // each leaves when its life ends
};
