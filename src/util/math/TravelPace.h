#pragma once

#include "util/math/Vector.h"

// Spaces out work that follows a traveller: it is due on every third call, after half a unit of the way.
struct TravelPace {
    static constexpr float threshold = 0.5f;
    static constexpr int interval = 3;

    bool isDueAt(OmbraEngine::Vector3 position) {
        if (--updateDelay > 0) return false;
        updateDelay = interval;
        distance += distanceBetween(position, lastPosition);
        lastPosition = position;
        if (!std::isfinite(distance)) distance = 0; // or it would never be due again
        if (distance <= threshold) return false;
        distance = std::fmod(distance, threshold);
        return true;
    }

    OmbraEngine::Vector3 lastPosition;
    int updateDelay = interval;
    float distance = 0;
};
