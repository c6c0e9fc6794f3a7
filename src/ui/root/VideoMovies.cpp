/*
 * Runs a list of movies in sequence as a coroutine, on one video player attached to the UI's
 * camera together with an audio source and a listener. For each movie a nested routine sets the
 * player up, starts it and then looks once a frame whether to go on. The player's events set flags
 * that this loop reads, so the decision to leave a movie is made in the loop and not in a handler.
 * The three components are destroyed after the last movie.
 */
#include "ui/root/VideoMovies.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "engine/audio/AudioListener.h"
#include "engine/audio/VideoPlayer.h"
#include "host/screen/HideSplashScreen.h"
#include "ui/root/GUIRoot.h"

#include <fmt/format.h>

using namespace OmbraEngine;

namespace Movies {

namespace {

// What a player says of one movie, for as long as this lives.
class Marks {
public:
    Marks(VideoPlayer& player, const std::string& path)
        : m_player(&player),
          m_prepared(player.prepared.add([this] {
              isPrepared = true;
              HideSplashScreen::Execute();
          })),
          m_ended(player.endReached.add([this] { isFinished = true; })),
          m_failed(player.failed.add([this, path](std::string_view error) {
              // A failure counts as an end, so the loop leaves this movie and the next one gets
              // its turn.
              isFinished = true;
              Log::warning(fmt::format("Video Player error: {}\nWhen playing video: {}", error, path));
          })) {}
    // The handlers capture this, so the object must not be copied and must unsubscribe before it
    // goes.
    Marks(const Marks&) = delete;
    ~Marks() {
        m_player->prepared.remove(m_prepared);
        m_player->endReached.remove(m_ended);
        m_player->failed.remove(m_failed);
    }

    bool isPrepared = false, isFinished = false;

private:
    const Ref<VideoPlayer> m_player;
    const std::uint32_t m_prepared, m_ended, m_failed;
};

Routine playOne(Ref<VideoPlayer> player, FullScreenMovieConfig movie) {
    const Engine& engine = Engine::current();
    player->url = engine.application.streamingAssetsPath + "/" + movie.path;
    player->aspectRatio = static_cast<int>(movie.aspectRatio);
    if (player->targetAudioSource) player->targetAudioSource->volume = movie.volume;

    Marks marks(*player, movie.path);
    player->Play();
    const double latest = engine.time.time + 5;
    while (!marks.isFinished && !player->destroyed()) {
        if (movie.cancelOnInput && (engine.input.anyKey() || engine.input.touchCount() > 0)) break;
        // The deadline counts only until the player is prepared; a movie that has started may run
        // for any length.
        if (!marks.isPrepared && engine.time.time > latest) break;
        co_await nextFrame();
    }
}

} // namespace

Routine PlayFullScreenMoviesVideoPlayer(std::vector<FullScreenMovieConfig> movies) {
    SceneNode* camera = GUIRoot::GetZARNCameraObj();
    if (!camera) throw InvalidOperationException("the UI has no camera to play a movie on");
    const Ref<AudioSource> source = camera->getOrAddComponent<AudioSource>();
    const Ref<AudioListener> listener = camera->getOrAddComponent<AudioListener>();
    const Ref<VideoPlayer> player = camera->getOrAddComponent<VideoPlayer>();
    player->targetAudioSource = source.get();

    for (std::size_t i = 0; i < movies.size() && !player->destroyed(); ++i) {
        // The player is reused, so the previous movie is stopped and given a frame before the next
        // url is set.
        if (i > 0) {
            player->Stop();
            co_await nextFrame();
        }
        co_await playOne(player, movies[i]);
    }
    EngineObject::Destroy(player.get());
    EngineObject::Destroy(source.get());
    EngineObject::Destroy(listener.get());
}

} // namespace Movies
