#pragma once

#include "util/math/Vector.h"

namespace OmbraEngine {

// Where in its room something stands that doesn't fill it.
enum class TextAnchor {
    UpperLeft,
    UpperCenter,
    UpperRight,
    MiddleLeft,
    MiddleCenter,
    MiddleRight,
    LowerLeft,
    LowerCenter,
    LowerRight
};

// How much of the spare room lies to the left of it, and how much above: 0, a half or 1. What is no anchor
// stands upper left.
constexpr Vector2 shareBefore(TextAnchor anchor) {
    const int code = anchor >= TextAnchor::UpperLeft && anchor <= TextAnchor::LowerRight ? int(anchor) : 0;
    return {float(code % 3) / 2, float(code / 3) / 2};
}

} // namespace OmbraEngine
