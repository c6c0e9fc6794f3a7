/*
 * Checks sizes, does the geometry of pixel rectangles, and blends, scales, fills and copies
 * pixels. Scaling finds the source pixels behind each target pixel and averages them. Filling and
 * copying first clip their rectangles to the images, so callers may pass ones that stick out or
 * miss entirely.
 */
#include "util/image/Image.h"

#include "util/Exceptions.h"

#include <fmt/format.h>

#include <cmath>

using OmbraEngine::Color32;

namespace {

// The columns or rows that one of `count` covers of `total`: at least one.
std::pair<int, int> covered(int index, int count, int total) {
    // Shrinking 10 to 3 gives the ranges 0 to 3, 3 to 6 and 6 to 10, without gaps or overlaps.
    // Enlarging 2 to 4 takes the one pixel under each centre: 0, 0, 1, 1.
    const int first = count > total ? (2 * index + 1) * total / (2 * count) : index * total / count;
    return {first, std::max(first + 1, (index + 1) * total / count)};
}

Color32 average(const ColorImage& image, std::pair<int, int> columns, std::pair<int, int> rows) {
    std::uint64_t r = 0, g = 0, b = 0, a = 0, count = 0;
    for (int y = rows.first; y < rows.second; ++y)
        for (int x = columns.first; x < columns.second; ++x, ++count) {
            const Color32 pixel = image.at(x, y);
            r += pixel.r, g += pixel.g, b += pixel.b, a += pixel.a;
        }
    const auto mean = [count](std::uint64_t sum) {
        // Adding half the count rounds to the nearest: a sum of 5 over 2 pixels gives 3.
        return static_cast<std::uint8_t>(count == 1 ? sum : (sum + count / 2) / count);
    };
    return {mean(r), mean(g), mean(b), mean(a)};
}

// Where a run of pixels begins within 0 to `size`, and how long it is there.
std::pair<int, int> clipped(std::int64_t first, std::int64_t length, int size) {
    // The sum is made in 64 bits, so it can't overflow. A start of -3 and a length of 10 within 5
    // give 0 and 5; a run that lies outside gets the length 0.
    const auto begin = std::clamp<std::int64_t>(first, 0, size);
    const auto end = std::clamp<std::int64_t>(first + length, begin, size);
    return {static_cast<int>(begin), static_cast<int>(end - begin)};
}

} // namespace

void checkImageSize(std::int64_t width, std::int64_t height) {
    // The limit also keeps a pixel's index, at most 16384 * 16384 - 1, within an int.
    if (std::min(width, height) < 0 || std::max(width, height) > maxImageSide)
        throw ArgumentException(
            fmt::format("a picture cannot be {} x {}: each side is 0 to {}", width, height, maxImageSide));
}

bool PixelRect::covers(PixelRect other) const {
    return x <= other.x && y <= other.y && other.x + other.width <= x + width &&
           other.y + other.height <= y + height;
}

bool PixelRect::overlaps(PixelRect other) const {
    // The far edges are exclusive, so rectangles that merely touch don't overlap.
    return x < other.x + other.width && other.x < x + width && y < other.y + other.height &&
           other.y < y + height;
}

PixelRect PixelRect::within(int imageWidth, int imageHeight) const {
    const auto [left, columns] = clipped(x, width, imageWidth);
    const auto [bottom, rows] = clipped(y, height, imageHeight);
    return {left, bottom, columns, rows};
}

void blend(ColorImage& image, const ColorImage& other, float share) {
    // The share becomes 0 to 256 parts, where 256 gives exactly the other pixel. With 128 parts,
    // 10 and 21 mix to 16, as the 128 added below rounds halves up. A share that is not a number
    // counts as 0.
    const int theirs = share > 0 ? static_cast<int>(std::lround(256 * std::min(share, 1.0f))) : 0;
    const auto mix = [theirs](int a, int b) {
        return static_cast<std::uint8_t>((a * (256 - theirs) + b * theirs + 128) >> 8);
    };
    std::ranges::transform(image.pixels, other.pixels, image.pixels.begin(), [mix](Color32 a, Color32 b) {
        return Color32{mix(a.r, b.r), mix(a.g, b.g), mix(a.b, b.b), mix(a.a, b.a)};
    });
}

void scale(const ColorImage& from, ColorImage& to) {
    if (from.empty()) {
        std::ranges::fill(to.pixels, Color32{});
    } else if (from.width == to.width && from.height == to.height) {
        to.pixels = from.pixels;
    } else {
        for (int y = 0; y < to.height; ++y) {
            const auto rows = covered(y, to.height, from.height);
            for (int x = 0; x < to.width; ++x)
                to.at(x, y) = average(from, covered(x, to.width, from.width), rows);
        }
    }
}

void fill(ColorImage& image, PixelRect part, Color32 color) {
    part = part.within(image.width, image.height);
    // An empty part may begin just past the last column, where there is no pixel to point at.
    for (int row = part.y; !part.empty() && row < part.y + part.height; ++row)
        std::fill_n(&image.at(part.x, row), part.width, color);
}

void copyPixels(const ColorImage& from, PixelRect part, ColorImage& to, int x, int y) {
    const PixelRect source = part.within(from.width, from.height);
    // How far pixels move from one image to the other. Clipping at the target moves the start in
    // the source too: a part from x = 0 that goes to x = -1 begins with source column 1.
    const std::int64_t right = std::int64_t{x} - part.x, up = std::int64_t{y} - part.y;
    const auto [left, columns] = clipped(source.x + right, source.width, to.width);
    const auto [bottom, rows] = clipped(source.y + up, source.height, to.height);
    for (int row = bottom; columns > 0 && row < bottom + rows; ++row)
        std::copy_n(&from.at(static_cast<int>(left - right), static_cast<int>(row - up)), columns,
                    &to.at(left, row));
}
