/*
 * Keeps the position of each source in step with the unscaled clock, without making a sound. The
 * state is a Playback that holds for the moment in its clock, and catchUp brings it to the
 * present. The sound pass does so for sources that are switched on, and methods that change a
 * running playback do it first, so that the time gone by counts under the old settings.
 */
#include "engine/audio/AudioSource.h"

#include "engine/Engine.h"
#include "engine/LiveList.h"
#include "engine/SceneNode.h"
#include "util/Numbers.h"
#include "util/object/Field.h"

#include <algorithm>
#include <cmath>

namespace OmbraEngine {

constinit TypeInfo AudioSource::Type{describe<AudioSource, Behaviour>("OmbraEngine.AudioSource")};

std::span<const Field> AudioSource::fields() {
    static constexpr Field all[]{
        stored<&AudioSource::m_clip>("clip"),
        stored<&AudioSource::loop>("loop"),
        stored<&AudioSource::playOnActivation>("playOnActivation"),
        stored<&AudioSource::pitch>("pitch"),
        stored<&AudioSource::volume>("volume"),
        stored<&AudioSource::stereoPan>("stereoPan"),
        stored<&AudioSource::spatialBlend>("spatialBlend"),
        stored<&AudioSource::spreadAngle>("spreadAngle"),
        stored<&AudioSource::dopplerLevel>("dopplerLevel"),
        stored<&AudioSource::minimumDistance>("minimumDistance"),
        stored<&AudioSource::maximumDistance>("maximumDistance"),
        stored<&AudioSource::priority>("priority"),
        stored<&AudioSource::mute>("mute"),
        stored<&AudioSource::bypassAudioEffects>("bypassAudioEffects"),
        stored<&AudioSource::rollOffMode>("rollOffMode"),
    };
    return all;
}

// The engine's part for sound.
struct Sounds {
    explicit Sounds(Engine& engine) {
        engine.soundPass.add([this] { sources.each(advance); });
    }
    static void advance(AudioSource& source) {
        // Has to come first: it is what notices that the clip has run out, after which the node of
        // a passing sound can go.
        source.catchUp();
        if (source.m_goesWhenPlayed && !source.isPlaying()) EngineObject::Destroy(source.sceneNode());
    }
    LiveList<AudioSource> sources;
};

namespace {

double now() { return Engine::current().time.unscaledTime; }

} // namespace

void AudioSource::PlayClipAtPoint(AudioClip* clip, Vector3 point, float volume) {
    if (isNull(clip)) throw ArgumentNullException("clip");
    SceneNode* node = SceneNode::Create("Sound at a point");
    node->transform()->setPosition(point);
    AudioSource& source = *node->AddComponent<AudioSource>();
    // Play does nothing without a clip, so this has to be set before it.
    source.m_clip = clip;
    source.volume = volume;
    source.spatialBlend = 1;
    source.m_goesWhenPlayed = true;
    source.Play();
}

void AudioSource::setClip(AudioClip* clip) {
    if (m_clip == clip) return;
    // Puts the position back to the start, but lets one-shots play out.
    stopClip();
    m_clip = clip;
}

void AudioSource::OnEnable() {
    enginePart<Sounds>().sources.add(*this);
    // A neighbour may have started it already, perhaps for a later time. Playing again would throw
    // away that schedule and position.
    if (playOnActivation && !m_playback.playing) Play();
}

void AudioSource::OnDisable() {
    enginePart<Sounds>().sources.remove(*this);
    Stop();
}

void AudioSource::letGo() { m_clip = nullptr; }

// ---- Playing

// Asks the node, since a neighbour may play it in its own Awake, before this one has heard of the activation.
bool AudioSource::mayPlay() const {
    if (enabled() && loadedAndActive()) return true;
    Log::warning(ToString() + " is switched off, and can't play");
    return false;
}

void AudioSource::PlayAfterDelay(float seconds) { PlayAtScheduledTime(now() + seconds); }

void AudioSource::PlayAtScheduledTime(double time) {
    if (!m_clip || !mayPlay()) return;
    // The clip may have ended since the last pass. If it still plays, it starts over from the
    // beginning; a paused one keeps its position.
    catchUp();
    if (m_playback.playing) stopClip();
    // Backwards from the beginning there would be nothing to play, so it starts at the end.
    if (pitch < 0 && m_playback.position == 0) m_playback.position = m_clip->length();
    m_playback.playing = true;
    m_playback.start = time;
    // Infinity again, which drops an earlier end. An end time must therefore be set after the call
    // that plays.
    m_playback.end = Playback().end;
}

void AudioSource::SetScheduledStartTime(double time) {
    catchUp();
    m_playback.start = time;
}

void AudioSource::SetScheduledEndTime(double time) {
    catchUp();
    m_playback.end = time;
}

void AudioSource::PlayOneShot(AudioClip* clip, float) {
    if (isNull(clip)) return Log::warning(ToString() + " was given no clip to play");
    if (!mayPlay()) return;
    catchUp();
    // One number serves for all one-shots, as only the longest matters: with 2 seconds left, a
    // clip of 3 makes it 3, and a clip of 1 changes nothing.
    m_playback.oneShotsLeft = std::max(m_playback.oneShotsLeft, clip->length());
}

void AudioSource::Pause() {
    // Settles the position at this moment; a later Play goes on from it.
    catchUp();
    m_playback.playing = false;
    m_playback.oneShotsLeft = 0;
}

void AudioSource::Stop() {
    stopClip();
    m_playback.oneShotsLeft = 0;
}

void AudioSource::stopClip() {
    m_playback.playing = false;
    m_playback.position = 0;
}

bool AudioSource::isPlaying() const { return (m_playback.playing && m_clip) || m_playback.oneShotsLeft > 0; }

// ---- The position

int AudioSource::positionInSamples() const {
    return m_clip ? roundToInteger<int>(m_playback.position * m_clip->sampleFrequency()) : 0;
}

void AudioSource::setPositionInSamples(int samples) {
    if (m_clip) moveTo(double(samples) / m_clip->sampleFrequency());
}

void AudioSource::moveTo(double seconds) {
    // Otherwise the time since the last pass would be added to the new position.
    catchUp();
    // NaN and negative times lead to 0, and later ones to the end of the clip.
    m_playback.position = m_clip && seconds > 0 ? std::min(seconds, m_clip->length()) : 0;
}

void AudioSource::catchUp() {
    Playback& playback = m_playback;
    // The clock moves on even when nothing plays, so that a pause isn't made up for later.
    const double to = now(), from = std::exchange(playback.clock, to);
    const double rate = std::isfinite(pitch) ? pitch : 0;
    // These run at the speed of the pitch, whatever its sign: at pitch 2, 3 seconds are over in
    // 1.5.
    playback.oneShotsLeft = std::max(0.0, playback.oneShotsLeft - (to - from) * std::abs(rate));
    if (!playback.playing) return;
    if (!m_clip || to >= playback.end) return stopClip();
    // Counts from the start time if that came after the last clock: from 10 to 11 with a start at
    // 10.5, half a second has played, which at pitch 2 moves the clip by 1. While it still waits,
    // the result is negative and nothing moves.
    if (const double seconds = to - std::fmax(from, playback.start); seconds > 0) advanceClip(seconds * rate);
}

void AudioSource::advanceClip(double seconds) {
    // The clip must not be null, which catchUp has checked. A loop wraps both ways: in a clip of 2
    // seconds, 2.5 becomes 0.5 and -0.5 becomes 1.5. Without a loop, or with a length of 0,
    // leaving the clip at either end stops it.
    const double length = m_clip->length(), position = m_playback.position + seconds;
    if (loop && length > 0)
        m_playback.position = position - std::floor(position / length) * length;
    else if (position >= 0 && position < length)
        m_playback.position = position;
    else
        stopClip();
}

} // namespace OmbraEngine
