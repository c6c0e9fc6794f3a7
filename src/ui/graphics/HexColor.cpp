/*
 * Reads a colour from hexadecimal text by stripping the prefixes and turning each pair of digits
 * into one byte.
 */
#include "ui/graphics/HexColor.h"

#include "util/Exceptions.h"
#include "util/ParseNumber.h"
#include "util/StringUtility.h"

namespace OmbraEngine::UI {

static std::uint8_t channel(std::string_view digits, std::size_t index) {
    // For "#FF8000" six digits remain, while index 3 needs eight, so alpha becomes 255.
    if (digits.size() < 2 * index + 2) return 255;
    const std::string_view pair = digits.substr(2 * index, 2);
    if (const auto byte = parseNumber<std::uint8_t>(pair, 16)) return *byte;
    throw FormatException("'" + std::string(pair) + "' is no hexadecimal byte");
}

Color colorFromHex(std::string_view code) {
    using StringUtility::replaced;
    const std::string digits = replaced(replaced(code, "0x", ""), "#", "");
    return Color32{channel(digits, 0), channel(digits, 1), channel(digits, 2), channel(digits, 3)}.toColor();
}

} // namespace OmbraEngine::UI
