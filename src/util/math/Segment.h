/*
 * Measures how far a point is from a line segment.
 */
#pragma once

#include "util/math/Vector.h"

namespace OmbraEngine {

template <AnyVector V> float distanceToSegment(V point, V from, V to) {
    const V way = to - from;
    // Without length, the start stands for the segment.
    const float along = way.lengthSquared() > 0 ? dot(point - from, way) / way.lengthSquared() : 0;
    return (point - lerp(from, to, along)).length();
}

} // namespace OmbraEngine
