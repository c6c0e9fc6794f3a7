/*
 * Plays videos into a texture, in step with the unscaled clock. Play only asks for it: the next
 * sound pass opens the video, makes the texture and draws the first picture, and later passes draw
 * what is due. The time is kept as the moment at which the current round ends, from which draw
 * works out the place in the video.
 */
#include "engine/audio/VideoPlayer.h"

#include "engine/Engine.h"
#include "engine/LiveList.h"
#include "util/video/TheoraDecoder.h"

#include <fstream>

namespace OmbraEngine {

constinit TypeInfo VideoPlayer::Type{describe<VideoPlayer, Behaviour>("OmbraEngine.VideoPlayer")};

VideoDevice::Video VideoDevice::openTheora(const std::string& url) {
    constexpr std::string_view scheme = "file://";
    // An address without the scheme is taken as a path as it stands.
    auto file = std::make_unique<std::ifstream>(url.substr(url.starts_with(scheme) ? scheme.size() : 0),
                                                std::ios::binary);
    if (!*file) throw IOException("there is no video " + url);
    const auto decoder = std::make_shared<TheoraDecoder>(std::move(file));
    // Copies of the video share the decoder and keep it alive. No frame has the number -1, so the
    // first one is always painted.
    return {decoder->width(), decoder->height(), decoder->seconds(),
            [decoder, painted = std::int64_t{-1}](double second, Surface& picture) mutable {
                // A time at or past the end shows the last frame. One that is already painted
                // isn't decoded again.
                const std::int64_t frame = std::min(decoder->frameAt(second), decoder->frameCount() - 1);
                if (std::exchange(painted, frame) != frame && decoder->show(frame))
                    decoder->paint(picture.write());
            }};
}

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
    // Opening waits for the pass, so a video that fails is reported through failed and not to the
    // caller.
    m_playback.state = Playback::Preparing;
}

void VideoPlayer::prepare() {
    try {
        // The playback is replaced only when the video is open and the texture made; if either
        // throws, it ends in the same way.
        const VideoDevice::Video video = enginePart<VideoDevice>().open(url);
        m_playback = Playback{Playback::Playing, video, Engine::current().time.unscaledTime + video.seconds,
                              make<RenderTexture>(video.width, video.height, 0)};
    } catch (const std::exception& failure) {
        Stop();
        return failed(failure.what());
    }
    // Drawn first, so that whoever hears of prepared finds a picture.
    draw();
    prepared();
}

void VideoPlayer::draw() {
    const auto& [state, video, end, texture] = static_cast<const Playback&>(m_playback);
    if (!video.draw || !texture) return;
    if (texture->width() != video.width || texture->height() != video.height)
        return; // a script has resized it
    // For a video of 10 seconds that ends at 25, the clock at 18 gives 10 - (25 - 18) = 3.
    video.draw(video.seconds - (end - Engine::current().time.unscaledTime), texture->surface());
}

void VideoPlayer::advance() {
    if (m_playback.state == Playback::Preparing) return prepare();
    if (m_playback.state == Playback::Stopped) return;
    const double now = Engine::current().time.unscaledTime;
    // Remembered, since a loop moves the end on: for 5 seconds ending at 20, with the clock at 21,
    // it becomes 25, and the new round is already 1 second in.
    const bool ends = now >= m_playback.end;
    if (ends && isLooping) // rounds that a long frame has missed are left out
        m_playback.end = std::max(m_playback.end + m_playback.video.seconds, now);
    else if (ends)
        Stop();
    draw();
    // Comes last, so that whatever a listener does to the player isn't undone here.
    if (ends) endReached();
}

} // namespace OmbraEngine
