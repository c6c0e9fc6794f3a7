#pragma once

#include "util/math/Vector.h"

#include <optional>

namespace OmbraEngine {

// Between which distances a line runs through a box, in lengths of its direction. They may lie behind its
// origin.
struct Passage {
    // None when it misses, for a NaN, and for a box that is turned inside out.
    static std::optional<Passage> through(Vector3 min, Vector3 max, Vector3 origin, Vector3 direction);

    double enter, leave;
    int axis; // of the face where it enters
};

} // namespace OmbraEngine
