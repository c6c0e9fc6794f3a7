/*
 * Starts movies one by one through the application's playMovie and waits between them until the
 * application is back in the foreground. The wait has only pauseCount and isPaused to go by, as
 * the player itself reports no end here.
 */
#include "host/screen/Movies.h"

#include "engine/Engine.h"
#include "host/screen/HideSplashScreen.h"
#include "util/StringUtility.h"

#include <fmt/format.h>

using OmbraEngine::Engine;

namespace Movies {

const std::vector<FullScreenMovieConfig> opening{{"logo.mp4", false, AspectRatio::FitOutside},
                                                 {"cg.mp4", true, AspectRatio::FitInside}};

ScalingMode scalingModeOf(AspectRatio aspectRatio) {
    switch (aspectRatio) {
    case AspectRatio::NoScaling:
        return ScalingMode::None;
    case AspectRatio::FitOutside:
        return ScalingMode::AspectFill;
    case AspectRatio::Stretch:
        return ScalingMode::Fill;
    // FitInside, FitVertically and FitHorizontally all come here and become AspectFit.
    default:
        return ScalingMode::AspectFit;
    }
}

bool PlayFullScreenMovieHandHeld(const std::string& path, ControlMode controlMode, ScalingMode scalingMode) {
    const Engine& engine = Engine::current();
    const std::string device = StringUtility::BetterToLower(engine.systemInfo.deviceModel);
    if (scalingMode == ScalingMode::AspectFit &&
        device.find("huawei") != device.npos) // it shows such movies too small
        scalingMode = ScalingMode::AspectFill;
    const auto& play = engine.application.playMovie;
    if (play && play(path, static_cast<int>(controlMode), static_cast<int>(scalingMode))) return true;
    OmbraEngine::Log::warning(fmt::format("There is no player for the movie {}", path));
    return false;
}

namespace {

// The player has taken over once the application has gone to the background. It gets 4 seconds for that.
OmbraEngine::Routine movieEnds(int pausesBefore) {
    const Engine& engine = Engine::current();
    const double latest = engine.time.realtimeSinceStartup() + 4;
    // The count also shows a pause that began and ended between two frames, which isPaused alone
    // would miss. Without the time limit, a player that never pauses the application would hold up
    // the list for good.
    while (engine.application.pauseCount == pausesBefore && engine.time.realtimeSinceStartup() < latest)
        co_await OmbraEngine::nextFrame();
    while (engine.application.isPaused) co_await OmbraEngine::nextFrame();
    co_await OmbraEngine::nextFrame();
}

} // namespace

// The list is taken by value because the routine still reads it after it has been suspended.
OmbraEngine::Routine PlayFullScreenMovies(std::vector<FullScreenMovieConfig> movies) {
    HideSplashScreen::Execute();
    for (std::size_t i = 0; i < movies.size(); ++i) {
        const FullScreenMovieConfig& movie = movies[i];
        // Read before the player is called: a pause during that call would otherwise go unnoticed,
        // and the wait would last its full 4 seconds.
        const int pausesBefore = Engine::current().application.pauseCount;
        const bool plays = PlayFullScreenMovieHandHeld(
            movie.path, movie.cancelOnInput ? ControlMode::CancelOnInput : ControlMode::Hidden,
            scalingModeOf(movie.aspectRatio));
        if (plays && i + 1 < movies.size()) co_await movieEnds(pausesBefore);
    }
}

} // namespace Movies
