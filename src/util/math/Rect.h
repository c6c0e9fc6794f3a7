#pragma once

#include "util/math/Vector.h"

namespace OmbraEngine {

// It begins at x and y, its smallest coordinates unless its size is below 0.
struct Rect {
    static TypeInfo Type;
    float x = 0, y = 0, width = 0, height = 0;

    static constexpr Rect fromSize(Vector2 min, Vector2 size) { return {min.x, min.y, size.x, size.y}; }
    static constexpr Rect fromMinMax(Vector2 min, Vector2 max) { return fromSize(min, max - min); }

    constexpr float xMin() const { return x; }
    constexpr float yMin() const { return y; }
    constexpr float xMax() const { return x + width; }
    constexpr float yMax() const { return y + height; }
    constexpr Vector2 min() const { return {x, y}; }
    constexpr Vector2 max() const { return {xMax(), yMax()}; }
    constexpr Vector2 size() const { return {width, height}; }
    constexpr Vector2 center() const { return min() + size() / 2; }

    // The upper edges don't belong to it, so neighbours share no point.
    constexpr bool contains(Vector2 p) const { return p.x >= x && p.x < xMax() && p.y >= y && p.y < yMax(); }
    constexpr bool overlaps(const Rect& other) const {
        return other.xMax() > x && other.x < xMax() && other.yMax() > y && other.y < yMax();
    }
    constexpr Rect intersection(const Rect& other) const { // of those that are apart: one without an area
        const Vector2 low = maximum(min(), other.min());
        return fromMinMax(low, maximum(low, minimum(max(), other.max())));
    }

    bool operator==(const Rect&) const = default;
    std::string ToString() const;
};

} // namespace OmbraEngine
