#include "ui/graphics/HexColor.h"

#include "util/Exceptions.h"

#include <charconv>

namespace OmbraEngine::UI {

namespace {

std::string without(std::string_view text, std::string_view part) {
    std::string rest;
    for (std::size_t at; (at = text.find(part)) != text.npos; text.remove_prefix(at + part.size()))
        rest += text.substr(0, at);
    return rest += text;
}

std::uint8_t channel(std::string_view digits, std::size_t index) {
    if (digits.size() < 2 * index + 2) return 255;
    const std::string_view pair = digits.substr(2 * index, 2), space = " \t\n\v\f\r";
    if (const std::size_t first = pair.find_first_not_of(space); first != pair.npos) {
        const char* end = pair.data() + pair.find_last_not_of(space) + 1;
        std::uint8_t byte = 0;
        if (std::from_chars(pair.data() + first, end, byte, 16).ptr == end) return byte;
    }
    throw FormatException("'" + std::string(pair) + "' is no hexadecimal byte");
}

} // namespace

Color colorFromHex(std::string_view code) {
    const std::string digits = without(without(code, "0x"), "#");
    return Color32{channel(digits, 0), channel(digits, 1), channel(digits, 2), channel(digits, 3)}.toColor();
}

} // namespace OmbraEngine::UI
