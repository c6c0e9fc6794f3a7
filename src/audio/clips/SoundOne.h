#pragma once

#include "engine/ScriptBehaviour.h"
#include "engine/audio/AudioSource.h"
#include "host/lua/LuaRegistryRef.h"

// A pooled player of clips. Its life runs from a request to the end of its sound; then it serves the next
// one, with the volume and the distances that it was left with. Fades and the end go by game time.
class SoundOne final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    // The callback is told whether the clip has played to its end. A loop takes none.
    void Play(float fadeTime, bool loop, LuaInterface::LuaRegistryRef onEnd);
    void Stop(float fadeTime);

    bool IsPlaying = false;                              // only the flag: it starts and stops nothing
    float volume = 1, minDistance = 1, maxDistance = 25; // for the next Play
    std::optional<std::string> m_type;                   // under which it was requested

    float currentVolume() const { return m_currentVolume; }
    void setCurrentVolume(float volume);
    bool mute() const { return m_mute; }
    void setMute(bool mute);
    std::int32_t priority() { return source().priority; } // a smaller one is more important

    // ---- For the cache and its clips

    // Called once, when its life ends. One that is `gone` has been destroyed or has another user already.
    using SoundEventHandler = std::function<void(SoundOne& player, bool gone)>;
    void SetEndHandler(SoundEventHandler handler) { m_life.onEnd = std::move(handler); }
    bool canServeAgain() const;                  // not with what a script has added to its node
    void handOut(std::int32_t priority);         // nothing is left of its last life
    void takeClip(OmbraEngine::AudioClip& clip); // and starts, if it has been told to play
    void endLife(bool isOver);

    void Awake() override { source(); }
    void Update() override;
    void OnApplicationPause(bool paused) override;

protected:
    void letGo() override { clearLife(true); }

private:
    struct Life {
        SoundEventHandler onEnd;
        LuaInterface::LuaRegistryRef callback;
        OmbraEngine::RoutineId timer{};
    };

    OmbraEngine::AudioSource& source(); // of its node; added when there is none
    void startClip();
    OmbraEngine::Routine endAfter(double duration);
    void cancelTimer();
    LuaInterface::LuaRegistryRef clearLife(bool gone); // gives the script's callback

    Weak<OmbraEngine::AudioSource> m_audio;
    std::size_t m_partCount = 0; // of its node, since it was first handed out
    NotCopied<Life> m_life;
    bool m_loop = false, m_mute = false;
    float m_currentVolume = 1, m_fadeDestVolume = 1, m_volumeSpeed = 1;
};
