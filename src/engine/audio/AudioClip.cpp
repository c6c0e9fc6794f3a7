/*
 * Holds the format of a sound within its limits. Create and the stored fields both go through the
 * setters, which demand at least one channel and one hertz, so that length() never divides by 0.
 * The length itself may be 0; such a clip isn't ready to play.
 */
#include "engine/audio/AudioClip.h"

#include "util/object/Field.h"

#include <fmt/format.h>

namespace OmbraEngine {

constinit TypeInfo AudioClip::Type{describe<AudioClip, EngineObject>("OmbraEngine.AudioClip")};

std::span<const Field> AudioClip::fields() {
    static constexpr Field all[]{
        stored<&AudioClip::setChannelCount>("channelCount"),
        stored<&AudioClip::setSampleFrequency>("sampleFrequency"),
        stored<&AudioClip::setLengthInSamples>("lengthInSamples"),
    };
    return all;
}

namespace {

int atLeast(int least, int value, std::string_view name) {
    // Throws before the setter assigns, so a refused value leaves the old one in place.
    if (value < least)
        throw ArgumentException(fmt::format("{} is {}, and must be {} or more", name, value, least));
    return value;
}

} // namespace

Ref<AudioClip> AudioClip::Create(std::string name, int lengthInSamples, int channelCount,
                                 int sampleFrequency) {
    // The samples stay empty here, whatever the length; whoever has some puts them in afterwards.
    const Ref<AudioClip> clip = make<AudioClip>();
    clip->setName(std::move(name));
    clip->setLengthInSamples(lengthInSamples);
    clip->setChannelCount(channelCount);
    clip->setSampleFrequency(sampleFrequency);
    return clip;
}

void AudioClip::setChannelCount(int count) { m_channelCount = atLeast(1, count, "channelCount"); }
void AudioClip::setSampleFrequency(int hertz) { m_sampleFrequency = atLeast(1, hertz, "sampleFrequency"); }
void AudioClip::setLengthInSamples(int count) { m_lengthInSamples = atLeast(0, count, "lengthInSamples"); }

void AudioClip::die() {
    EngineObject::die();
    samples = std::vector<float>(); // {} would keep the memory
}

} // namespace OmbraEngine
