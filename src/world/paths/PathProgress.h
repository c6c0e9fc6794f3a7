#pragma once

#include "util/math/Scalar.h"

namespace WDE {

class WPath;

// How far somebody has come along a path, and how fast he goes on. In each frame he advances, takes his place
// at fraction(), and updates his speed.
struct PathProgress {
    static constexpr float crawl = 0.01f; // the speed of one who has only just begun

    float percent = 0;
    float speed = 0; // fractions of the path a second; negative: backwards

    void begin(bool forward = true); // at that end, at a crawl
    void advance(float seconds) { percent += speed * 100 * seconds; }
    float fraction() const { return OmbraEngine::clamp01(percent / 100); }

    // Takes the speed that the path has here. At the end of the way he stands still, and the answer is false.
    // A path without a curve leaves the speed as it is.
    bool UpdateSpeed(const WPath& path);
};

} // namespace WDE
