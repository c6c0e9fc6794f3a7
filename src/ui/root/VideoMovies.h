#pragma once

#include "host/screen/Movies.h"

namespace Movies {

// Plays them one after the other with the engine's video player, on the camera of the UI. One that fails, or
// isn't ready within 5 seconds, is passed over. In the end that camera has neither player nor sound.
OmbraEngine::Routine PlayFullScreenMoviesVideoPlayer(std::vector<FullScreenMovieConfig> movies);

} // namespace Movies
