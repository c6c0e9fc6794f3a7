#pragma once

#include "engine/Routine.h"

#include <string>
#include <vector>

// Full-screen movies, played by the device's own player. It puts the application into the background
// meanwhile.
namespace Movies {

// How a movie fits the screen, as the engine's video player and the device's player number it.
enum class AspectRatio { NoScaling, FitVertically, FitHorizontally, FitInside, FitOutside, Stretch };
enum class ScalingMode { None, AspectFit, AspectFill, Fill };
enum class ControlMode { Full, Minimal, CancelOnInput, Hidden };

struct FullScreenMovieConfig {
    std::string path; // among the shipped files
    bool cancelOnInput = false;
    AspectRatio aspectRatio = AspectRatio::FitInside;
    float volume = 1; // the device's player has its own
};

extern const std::vector<FullScreenMovieConfig> opening;

ScalingMode scalingModeOf(AspectRatio aspectRatio);

// False when the device has no player.
bool PlayFullScreenMovieHandHeld(const std::string& path, ControlMode controlMode, ScalingMode scalingMode);

// One after the other. It ends when the last one has begun.
OmbraEngine::Routine PlayFullScreenMovies(std::vector<FullScreenMovieConfig> movies);

} // namespace Movies
