#pragma once

namespace OmbraEngine {

// The frame clock, in seconds. Game time runs with timeScale and stands still while that is 0.
struct Time {
    double time = 0; // since the start
    double unscaledTime = 0;
    double sceneStart = 0; // game time at which the last scene was loaded
    float deltaTime = 0;   // what this frame counts
    float unscaledDeltaTime = 0;
    float smoothDeltaTime = 0;
    int frameCount = 0;

    float timeScale = 1;
    float maximumDeltaTime = 1.0f / 3; // a longer frame counts no more than this
    int captureFramerate = 0;          // when set, every frame counts one step of that rate

    void advance(float seconds);
};

} // namespace OmbraEngine
