/*
 * Plays a video from the streaming assets folder and shows its texture on a raw image. Awake finds
 * or adds the components and listens to three signals of the player. Play begins a run, prepared()
 * hands over the texture, and endReached() or failed() ends the run through Stop. The current run
 * and its callbacks are kept in m_run.
 */
#include "ui/graphics/UIVideoPlayer.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "engine/audio/VideoPlayer.h"
#include "host/lua/Callback.h"
#include "ui/graphics/RawImage.h"
#include "util/object/Field.h"

namespace OmbraEngine::UI {

constinit TypeInfo UIVideoPlayer::Type{
    describe<UIVideoPlayer, ScriptBehaviour>("OmbraEngine.UI.UIVideoPlayer")};

std::span<const Field> UIVideoPlayer::fields() {
    static constexpr Field all[]{
        stored<&UIVideoPlayer::videoName>("videoName"),
        stored<&UIVideoPlayer::isLoop>("isLoop"),
    };
    return all;
}

static void callOnce(UIVideoPlayer::Callback callback) {
    callBackUnlessUnset(callback);
    callback.Unref();
}

void UIVideoPlayer::Awake() {
    SceneNode& node = *sceneNode();
    m_rawImage = node.getOrAddComponent<RawImage>();
    if (!m_videoPlayer) { // a clone has come with one
        AudioSource* sound = node.AddComponent<AudioSource>();
        m_videoPlayer = node.AddComponent<VideoPlayer>();
        m_videoPlayer->targetAudioSource = sound;
    }

    // The player's signals may outlast this component, so they hold it weakly and do nothing once
    // it is gone.
    const Weak<UIVideoPlayer> self = this;
    m_videoPlayer->prepared.add([self] {
        if (self) self->prepared();
    });
    m_videoPlayer->endReached.add([self] {
        if (self) self->endReached();
    });
    m_videoPlayer->failed.add([self](std::string_view message) {
        if (self) self->failed(message);
    });
}

bool UIVideoPlayer::mayStart() const {
    checkAlive();
    return !m_run.isStarted && isActiveAndEnabled();
}

void UIVideoPlayer::Play(Callback onPrepared, Callback onFinished) {
    if (!mayStart()) return;
    m_videoPlayer->url = Engine::current().application.streamingAssetsPath + "/" + videoName.value_or("");
    m_videoPlayer->isLooping = isLoop;
    m_videoPlayer->Play();
    m_run = Run{true, m_run.starts + 1, std::move(onPrepared), std::move(onFinished)};
}

void UIVideoPlayer::Stop() {
    if (!m_run.isStarted) return;
    // The count of starts is kept. If it fell back to 0, a callback that stops run 1 and plays
    // anew would be at 1 again, and endReached() would take the new video for the old one and stop
    // it.
    m_run = Run{.starts = m_run.starts, .onPrepared = {}, .onFinished = {}};
    if (m_videoPlayer) m_videoPlayer->Stop();
    if (m_rawImage) m_rawImage->setTexture(nullptr);
}

void UIVideoPlayer::prepared() {
    if (m_rawImage) m_rawImage->setTexture(m_videoPlayer->texture());
    callOnce(std::move(m_run.onPrepared));
}

void UIVideoPlayer::endReached() {
    // A looping video goes on from here, so its onFinished isn't called.
    if (isLoop) return;
    const unsigned starts = m_run.starts;
    callOnce(std::move(m_run.onFinished));
    if (m_run.starts == starts) Stop(); // else the callback has begun the next video
}

void UIVideoPlayer::failed(std::string_view message) {
    const std::string url = m_videoPlayer->url;
    // Drops the callbacks that are still waiting, so a failed run doesn't call onFinished later.
    Stop();
    Log::warning("UIVideoPlayer error: " + std::string(message) + "\nWhen playing video: " + url);
}

} // namespace OmbraEngine::UI
