#pragma once

#include "util/image/Image.h"

// A smaller picture, each pixel mixed from the four at its lower left corner's place. Its sides are the old
// ones times the factor, rounded up in single precision: 100 times 0.3 gives 31.
ColorImage downscale(const ColorImage& image, float factor);

// Scaled by what brings that side down to the limit. A limit below 1, or one that it keeps, changes nothing.
ColorImage limited(ColorImage image, int side, int limit);
