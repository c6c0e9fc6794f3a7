/*
 * Starts and ends a trip along a path, with the sign of speed as its direction and 0 as the
 * finished state.
 */
#include "world/paths/PathProgress.h"

#include "world/paths/WPath.h"

namespace WDE {

void PathProgress::begin(bool forward) {
    percent = forward ? 0 : 100;
    speed = forward ? crawl : -crawl;
}

bool PathProgress::UpdateSpeed(const WPath& path) {
    if (speed == 0 || (speed > 0 ? percent >= 100 : percent <= 0)) {
        speed = 0;
        return false;
    }
    // The path's speed is above 0, so the direction is carried over: -0.01 with a path speed of
    // 0.2 becomes -0.2.
    if (path.hasCurve()) speed = std::copysign(path.speedAt(fraction()), speed);
    return true;
}

} // namespace WDE
