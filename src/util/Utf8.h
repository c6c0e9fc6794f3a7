#pragma once

#include <clocale>
#include <string>
#include <string_view>

// The host's text is UTF-8. What is malformed reads as U+FFFD, one for each broken sequence.
namespace utf8 {

inline constexpr char32_t replacement = 0xFFFD;

// The character at a byte position, which moves past it.
char32_t next(std::string_view text, std::size_t& at);
void append(std::string& text, char32_t character);

std::string sanitise(std::string text); // for text that comes from outside

std::u16string toUtf16(std::string_view text);
std::string fromUtf16(std::u16string_view text);

// One character becomes one character, by the same rules everywhere.
locale_t characterRules(); // for the C library, whatever locale the process has
char32_t toLower(char32_t character);
char32_t toUpper(char32_t character);
std::string toLower(std::string text);
std::string toUpper(std::string text);

} // namespace utf8
