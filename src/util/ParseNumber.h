#pragma once

#include <algorithm>
#include <charconv>
#include <concepts>
#include <optional>
#include <string_view>

// The number that a whole text is. None when it is anything else, or too large for the type. The locale has
// no say.
template <class Number> std::optional<Number> parseBareNumber(std::string_view text, int base = 10) {
    Number number = 0;
    const char* end = text.data() + text.size();
    std::from_chars_result result;
    if constexpr (std::integral<Number>)
        result = std::from_chars(text.data(), end, number, base);
    else
        result = std::from_chars(text.data(), end, number);
    if (result.ec != std::errc() || result.ptr != end) return std::nullopt;
    return number;
}

// The same, but it may have blanks around it, and a plus before decimal digits.
template <class Number> std::optional<Number> parseNumber(std::string_view text, int base = 10) {
    constexpr std::string_view blanks = " \t\n\v\f\r";
    text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
    text = text.substr(0, text.find_last_not_of(blanks) + 1);
    if (base == 10 && text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    return parseBareNumber<Number>(text, base);
}
