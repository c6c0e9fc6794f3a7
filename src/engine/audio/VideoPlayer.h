#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/graphics/RenderTexture.h"
#include "util/Signal.h"

namespace OmbraEngine {

// How the device opens videos, as a part of the engine. Unless another way is handed in, it plays Theora
// files.
struct VideoDevice {
    struct Video {
        int width, height;
        double seconds;
        std::function<void(double second, Surface& picture)> draw; // may be empty
    };
    static Video openTheora(const std::string& url);
    std::function<Video(const std::string& url)> open = openTheora; // throws for one that it can't play
};

// Plays a video into a texture, without its sound, as Time::unscaledTime runs on. All that it tells, it tells
// in the sound pass.
class VideoPlayer final : public Behaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    std::string url;
    bool isLooping = false;
    int aspectRatio = 0; // how it would fit a screen; only kept
    Weak<AudioSource> targetAudioSource;

    void Play(); // from the beginning
    void Stop() { m_playback = Playback(); }
    Texture* texture() const { return m_playback.texture.get(); } // once it is prepared, until it stops

    NotCopied<Signal<>> prepared;
    NotCopied<Signal<>> endReached; // also of each round of a loop
    NotCopied<Signal<std::string_view>> failed;

    void OnEnable() override;
    void OnDisable() override;

private:
    friend struct Videos;
    void advance();
    void prepare();
    void draw();

    struct Playback {
        enum { Stopped, Preparing, Playing } state = Stopped;
        VideoDevice::Video video{};
        double end = 0;
        Ref<RenderTexture> texture;
    };
    NotCopied<Playback> m_playback;
};

} // namespace OmbraEngine
