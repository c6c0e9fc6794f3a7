/*
 * Plays a small generated Theora film through MovieTexture, UIMovieBackground and UIVideoPlayer
 * and reads back what is shown. Each film frame has its own brightness, so a pixel of the luma
 * texture tells which frame is up. The fixture writes the film and gives scripts newMovie, value,
 * shown and state; tests change properties, play a number of game frames of 0.1 seconds and
 * compare the state. Further tests cover files that are packed, cut, emptied or no movie, the size
 * of a background, and the colours of the video player.
 */
#include "tests/support/QuietGameTest.h"

#include "engine/audio/VideoPlayer.h"
#include "environment/movie/MovieTexture.h"
#include "files/AFileWrapper.h"
#include "native/Package.h"
#include "tests/support/Pairs.h"
#include "tests/support/TheoraMovie.h"

namespace {

// The upper half of frame n has the luma 40 + 10 n, the lower half 200.
class MovieTest : public QuietGameTest {
protected:
    MovieTest() {
        write("shipped/sea.ogv", film);
        // shown() turns brightness back into a frame number: frame 3 has luma 70, (70 - 35) / 10
        // is 3.5, and floor gives 3. That leaves about 5 steps either way for losses in
        // compression. The point (20, 27) lies in the upper half because GetPixel counts rows from
        // below. The second argument of newMovie chooses between assets/, when true, and shipped/.
        begin(R"(
            function newMovie(path, amongGameFiles)
                local movie = node('movie'):AddComponent('MovieTexture')
                movie.moviePath, movie.AbsolutePath = path, amongGameFiles
                movie:SetMovieMaterial(SceneNode.CreatePrimitive(PrimitiveType.Cube):GetComponent('Renderer').material)
                return movie
            end
            function value(plane, x, y) return movie.movieMaterial:GetTexture(plane):GetPixel(x, y).a * 255 end
            function shown() return math.floor((value('_Luma', 20, 27) - 35) / 10) end
            function state() return shown(), ('%.2f'):format(movie.playPosition), movie.isPlaying end)");
    }
    // Ten frames at ten a second, so the film lasts one second and frame n begins at n / 10.
    const std::string film = theoraMovie(
        40, 30, 10, [](int frame, int, int y) { return y < 14 ? 40 + 10 * frame : 200; }, 170);
};

TEST_F(MovieTest, PlaysPausesSeeksLoopsAndEnds) {
    // playPosition is left out because it does not keep a value before the movie is open, as the
    // next check shows.
    EXPECT_EQ(run(eachPair(MovieTexture::Type, "newMovie()", {.skipped = "playPosition playOnStart"})), "");
    check({
        {"movie = newMovie('sea.ogv') movie.playPosition = 0.5 return movie.playPosition, movie.width",
         "0, 0"},
        {"movie:Play() return movie.width, movie.height, movie.frameRate, movie.duration, movie.aspectRatio "
         "> 1.33",
         "40, 30, 10, 1, true"},
        {"return math.abs(value('_Luma', 0, 0) - 200) < 4, math.abs(value('_ChromaRed', 19, 14) - 170) < 4, "
         "movie.movieMaterial:GetTexture('_ChromaBlue').width",
         "true, true, 20"},
    });
    // Each step goes on from the one before. A position is rounded down to the start of its frame,
    // 0.25 to 0.20, and 99 ends at the last frame. At speed 4 two game frames add 0.8 to 0.40,
    // which is 1.20, or 0.20 in the second round; three more pass its end. At speed 10003 one game
    // frame covers 1000.3 seconds, so a thousand rounds must pass at once and leave 0.30. After
    // Stop a new position changes nothing.
    const std::tuple<const char*, int, const char*> steps[]{
        {"", 0, "0, 0.00, true"},
        {"", 3, "3, 0.30, true"},
        {"movie.paused = true", 2, "3, 0.30, false"},
        {"movie.playPosition = 0.7", 0, "7, 0.70, false"},
        {"movie.playPosition = 0.25", 0, "2, 0.20, false"},
        {"movie.playPosition = 99", 0, "9, 0.90, false"},
        {"movie.seekToKeyFrame = true movie.playPosition = 0.7", 0, "4, 0.40, false"},
        {"movie.paused, movie.playSpeed = false, -1", 2, "4, 0.40, true"},
        {"movie.playSpeed, movie.loopCount = 4, 2", 2, "2, 0.20, true"},
        {"", 3, "9, 1.00, false"},
        {"movie.scanDuration, movie.loopCount, movie.playSpeed = false, -1, 10003 movie:Play()", 1,
         "3, 0.30, true"},
        {"movie:Stop() movie.playPosition = 0", 1, "3, 0.30, false"},
    };
    for (const auto& [chunk, frames, expected] : steps) {
        EXPECT_EQ(run(chunk), "");
        play(frames);
        EXPECT_EQ(run("return state()"), expected) << chunk;
    }
    // The material is held on to beyond the movie, to see that the movie takes its textures out of
    // it when it goes.
    run("material = movie.movieMaterial SceneNode.Destroy(movie)");
    play(2);
    EXPECT_EQ(run("return material:GetTexture('_Luma')"), "nil");
}

TEST_F(MovieTest, ComesFromAnyKindOfFileAndEndsAtWhatIsNone) {
    write("assets/loose.ogv", film);
    write("assets/cut.ogv", film.substr(0, film.size() - 200));
    write("assets/text.ogv", "Once upon a time");
    // Valid headers without a single frame.
    write("assets/headers.ogv", theoraMovie(16, 16, 0, {}));
    std::filesystem::create_directories(folder / "more/package");
    {
        // The block closes the package before the game opens it as a layer.
        OrvelMobile::Package::create(folder / "more/package/movies.png");
        OrvelMobile::Package package(folder / "more/package/movies.png");
        package.add("stored.ogv", film, false);
        package.add("deflated.ogv", film);
        package.flush();
    }
    // The count is the first free index, so the new layer disturbs none that exist.
    const int layer = AFileWrapper::PackageLayerCount();
    ASSERT_TRUE(AFileWrapper::af_InitPackageLayer(layer, folder / "more", false));
    ASSERT_TRUE(AFileWrapper::af_OpenFilePackage(layer, "package/movies.png", "movies"));

    for (const std::string path : {"loose.ogv", "movies/stored.ogv", "movies/deflated.ogv"}) {
        run("movie = newMovie('" + path + "', true) movie.playOnStart = true");
        play(5);
        EXPECT_EQ(run("return state()"), "5, 0.50, true") << path;
    }
    run("movie = newMovie('cut.ogv', true) movie:Play()");
    play(10);
    // The duration is that of the frames still there. With a duration of 0.8, for instance, frame
    // 7 would be the last one shown, and 7 + 1 equals 0.8 * 10.
    EXPECT_EQ(run("return movie.isPlaying, movie.duration < 1, shown() + 1 == math.floor(movie.duration * 10 "
                  "+ 0.5)"),
              "false, true, true");
    for (const std::string path : {"text.ogv", "headers.ogv", "none.ogv"}) {
        // Each file must be named in a log entry of its own.
        log.clear();
        EXPECT_EQ(
            run("movie = newMovie('" + path + "', true) movie:Play() return movie.isPlaying, movie.width"),
            "false, 0");
        EXPECT_TRUE(logged(path));
    }
    run("newMovie('.'):Play()"); // a folder opens, and then its first read fails
    EXPECT_TRUE(logged("Is a directory"));
}

TEST_F(MovieTest, OneThatIsEmptiedWhileItLoopsIsAWarningAndStops) {
    write("assets/loop.ogv", film);
    // The first round lets the loop itself run into the empty file, the second also seeks after
    // that.
    for (const char* action : {"", "movie.playPosition = 0.5"}) {
        log.clear();
        run("movie = newMovie('loop.ogv', true) movie.loopCount = -1 movie:Play()");
        play(5);
        write("assets/loop.ogv", "");
        // With the 5 frames before, this makes 1.3 seconds, so the film has had to start over and
        // finds the file empty.
        play(8);
        run(action);
        play(10);
        EXPECT_EQ(run("return movie.isPlaying"), "false");
        // Exactly one warning: neither the later frames nor the seek may add another.
        ASSERT_EQ(log.size(), 1u);
        EXPECT_TRUE(logged("Unable to play the movie loop.ogv"));
        // The second round needs a film that can be played again.
        write("assets/loop.ogv", film);
    }
}

TEST_F(MovieTest, ABackgroundFillsTheViewOfItsOwnCamera) {
    // At 90 degrees and distance 1 the view of eye reaches 1 up and 4 to the side. A picture of
    // aspect 2 must be 4 by 2 to cover that, and the result is one percent larger: 4.04 by 2.02.
    // With camera aspect 2 it shrinks to 2.02 by 1.01. A distance of 0.1 reads back as 0.8.
    check(
        {{R"(main, eye = node('main'):AddComponent('Camera'), node('eye'):AddComponent('Camera')
               main.sceneNode.tag, eye.aspectRatio, eye.fieldOfView = 'MainCamera', 4, 90
               movie = newMovie('sea.ogv')
               back = movie.sceneNode:AddComponent('UIMovieBackground')
               back.Cam, back.Aspect, back.Dist2Came = eye, 2, 1
               function corner()
                   local at = movie.sceneNode:GetComponent('MeshFilter').sharedMesh.vertices[2]
                   return ('%.2f %.2f %.2f'):format(at.x, at.y, at.z)
               end
               return corner(), back.transform.parent.name)",
          "4.04 2.02 1.00, eye"},
         {"back.Dist2Came = 0.1 return ('%.1f'):format(back.Dist2Came)", "0.8"},
         {"back.Dist2Came = 1 eye.aspectRatio = 2 bare = node('bare') bare:AddComponent('UIMovieBackground')",
          ""}});
    play(2);
    // The new camera aspect has been taken up during the frames played, and the node whose
    // background had no movie is gone.
    EXPECT_EQ(run("return corner(), SceneNode.Find('bare')"), "2.02 1.01 1.00, nil");
}

