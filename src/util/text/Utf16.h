#pragma once

#include <algorithm>
#include <string_view>

// Positions in a text count UTF-16 units. These step over a surrogate pair as over one character; half a pair
// is a character of its own. A position beyond the text counts as its end.
namespace utf16 {

constexpr bool isHighSurrogate(char32_t unit) { return unit >= 0xD800 && unit < 0xDC00; }
constexpr bool isLowSurrogate(char32_t unit) { return unit >= 0xDC00 && unit < 0xE000; }
constexpr bool isSurrogate(char32_t unit) { return isHighSurrogate(unit) || isLowSurrogate(unit); }

constexpr bool splitsPair(std::u16string_view text, std::size_t at) {
    return at > 0 && at < text.size() && isHighSurrogate(text[at - 1]) && isLowSurrogate(text[at]);
}

// The position itself if the text can be cut there, else the one before.
constexpr std::size_t boundary(std::u16string_view text, std::size_t at) {
    return std::min(at, text.size()) - splitsPair(text, at);
}
constexpr std::size_t next(std::u16string_view text, std::size_t at) {
    return at >= text.size() ? text.size() : at + 1 + splitsPair(text, at + 1);
}
constexpr std::size_t previous(std::u16string_view text, std::size_t at) {
    at = std::min(at, text.size());
    return at == 0 ? 0 : boundary(text, at - 1);
}

// At the high half of a pair: the whole character.
constexpr char32_t characterAt(std::u16string_view text, std::size_t at) {
    if (!splitsPair(text, at + 1)) return text[at];
    return 0x10000 + (char32_t(text[at] - 0xD800) << 10) + char32_t(text[at + 1] - 0xDC00);
}

} // namespace utf16
