#pragma once

#include "util/Clock.h"

class TypeInfo;

namespace OmbraEngine {

// The frame clock, in seconds. Game time runs with timeScale and stands still while that is 0.
struct Time {
    static TypeInfo Type;
    explicit Time(const Clock& clock) : m_clock(clock), m_start(clock.monotonicNow()) {}

    double time = 0; // since the start
    double unscaledTime = 0;
    double sceneStart = 0; // game time at which the last scene was loaded
    float deltaTime = 0;   // what this frame counts
    float unscaledDeltaTime = 0;
    float smoothDeltaTime = 0;
    int frameCount = 0;
    int renderedFrameCount = 0;

    float timeScale = 1;
    float maximumDeltaTime = 1.0f / 3; // a longer frame counts no more than this
    int captureFramerate = 0;          // when set, every frame counts one step of that rate

    // Nothing here runs in fixed steps. For those who reckon with them, these say where the last one began.
    float fixedDeltaTime = 0.02f;
    double fixedTime = 0;
    double fixedUnscaledTime = 0;
    float maximumParticleDeltaTime = 0.03f;

    float fixedUnscaledDeltaTime() const { return timeScale > 0 ? fixedDeltaTime / timeScale : 0; }

    double timeSinceLevelLoad() const { return time - sceneStart; }
    double realtimeSinceStartup() const; // runs on during a frame
    double realtimeOfFrame = 0;          // when this frame began, by that clock

    void advance(float seconds);

private:
    const Clock& m_clock;
    std::chrono::steady_clock::time_point m_start;
};

} // namespace OmbraEngine
