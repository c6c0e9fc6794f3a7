/*
 * Shrinks a picture by mixing four neighbouring pixels for each new one, weighted by how near they
 * are to the place it maps back to. The limiting variant derives the factor from one side and
 * applies it to both, so 400 x 200 with its width limited to 100 becomes 100 x 50.
 */
#include "util/image/Downscale.h"

#include <cmath>

ColorImage downscale(const ColorImage& image, float factor) {
    const auto scaledSide = [factor](int side) { return static_cast<int>(std::ceil(float(side) * factor)); };
    struct Between {
        int first, second;
        float share;
    };
    // With a factor of 0.75, index 1 maps to 1.33: pixels 1 and 2, the second with a share of a
    // third. At the far edge both are the last pixel, and their weights still add up to 1.
    const auto between = [step = 1 / factor](int index, int side) {
        const float place = step * float(index);
        const int first = std::min(side - 1, static_cast<int>(place));
        return Between{first, std::min(side - 1, first + 1), place - float(first)};
    };

    ColorImage small(scaledSide(image.width), scaledSide(image.height));
    for (int y = 0; y < small.height; ++y) {
        const auto [y0, y1, fy] = between(y, image.height);
        for (int x = 0; x < small.width; ++x) {
            const auto [x0, x1, fx] = between(x, image.width);
            small.at(x, y) =
                (image.at(x0, y0).toColor() * ((1 - fx) * (1 - fy)) +
                 image.at(x1, y0).toColor() * (fx * (1 - fy)) + image.at(x0, y1).toColor() * ((1 - fx) * fy) +
                 image.at(x1, y1).toColor() * (fx * fy))
                    .toColor32();
        }
    }
    return small;
}

ColorImage limited(ColorImage image, int side, int limit) {
    if (limit > 0 && limit < side) return downscale(image, float(limit) / float(side));
    return image;
}
