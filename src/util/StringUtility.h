#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Text compared and searched byte by byte, without any rule of a language. Positions are bytes, -1 means not
// found, and a range outside of the text is an ArgumentOutOfRangeException.
namespace StringUtility {

std::string BetterToLower(std::string text);
std::string UnifyPath(std::string path); // lower case, slashes forward: the form in which paths are keys
std::string replaced(std::string_view text, std::string_view part,
                     std::string_view by); // each time it occurs

inline bool StartsWithOrdinal(std::string_view self, std::string_view value) {
    return self.starts_with(value);
}
inline bool EndsWithOrdinal(std::string_view self, std::string_view value) { return self.ends_with(value); }
bool EndsWithOrdinalIgnoreCase(std::string_view self, std::string_view value);

// Compares at most `length` bytes from both positions, of the first text at most `count`. Without a
// difference the shorter part is the smaller one.
std::int32_t CompareOrdinal(std::string_view a, std::int32_t indexA, std::int32_t count, std::string_view b,
                            std::int32_t indexB, std::int32_t length);

// The search covers `count` bytes from `startIndex`, and backwards those that end with it.
std::int32_t IndexOf(std::string_view text, char value, std::int32_t startIndex, std::int32_t count);
std::int32_t IndexOfOrdinal(std::string_view text, std::string_view value, std::int32_t startIndex = 0);
std::int32_t IndexOfOrdinal(std::string_view text, std::string_view value, std::int32_t startIndex,
                            std::int32_t count);
std::int32_t LastIndexOfOrdinal(std::string_view text, std::string_view value);
std::int32_t LastIndexOfOrdinal(std::string_view text, std::string_view value, std::int32_t startIndex);
std::int32_t LastIndexOfOrdinal(std::string_view text, std::string_view value, std::int32_t startIndex,
                                std::int32_t count);

} // namespace StringUtility
