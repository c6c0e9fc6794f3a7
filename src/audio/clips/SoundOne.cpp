#include "audio/clips/SoundOne.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "host/lua/Callback.h"

#include <cmath>
#include <limits>

using LuaInterface::LuaRegistryRef;
using OmbraEngine::AudioSource;

constinit TypeInfo SoundOne::Type{describe<SoundOne, ScriptBehaviour>("SoundOne")};

AudioSource& SoundOne::source() {
    if (!m_audio) m_audio = sceneNode()->getOrAddComponent<AudioSource>();
    return *m_audio;
}

// ---- Playing

void SoundOne::Play(float fadeTime, bool loop, LuaRegistryRef onEnd) {
    AudioSource& audio = source();
    IsPlaying = true;
    audio.loop = m_loop = loop;
    audio.minimumDistance = minDistance;
    audio.maximumDistance = maxDistance;
    m_fadeDestVolume = volume;
    m_volumeSpeed = fadeTime > 0 ? std::abs(volume) / fadeTime : 0;
    setCurrentVolume(fadeTime > 0 ? 0 : volume);

    const bool isRefused = loop && onEnd.hasNonNilRef();
    m_life.callback = isRefused ? LuaRegistryRef() : std::move(onEnd);
    if (audio.clip()) startClip();
    if (isRefused) OmbraEngine::Log::error("Loop sound should not be set over callback!");
}

void SoundOne::takeClip(OmbraEngine::AudioClip& clip) {
    source().setClip(&clip);
    if (IsPlaying) startClip();
}

void SoundOne::startClip() {
    cancelTimer();
    if (!m_loop) m_life.timer = StartRoutine(endAfter(source().clip()->length()));
    source().Play();
}

// A routine, because the time must run out also while the node is switched off.
OmbraEngine::Routine SoundOne::endAfter(double duration) {
    co_await OmbraEngine::seconds(duration);
    m_life.timer = {};
    endLife(IsPlaying);
}

void SoundOne::cancelTimer() {
    if (m_life.timer != OmbraEngine::RoutineId{}) StopRoutine(std::exchange(m_life.timer, {}));
}

void SoundOne::Stop(float fadeTime) {
    if (!std::exchange(IsPlaying, false)) return;
    if (!(fadeTime > 0)) return endLife(false);
    m_fadeDestVolume = 0;
    m_volumeSpeed = std::abs(m_currentVolume) / fadeTime;
    // Without a speed it might never get to silence, and a loop would never end.
    if (!(m_volumeSpeed > 0)) m_volumeSpeed = std::numeric_limits<float>::infinity();
}

// ---- The volume

void SoundOne::setCurrentVolume(float newVolume) {
    m_currentVolume = newVolume;
    source().volume = m_mute ? 0 : m_currentVolume;
}

void SoundOne::setMute(bool mute) {
    m_mute = mute;
    setCurrentVolume(m_currentVolume);
}

void SoundOne::Update() {
    if (m_volumeSpeed > 0 && m_currentVolume != m_fadeDestVolume) {
        const float step = m_volumeSpeed * OmbraEngine::Engine::current().time.deltaTime;
        const float left = m_fadeDestVolume - m_currentVolume;
        setCurrentVolume(step < std::abs(left) ? m_currentVolume + std::copysign(step, left)
                                               : m_fadeDestVolume);
    }
    if (!IsPlaying && m_fadeDestVolume == 0 && m_currentVolume == 0) endLife(false);
}

void SoundOne::OnApplicationPause(bool paused) {
    if (!paused) setCurrentVolume(0.1f);
}

// ---- Its lives

// A tween or a Follow would move the next sound too.
bool SoundOne::canServeAgain() const {
    const OmbraEngine::SceneNode& node = *sceneNode();
    const bool hasGuests = m_partCount > 0 && node.components().size() > m_partCount;
    return !hasGuests && !OmbraEngine::Engine::current().isDoomed(node);
}

void SoundOne::handOut(std::int32_t priority) {
    AudioSource& audio = source();
    if (m_partCount == 0) m_partCount = sceneNode()->components().size();
    clearLife(true);
    audio.priority = priority;
    audio.setEnabled(true);
}

// All is over before the script hears of it: it may request a sound, and get this player again.
void SoundOne::endLife(bool isOver) { LuaInterface::callBack(clearLife(false), isOver); }

LuaRegistryRef SoundOne::clearLife(bool gone) {
    IsPlaying = false;
    cancelTimer();
    if (m_audio) {
        m_audio->Stop();
        m_audio->setClip(nullptr); // or it would sound when its node is switched on again
    }
    LuaRegistryRef callback = std::move(m_life.callback);
    if (const SoundEventHandler onEnd = std::exchange(m_life.onEnd, {})) onEnd(*this, gone);
    return callback;
}
