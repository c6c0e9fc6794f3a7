#pragma once

#include "engine/audio/AudioClip.h"

#include <functional>

namespace OmbraEngine {

class Engine;

// The device's microphones, a part of the engine. Whoever has one hands it in. A recording is mono and runs
// with Time::unscaledTime. An empty name means the first microphone.
class Microphone {
public:
    explicit Microphone(Engine& engine);

    using Source = std::function<void(std::span<float> samples, int frequency)>; // gives the next ones
    void add(std::string name, Source source);
    std::vector<std::string> devices() const;

    // The clip that is being filled. Null without that microphone, while an earlier recording on it has not
    // been ended, and for less than 1 or more than mostSamples samples.
    static constexpr std::int64_t mostSamples = 1 << 24;
    Ref<AudioClip> Start(std::string_view device, bool loop, int seconds, int frequency);
    void End(std::string_view device);

    // A recording that doesn't loop stops at the end of its clip, and its position stays there.
    bool IsRecording(std::string_view device);
    int GetPosition(std::string_view device); // in samples; 0 without a recording

private:
    struct Recording {
        Ref<AudioClip> clip;
        bool loop = false;
        double start = 0;
        std::int64_t taken = 0; // samples since the start
    };
    struct Device {
        std::string name;
        Source source;
        Recording recording;

        void catchUp();
    };
    Device* find(std::string_view name);

    std::vector<Device> m_devices;
};

} // namespace OmbraEngine
