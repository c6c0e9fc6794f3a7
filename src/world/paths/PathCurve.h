#pragma once

#include "util/math/Vector.h"

#include <span>

namespace WDE {

// The smooth curve through two or more points: it is at the first for t = 0, at the last for 1, and takes the
// same share of t for each segment. Beyond the ends it continues their segments. When the first point is also
// the last, it closes without a corner.
OmbraEngine::Vector3 pointOnPath(std::span<const OmbraEngine::Vector3> points, float t);

} // namespace WDE
