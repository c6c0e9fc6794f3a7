#pragma once

#include "engine/EngineObject.h"

namespace OmbraEngine {

// A sound: how long it is, and the samples that were put into it. All others are silence.
class AudioClip final : public EngineObject {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    static Ref<AudioClip> Create(std::string name, int lengthInSamples, int channelCount,
                                 int sampleFrequency);

    int channelCount() const { return m_channelCount; }
    int sampleFrequency() const { return m_sampleFrequency; }
    int lengthInSamples() const { return m_lengthInSamples; } // of each channel
    double length() const { return double(m_lengthInSamples) / m_sampleFrequency; }
    bool isReadyToPlay() const { return m_lengthInSamples > 0; }

    std::vector<float> samples; // the channels take turns

protected:
    void die() override;

private:
    void setChannelCount(int count);
    void setSampleFrequency(int hertz);
    void setLengthInSamples(int count);

    int m_channelCount = 1, m_sampleFrequency = 44100, m_lengthInSamples = 0;
};

} // namespace OmbraEngine
