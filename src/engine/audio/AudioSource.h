#pragma once

#include "engine/Component.h"
#include "engine/audio/AudioClip.h"

#include <limits>

namespace OmbraEngine {

enum class AudioRollOffMode { Logarithmic, Linear, Custom };
enum class AudioVelocityUpdateMode { Automatic, Fixed, Frame };
enum class AudioSpectrumWindow { Rectangular, Triangle, Hamming, Hann, Blackman };

// Plays clips. Nothing is heard, but its position runs on with the pitch and with Time::unscaledTime, which
// is also the clock of all delays and schedules.
class AudioSource final : public Behaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    static void PlayClipAtPoint(AudioClip* clip, Vector3 point, float volume); // its node goes afterwards

    AudioClip* clip() const { return m_clip ? m_clip.get() : nullptr; }
    void setClip(AudioClip* clip); // another one isn't playing

    bool loop = false, playOnActivation = true;
    float pitch = 1; // below 0 it runs backwards

    // These begin at the position; a source that is playing already, anew. One that is switched off refuses.
    void Play() { PlayAfterDelay(0); }
    void PlayAfterDelay(float seconds);
    void PlayAtScheduledTime(double time);
    void SetScheduledStartTime(double time);
    void SetScheduledEndTime(double time);
    void PlayOneShot(AudioClip* clip, float volumeScale = 1); // over what is playing
    void Pause();
    void Stop();            // and back to the beginning
    bool isPlaying() const; // also while it waits for its time, and during a one-shot

    float position() const { return float(m_playback.position); } // in seconds, within the clip
    void setPosition(float seconds) { moveTo(seconds); }
    int positionInSamples() const;
    void setPositionInSamples(int samples);

    // Only recorded.
    float volume = 1, stereoPan = 0, spatialBlend = 0, spreadAngle = 0, dopplerLevel = 1;
    float minimumDistance = 1, maximumDistance = 500;
    int priority = 128; // 0 is the most important
    bool mute = false, bypassAudioEffects = false, ignoreListenerPause = false, ignoreListenerVolume = false;
    AudioRollOffMode rollOffMode = AudioRollOffMode::Logarithmic;
    AudioVelocityUpdateMode velocityUpdateMode = AudioVelocityUpdateMode::Automatic;

    void OnEnable() override;
    void OnDisable() override;

protected:
    void letGo() override;

private:
    friend struct Sounds;
    struct Playback {
        bool playing = false;
        double position = 0;
        double start = 0, end = std::numeric_limits<double>::infinity();
        double oneShotsLeft = 0; // seconds of the longest
        double clock = 0;        // the time for which all this holds
    };

    bool mayPlay() const;
    void moveTo(double seconds);
    void catchUp(); // with the clock
    void advanceClip(double seconds);
    void stopClip();

    Ref<AudioClip> m_clip;
    NotCopied<Playback> m_playback;
    bool m_goesWhenPlayed = false;
};

} // namespace OmbraEngine
