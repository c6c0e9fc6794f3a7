/*
 * Changes, compares and searches texts, with all positions and counts in bytes, not characters.
 * The searches that take a range check it first and throw ArgumentOutOfRangeException, then search
 * only that slice. position() turns the hit back into a place in the whole text, or into -1. The
 * overloads without a count work one out and leave the checks to those with one.
 */
#include "util/StringUtility.h"

#include "util/Exceptions.h"
#include "util/Utf8.h"

#include <algorithm>

namespace StringUtility {
namespace {

std::int32_t bytes(std::string_view text) { return static_cast<std::int32_t>(text.size()); }

// A hit at 2 in a slice that starts at 5 becomes 7.
std::int32_t position(std::size_t found, std::int32_t offset) {
    return found == std::string_view::npos ? -1 : static_cast<std::int32_t>(found) + offset;
}

} // namespace

std::string BetterToLower(std::string text) { return utf8::toLower(std::move(text)); }

std::string replaced(std::string_view text, std::string_view part, std::string_view by) {
    std::string result;
    // What was inserted is not searched again, so replacing "a" by "aa" in "aba" ends with
    // "aabaa". An empty part would be found at 0 forever; it leaves the text as it is.
    for (std::size_t at; !part.empty() && (at = text.find(part)) != text.npos;) {
        result.append(text.substr(0, at)).append(by);
        text.remove_prefix(at + part.size());
    }
    return result += text;
}

// Paths that differ only in letter case or in the kind of slash come out equal, so the result can
// serve as a key.
std::string UnifyPath(std::string path) {
    path = BetterToLower(std::move(path));
    std::ranges::replace(path, '\\', '/');
    return path;
}

bool EndsWithOrdinalIgnoreCase(std::string_view self, std::string_view value) {
    return utf8::toUpper(std::string(self)).ends_with(utf8::toUpper(std::string(value)));
}

std::int32_t CompareOrdinal(std::string_view a, std::int32_t indexA, std::int32_t count, std::string_view b,
                            std::int32_t indexB, std::int32_t length) {
    // `count` must fit into `a`, but `length` may reach past either end, where substr() stops.
    // Comparing with the difference avoids a sum that could overflow.
    if (indexA < 0 || indexB < 0 || length < 0 || indexA > bytes(a) || count > bytes(a) - indexA ||
        indexB > bytes(b))
        throw ArgumentOutOfRangeException();
    // A negative `count` passes the check above and becomes 0 here. For "abcd" from 1 with count
    // 2, against "xbcz" from 1 with length 3, "bc" meets "bcz" and the result is 2 - 3 = -1.
    a = a.substr(indexA, std::clamp(count, 0, length));
    b = b.substr(indexB, length);
    const auto [inA, inB] = std::ranges::mismatch(a, b);
    // Compared as unsigned, so that the bytes of non-ASCII letters, from 0x80 up, sort behind
    // ASCII.
    if (inA != a.end() && inB != b.end())
        return static_cast<unsigned char>(*inA) - static_cast<unsigned char>(*inB);
    // One slice begins with the other here, so the shorter one sorts first.
    return bytes(a) - bytes(b);
}

std::int32_t IndexOf(std::string_view text, char value, std::int32_t startIndex, std::int32_t count) {
    if (startIndex < 0 || startIndex > bytes(text))
        throw ArgumentOutOfRangeException("startIndex", "Cannot be negative and must be <= length");
    if (count < 0) throw ArgumentOutOfRangeException("count", "< 0");
    if (count > bytes(text) - startIndex)
        throw ArgumentOutOfRangeException("count", "startIndex + count > this.length");
    return position(text.substr(startIndex, count).find(value), startIndex);
}

std::int32_t IndexOfOrdinal(std::string_view text, std::string_view value, std::int32_t startIndex) {
    // A start beyond the end gives the count 0, and the other overload then refuses the start.
    return IndexOfOrdinal(text, value, startIndex, std::max(0, bytes(text) - startIndex));
}

std::int32_t IndexOfOrdinal(std::string_view text, std::string_view value, std::int32_t startIndex,
                            std::int32_t count) {
    if (startIndex < 0 || startIndex > bytes(text)) throw ArgumentOutOfRangeException("startIndex");
    if (count < 0 || count > bytes(text) - startIndex) throw ArgumentOutOfRangeException("count");
    // An empty value is found at `startIndex` itself, even when that is the end of the text.
    return position(text.substr(startIndex, count).find(value), startIndex);
}

std::int32_t LastIndexOfOrdinal(std::string_view text, std::string_view value) {
    // An empty value gives the length of the text, one past its last byte.
    return position(text.rfind(value), 0);
}

std::int32_t LastIndexOfOrdinal(std::string_view text, std::string_view value, std::int32_t startIndex) {
    // `startIndex` is the last byte a match may cover, so the slice runs from 0 and has one byte
    // more. The minimum keeps the + 1 from overflowing for the largest integer.
    return LastIndexOfOrdinal(text, value, startIndex, std::min(startIndex, bytes(text)) + 1);
}

std::int32_t LastIndexOfOrdinal(std::string_view text, std::string_view value, std::int32_t startIndex,
                                std::int32_t count) {
    // An empty text has no valid start here, so even 0 throws.
    if (startIndex < 0 || startIndex >= bytes(text)) throw ArgumentOutOfRangeException("startIndex");
    if (count < 0 || count > startIndex + 1) throw ArgumentOutOfRangeException("count");
    // The slice ends with `startIndex`: for 6 and a count of 4 it covers bytes 3 to 6. In
    // "abcabcabc" that is "abca", where "bc" is found at 1, giving 4; the later one at 7 lies
    // outside.
    const std::int32_t first = startIndex + 1 - count;
    return position(text.substr(first, count).rfind(value), first);
}

} // namespace StringUtility
