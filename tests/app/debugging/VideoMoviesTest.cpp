/*
 * Plays a list of full-screen videos on a stubbed device and checks that a failing one is skipped,
 * that a finished one removes its player, and that a restart in the middle leaves no handler
 * behind. The stub decides by the url, so no real video is needed.
 */
#include "tests/support/QuietGameTest.h"

#include "engine/audio/VideoPlayer.h"
#include "ui/root/GUIRoot.h"
#include "ui/root/VideoMovies.h"

namespace {

using VideoMoviesTest = QuietGameTest;

TEST_F(VideoMoviesTest, OneThatFailsIsPassedOverAndAStopEndsTheNext) {
    using namespace OmbraEngine;
    begin();
    enginePart<VideoDevice>().open = [](const std::string& url) {
        return url.ends_with("/shipped/good") ? VideoDevice::Video{4, 4, 1}
                                              : throw IOException("no such video");
    };
    const auto play = [&] {
        application->StartRoutine(
            Movies::PlayFullScreenMoviesVideoPlayer({{"bad"}, {.path = "good", .volume = 0.5f}}));
        // Six frames leave time for the first video to fail and the second to begin.
        for (int i = 0; i < 6; ++i) frame();
        return Ref(GUIRoot::GetZARNCameraObj()->GetComponent<VideoPlayer>());
    };

    Ref<VideoPlayer> player = play();
    EXPECT_TRUE(logged("Video Player error: IOException: no such video\nWhen playing video: bad"));
    ASSERT_TRUE(player && player->texture());
    EXPECT_EQ(player->targetAudioSource->volume, 0.5f);
    for (int i = 0; i < 10; ++i) frame();
    EXPECT_TRUE(player->destroyed());

    player = play();
    restart();
    log.clear();
    // Reports a failure on a player whose routine the restart has stopped. A handler still
    // attached would write to the log that was just cleared.
    player->failed("too late"); // the routine's marks are gone
    EXPECT_TRUE(log.empty());
}

} // namespace