TEST_F(MovieTest, AVideoPlayerShowsItInColourAndCallsBack) {
    // 'prepared' overwrites heard and 'finished' is appended, so the final text also proves the
    // order of the two calls.
    run(R"(video, heard = node('video'):AddComponent('UIVideoPlayer'), ''
           video.videoName = 'sea.ogv'
           video:PlayWithCallbacks(function() heard = 'prepared' end, function() heard = heard .. ' finished' end))");
    play(6);
    const auto* player = OmbraEngine::SceneNode::Find("video")->GetComponent<OmbraEngine::VideoPlayer>();
    const OmbraEngine::Color32 color = player->texture()->image().at(20, 27); // of frame 5: luma 90, red 170
    // The usual conversion from video range: 1.164 * (90 - 16) is 86, to which red adds 1.596 *
    // (170 - 128) = 67, giving 153. Green loses 0.813 * 42 = 34 and ends at 52. Blue stays at 86,
    // as its chroma is neutral.
    EXPECT_NEAR(color.r, 153, 6);
    EXPECT_NEAR(color.g, 52, 6);
    EXPECT_NEAR(color.b, 86, 6);
    play(6);
    EXPECT_EQ(run("return heard"), "prepared finished");
}

TEST_F(MovieTest, AVideoThatLoopsRunsOnAfterALongFrame) {
    run("video = node('video'):AddComponent('UIVideoPlayer') video.videoName, video.isLoop = 'sea.ogv', true "
        "video:Play()");
    play(3);
    // One frame that is longer than five whole runs of the film.
    engine.Step(5.5f);
    play(2);
    const auto* player = OmbraEngine::SceneNode::Find("video")->GetComponent<OmbraEngine::VideoPlayer>();
    // By the same conversion frame 2 has a red of about 118 and frame 4 about 142, so the limit
    // lets just the first few frames pass.
    EXPECT_LT(player->texture()->image().at(20, 27).r, 130); // an early frame; the last one has 200
}

} // namespace
