#pragma once

#include "util/math/Rect.h"

#include <vector>

// Rectangles of the map with their ids, and which of them somebody is in: the first that holds him.
class RegionList {
public:
    void AddRegion(std::int32_t id, float left, float top, float right, float bottom);
    bool Tick(float x, float y);    // whether he is in another one now, or has left them all
    std::int32_t CurRegion() const; // -1 outside of all

private:
    struct Region {
        std::int32_t id;
        OmbraEngine::Rect rc;
    };
    std::vector<Region> m_RegionList;
    std::ptrdiff_t m_nCurRegion = -1; // an index
};
