/*
 * Packs many pictures into one image. Pictures with pixels get a place of their own size, and the
 * places are sorted tallest first and laid in rows while the room grows from a single pixel. If
 * the largest room is still too small, all places are halved and the search starts again. The
 * steps share the places through pointers, so the last try leaves the final positions, and pixels
 * are scaled and copied only after that.
 */
#include "util/image/Atlas.h"

#include "util/Exceptions.h"

#include <fmt/format.h>

#include <functional>
#include <optional>
#include <utility>

namespace {

struct Size {
    int width, height;
};

// Lays them in rows from the bottom, in this order. False when they need more room.
bool arrange(std::span<PixelRect* const> places, int padding, Size room) {
    int x = 0, y = 0, rowHeight = 0;
    for (PixelRect* place : places) {
        if (x > 0 && x + place->width > room.width) {
            y += std::exchange(rowHeight, 0) + padding;
            x = 0;
        }
        // A picture wider than the room fails here even at the start of a row. The padding behind
        // a row's last picture needs no room.
        if (x + place->width > room.width || y + place->height > room.height) return false;
        place->x = x;
        place->y = y;
        x += place->width + padding;
        rowHeight = std::max(rowHeight, place->height);
    }
    return true;
}

// The smallest room that holds them.
std::optional<Size> findRoom(std::span<PixelRect* const> places, int padding, int maxSide) {
    Size room{1, 1};
    while (!arrange(places, padding, room)) {
        if (room.height == maxSide) return std::nullopt;
        // On a tie the width grows first: 1 x 1, 2 x 1, 2 x 2, 4 x 2. The height never passes the
        // width, so once it reaches the limit, both have.
        int& side = room.width > room.height ? room.height : room.width;
        side = std::min(2 * side, maxSide);
    }
    return room;
}

// False when none could get smaller.
bool halve(std::span<PixelRect* const> places) {
    // A side of 1 stays, so 5 x 1 becomes 2 x 1. Halving keeps the order by height, which is why
    // nobody sorts again.
    bool shrunk = false;
    for (PixelRect* place : places)
        for (int* side : {&place->width, &place->height})
            if (*side > 1) *side /= 2, shrunk = true;
    return shrunk;
}

} // namespace

Atlas Atlas::of(std::span<const ColorImage* const> images, int padding, int maxSide) {
    if (maxSide < 1 || maxSide > maxImageSide)
        throw ArgumentException(fmt::format("an atlas has sides of 1 to {}, not {}", maxImageSide, maxSide));
    if (padding < 0 || padding > maxImageSide)
        throw ArgumentException(
            fmt::format("an atlas has a padding of 0 to {}, not {}", maxImageSide, padding));

    // It has its full length from the start, because growing it would invalidate the pointers
    // taken below.
    Atlas atlas{.places = std::vector<PixelRect>(images.size())};
    std::vector<PixelRect*> tallestFirst;
    for (std::size_t i = 0; i < images.size(); ++i)
        if (!images[i]->empty())
            tallestFirst.push_back(&(atlas.places[i] = {0, 0, images[i]->width, images[i]->height}));
    std::ranges::stable_sort(tallestFirst, std::greater(), &PixelRect::height);

    std::optional<Size> room;
    while (!(room = findRoom(tallestFirst, padding, maxSide)))
        if (!halve(tallestFirst))
            throw ArgumentException(fmt::format("{} pictures, {} apart, don't fit into an atlas of {} a side",
                                                tallestFirst.size(), padding, maxSide));

    atlas.image = ColorImage(room->width, room->height);
    for (std::size_t i = 0; i < images.size(); ++i) {
        const PixelRect& place = atlas.places[i];
        ColorImage fitted(place.width, place.height);
        scale(*images[i], fitted);
        copyPixels(fitted, {0, 0, place.width, place.height}, atlas.image, place.x, place.y);
    }
    return atlas;
}
