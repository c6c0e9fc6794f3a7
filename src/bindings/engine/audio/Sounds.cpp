/*
 * Builds the Lua tables for audio sources, clips and the listener. Plain settings of a source are
 * bound as fields, while its position, clip and place in samples go through setters, so assigning
 * them runs code of the source. Playback calls go directly to AudioSource. Three free functions
 * adapt the rest: two accept requests for samples and do nothing, and one converts a clip's
 * length.
 */
#include "engine/audio/AudioListener.h"
#include "engine/audio/AudioSource.h"
#include "host/lua/Class.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

namespace {

// What the engine writes into a buffer doesn't reach the scripts.
void FetchOutputSamples(AudioSource&, std::vector<float>, int /*channel*/) {}
// As above, the buffer is a by-value copy and the body is empty. The parameters stay because the
// binding takes the script's arguments from this signature.
void FetchSpectrumSamples(AudioSource&, std::vector<float>, int /*channel*/, AudioSpectrumWindow) {}

// Converts the clip's own length to float, the type that scripts are given. It is bound as a
// property with no setter.
float length(const AudioClip& clip) { return float(clip.length()); }

} // namespace

// PlayClipAtPoint is added with function and not method, since it is called on the class and not
// on a source.
ClassTable audioSource() {
    return EngineClass<AudioSource>()
        .field<&AudioSource::bypassAudioEffects>("bypassAudioEffects")
        .field<&AudioSource::ignoreListenerPause>("ignoreListenerPause")
        .field<&AudioSource::ignoreListenerVolume>("ignoreListenerVolume")
        .field<&AudioSource::loop>("loop")
        .field<&AudioSource::mute>("mute")
        .field<&AudioSource::playOnActivation>("playOnActivation")
        .property<&AudioSource::isPlaying>("isPlaying")
        .field<&AudioSource::dopplerLevel>("dopplerLevel")
        .field<&AudioSource::maximumDistance>("maximumDistance")
        .field<&AudioSource::minimumDistance>("minimumDistance")
        .field<&AudioSource::stereoPan>("stereoPan")
        .field<&AudioSource::spatialBlend>("spatialBlend")
        .field<&AudioSource::pitch>("pitch")
        .field<&AudioSource::spreadAngle>("spreadAngle")
        .property<&AudioSource::position, &AudioSource::setPosition>("position")
        .field<&AudioSource::volume>("volume")
        .field<&AudioSource::priority>("priority")
        .field<&AudioSource::rollOffMode>("rollOffMode")
        .property<&AudioSource::positionInSamples, &AudioSource::setPositionInSamples>("positionInSamples")
        .field<&AudioSource::velocityUpdateMode>("velocityUpdateMode")
        .property<&AudioSource::clip, &AudioSource::setClip>("clip")
        .method<&AudioSource::Play>("Play")
        .method<&AudioSource::Pause>("Pause")
        .method<&AudioSource::Stop>("Stop")
        .method<&AudioSource::PlayAfterDelay>("PlayAfterDelay")
        .method<&AudioSource::PlayOneShot>("PlayOneShot")
        .method<&AudioSource::PlayAtScheduledTime>("PlayAtScheduledTime")
        .method<&AudioSource::SetScheduledStartTime>("SetScheduledStartTime")
        .method<&AudioSource::SetScheduledEndTime>("SetScheduledEndTime")
        .method<&FetchOutputSamples>("FetchOutputSamples")
        .method<&FetchSpectrumSamples>("FetchSpectrumSamples")
        .function<&AudioSource::PlayClipAtPoint>("PlayClipAtPoint");
}

// All five properties lack a setter, so scripts can't change a clip through this table.
ClassTable audioClip() {
    return EngineClass<AudioClip>()
        .property<&AudioClip::channelCount>("channelCount")
        .property<&AudioClip::sampleFrequency>("sampleFrequency")
        .property<&AudioClip::isReadyToPlay>("isReadyToPlay")
        .property<&length>("length")
        .property<&AudioClip::lengthInSamples>("lengthInSamples");
}

// The listener adds no members of its own to what EngineClass provides.
ClassTable audioListener() { return EngineClass<AudioListener>(); }

} // namespace Bindings
