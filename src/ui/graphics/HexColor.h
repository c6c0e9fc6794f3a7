#pragma once

#include "util/math/Color.h"

#include <string_view>

namespace OmbraEngine::UI {

// Pairs of digits for red, green, blue and alpha, after every "0x" and "#" is taken out. A channel without a
// whole pair is full. Throws FormatException for a pair that is no number.
Color colorFromHex(std::string_view code);

} // namespace OmbraEngine::UI
