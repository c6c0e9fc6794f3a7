#pragma once

#include "util/image/Image.h"

#include <span>

// Many images side by side in one.
struct Atlas {
    ColorImage image;
    std::vector<PixelRect> places; // in the order given; an empty one for an image without pixels

    // Its sides are powers of two, or `maxSide`. The images lie `padding` pixels apart, and are all halved
    // until they fit. Throws when they don't even with a pixel each.
    static Atlas of(std::span<const ColorImage* const> images, int padding, int maxSide);
};
