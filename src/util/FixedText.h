/*
 * Holds string literals as template arguments and joins several into one at compile time.
 */
#pragma once

#include <algorithm>
#include <string_view>

// A text as the argument of a template: Lamp<"red">.
template <std::size_t Size> struct FixedText {
    char letters[Size]{};

    constexpr FixedText() = default;
    constexpr FixedText(const char (&text)[Size]) { std::copy_n(text, Size, letters); }
    // Size counts the closing zero: "red" has Size 4 and a view of 3 letters.
    constexpr std::string_view view() const { return {letters, Size - 1}; }
};

template <FixedText... Pieces> constexpr auto joinedText() {
    // "red" and "dish" need 3 + 4 + 1 = 8 letters; the last is never written and stays zero.
    FixedText<(Pieces.view().size() + ... + 1)> whole;
    char* end = whole.letters;
    ((end = std::copy_n(Pieces.letters, Pieces.view().size(), end)), ...);
    return whole;
}
