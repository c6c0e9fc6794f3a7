/*
 * Turns the length of each frame into game time, which is capped and scaled, and into unscaled
 * time, which is neither.
 */
#include "engine/Time.h"

#include "util/object/TypeInfo.h"

#include <algorithm>
#include <cmath>

namespace OmbraEngine {

constinit TypeInfo Time::Type{describeStatic("OmbraEngine.Time")};

double Time::realtimeSinceStartup() const {
    return std::chrono::duration<double>(m_clock.monotonicNow() - m_start).count();
}

void Time::advance(float seconds) {
    realtimeOfFrame = realtimeSinceStartup();
    unscaledDeltaTime =
        captureFramerate > 0 ? 1.0f / static_cast<float>(captureFramerate) : std::max(seconds, 0.0f);
    deltaTime = std::min(unscaledDeltaTime, maximumDeltaTime) * timeScale;
    // The first frame sets the average and later ones move it a fifth of the way: from 0.02, a
    // frame of 0.03 gives 0.022.
    smoothDeltaTime = frameCount == 0 ? deltaTime : smoothDeltaTime + (deltaTime - smoothDeltaTime) * 0.2f;
    unscaledTime += unscaledDeltaTime;
    time += deltaTime;
    ++frameCount;
    if (fixedDeltaTime > 0) {
        // Whole steps only: with steps of 0.02, a time of 0.05 gives 0.04.
        fixedTime += std::floor((time - fixedTime) / fixedDeltaTime) * fixedDeltaTime;
        fixedUnscaledTime += std::floor((unscaledTime - fixedUnscaledTime) / fixedDeltaTime) * fixedDeltaTime;
    }
}

} // namespace OmbraEngine
