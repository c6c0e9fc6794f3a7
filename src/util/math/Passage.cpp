#include "util/math/Passage.h"

#include <algorithm>

namespace OmbraEngine {

// The line is inside of the box while it is between the two faces of every axis.
std::optional<Passage> Passage::through(Vector3 min, Vector3 max, Vector3 origin, Vector3 direction) {
    Passage passage{-INFINITY, INFINITY, 0};
    for (int axis = 0; axis < 3; ++axis) {
        const double toMin = double(min[axis]) - origin[axis], toMax = double(max[axis]) - origin[axis];
        const double pace = direction[axis];
        if (pace == 0) {
            if (toMin <= 0 && toMax >= 0) continue;
            return {};
        }
        const double enter = (pace > 0 ? toMin : toMax) / pace, leave = (pace > 0 ? toMax : toMin) / pace;
        if (!(enter <= leave)) return {};
        if (enter > passage.enter) passage.enter = enter, passage.axis = axis;
        passage.leave = std::min(passage.leave, leave);
    }
    if (passage.enter > passage.leave) return {};
    return passage;
}

} // namespace OmbraEngine
