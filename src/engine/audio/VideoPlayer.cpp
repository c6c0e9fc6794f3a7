#include "engine/audio/VideoPlayer.h"

#include "engine/Engine.h"
#include "engine/LiveList.h"

namespace OmbraEngine {

constinit TypeInfo VideoPlayer::Type{describe<VideoPlayer, Behaviour>("OmbraEngine.VideoPlayer")};

struct Videos {
    explicit Videos(Engine& engine) {
        engine.soundPass.add([this] { players.each([](VideoPlayer& player) { player.advance(); }); });
    }
    LiveList<VideoPlayer> players;
};

void VideoPlayer::OnEnable() { enginePart<Videos>().players.add(*this); }

void VideoPlayer::OnDisable() {
    enginePart<Videos>().players.remove(*this);
    Stop();
}

void VideoPlayer::Play() {
    Stop();
    m_playback.state = Playback::Preparing;
}

void VideoPlayer::prepare() {
    try {
        const auto& open = enginePart<VideoDevice>().open;
        if (!open) throw InvalidOperationException("this device plays no videos");
        const VideoDevice::Video video = open(url);
        m_playback =
            Playback{Playback::Playing, video.seconds, Engine::current().time.unscaledTime + video.seconds,
                     make<RenderTexture>(video.width, video.height, 0)};
    } catch (const std::exception& failure) {
        Stop();
        return failed(failure.what());
    }
    prepared();
}

void VideoPlayer::advance() {
    if (m_playback.state == Playback::Preparing) return prepare();
    if (m_playback.state == Playback::Stopped || Engine::current().time.unscaledTime < m_playback.end) return;
    if (isLooping)
        m_playback.end += m_playback.seconds;
    else
        Stop();
    endReached();
}

} // namespace OmbraEngine
