#pragma once

#include <string_view>

namespace OmbraEngine {

enum class CharacterValidation { None, Integer, Decimal, Alphanumeric, Name, EmailAddress };

// Where a character is about to go. What it replaces is still in the text.
struct InsertionPoint {
    std::u16string_view text;
    std::size_t at;
    bool replacesSelection = false; // one that begins there
};

// The character as the rule lets it in, or 0.
char16_t validate(CharacterValidation rule, const InsertionPoint& point, char16_t character);

} // namespace OmbraEngine
