#pragma once

#include "util/math/Color.h"

#include <algorithm>
#include <cstdint>
#include <vector>

constexpr int maxImageSide = 16384;

// Throws when a side is below 0 or above the largest.
void checkImageSize(std::int64_t width, std::int64_t height);

// Whole pixels, counted from the bottom left.
struct PixelRect {
    int x = 0, y = 0, width = 0, height = 0;

    bool operator==(const PixelRect&) const = default;
    bool empty() const { return width <= 0 || height <= 0; }
    bool covers(PixelRect other) const;
    bool overlaps(PixelRect other) const;
    PixelRect within(int imageWidth, int imageHeight) const; // the part that lies on such an image
};

// Plain pixels, row by row. Row 0 is the bottom one.
template <class Pixel> struct Raster {
    int width = 0, height = 0;
    std::vector<Pixel> pixels;

    Raster() = default;
    Raster(int columns, int rows, Pixel fill = {}) : width(columns), height(rows) {
        checkImageSize(columns, rows);
        pixels.assign(indexOf(0, rows), fill);
    }

    bool operator==(const Raster&) const = default;
    bool empty() const { return pixels.empty(); }
    Pixel& at(int x, int y) { return pixels[indexOf(x, y)]; }
    const Pixel& at(int x, int y) const { return pixels[indexOf(x, y)]; }

private:
    std::size_t indexOf(int x, int y) const { return static_cast<std::size_t>(y * width + x); }
};

using ColorImage = Raster<OmbraEngine::Color32>;
using GreyImage = Raster<std::uint16_t>;

// Each pixel goes so far towards that of `other`, which has the same size: from 0 to 1.
void blend(ColorImage& image, const ColorImage& other, float share);

// Each pixel of `to` becomes the average of those of `from` that it covers. Without any it is transparent.
void scale(const ColorImage& from, ColorImage& to);

void fill(ColorImage& image, PixelRect part, OmbraEngine::Color32 color); // as far as it lies on the image

// Puts a part of one image at (x, y) of another. What lies outside of either is left out.
void copyPixels(const ColorImage& from, PixelRect part, ColorImage& to, int x, int y);
