/*
 * Tests the text helpers: repair and conversion of UTF-8, path spelling, and comparison and search
 * within parts of a string. Searches take a start and a count, and a range that leaves the text is
 * an error, not a miss.
 */
#include "util/Exceptions.h"
#include "util/StringUtility.h"
#include "util/Utf8.h"

#include <gtest/gtest.h>

using namespace StringUtility;

TEST(Utf8, MalformedSequencesReadAsReplacementCharacters) {
    const struct {
        std::string_view from, to;
    } cases[] = {
        {"plain", "plain"},
        {"h\u00e9 \u4e16 \U0001F600 \uFFFD", "h\u00e9 \u4e16 \U0001F600 \uFFFD"},
        {"a\x80z", "a\uFFFDz"},                           // a tail without a lead
        {"a\xE4\xB8", "a\uFFFD"},                         // cut off at the end
        {"\xE4\xB8z", "\uFFFDz"},                         // cut off by the next character
        {"\xC0\xAF", "\uFFFD\uFFFD"},                     // overlong slash
        {"\xED\xA0\x80", "\uFFFD\uFFFD\uFFFD"},           // a surrogate
        {"\xF4\x90\x80\x80", "\uFFFD\uFFFD\uFFFD\uFFFD"}, // beyond the last character
    };
    // Repairing directly and going through UTF-16 must agree. A cut-off start such as E4 B8
    // becomes one replacement character, while in C0 AF neither byte can begin a sequence, which
    // makes two.
    for (const auto& [from, to] : cases) {
        EXPECT_EQ(utf8::sanitise(std::string(from)), to);
        EXPECT_EQ(utf8::fromUtf16(utf8::toUtf16(from)), to);
    }
}

TEST(Utf8, ConvertsSurrogatePairsAndReplacesLoneOnes) {
    EXPECT_EQ(utf8::toUtf16("a\U0001F600"), u"a\U0001F600");
    // A high half before a letter, a low half on its own and a high half at the end.
    const char16_t lone[] = {0xD83D, u'x', 0xDE00, 0xD83D};
    EXPECT_EQ(utf8::fromUtf16({lone, 4}), "\uFFFDx\uFFFD\uFFFD");
}

TEST(StringUtility, UnifiesPaths) {
    EXPECT_EQ(UnifyPath("UI\\Icons\\A.png"), "ui/icons/a.png");
    // Lower case reaches beyond ASCII, and a character without case stays as it is.
    EXPECT_EQ(UnifyPath("Maps\\\u00c4\u0416\u4e16/B"), "maps/\u00e4\u0436\u4e16/b");
    EXPECT_TRUE(EndsWithOrdinalIgnoreCase("Hero.PNG", ".png"));
    EXPECT_FALSE(EndsWithOrdinalIgnoreCase("a", "ab"));
}

TEST(StringUtility, ComparesPartsByBytes) {
    EXPECT_EQ(CompareOrdinal("abc", 0, 3, "abd", 0, 3), -1);
    // A text that is the beginning of the other one sorts first.
    EXPECT_EQ(CompareOrdinal("ab", 0, 2, "abc", 0, 3), -1);
    EXPECT_EQ(CompareOrdinal("xabc", 1, 3, "ab", 0, 2), 0);
    EXPECT_THROW(CompareOrdinal("abc", 1, 3, "abc", 0, 3), ArgumentOutOfRangeException);
}

TEST(StringUtility, SearchesInsideTheGivenRange) {
    EXPECT_EQ(IndexOfOrdinal("banana", "an", 2), 3);
    EXPECT_EQ(IndexOfOrdinal("banana", "an", 2, 2), -1);
    EXPECT_EQ(IndexOfOrdinal("banana", "", 4), 4);
    EXPECT_EQ(LastIndexOfOrdinal("banana", "an"), 3);
    // Searches backwards from index 3, and the match must lie within "bana": the "an" at 3 would
    // end at 4.
    EXPECT_EQ(LastIndexOfOrdinal("banana", "an", 3), 1);
    EXPECT_EQ(LastIndexOfOrdinal("banana", "an", 3, 2), -1);
    EXPECT_EQ(IndexOf("banana", 'n', 3, 3), 4);
    // A start equal to the length is allowed and finds nothing.
    EXPECT_EQ(IndexOf("banana", 'b', 6, 0), -1);
    try {
        IndexOf("banana", 'b', -1, 0);
        FAIL();
    } catch (const ArgumentOutOfRangeException& e) {
        EXPECT_EQ(e.message(), "startIndex: Cannot be negative and must be <= length");
    }
    EXPECT_THROW(IndexOfOrdinal("banana", "a", 2, 5), ArgumentOutOfRangeException);
    // Only four characters lie at or before index 3, so a count of 5 is too much.
    EXPECT_THROW(LastIndexOfOrdinal("banana", "a", 3, 5), ArgumentOutOfRangeException);
}
