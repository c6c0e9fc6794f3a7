/*
 * Checks rich-text parsing, line wrapping and the search for a best font size. Wrapping adds \v at
 * soft breaks and may rewrite tags, so source and wrapped positions differ and are mapped both
 * ways; a shared helper checks that mapping for fixed and random texts. Most expectations are
 * strings in which bars stand for the soft breaks or brackets for the look of a run.
 */
#include "tests/support/FixedMetrics.h"
#include "util/Utf8.h"
#include "util/text/BestFit.h"
#include "util/text/LineBreaker.h"
#include "util/text/TextWrap.h"
#include "util/text/Utf16.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <random>

using namespace OmbraEngine;
using namespace RichTextHelper;

namespace {

// Latin letters are 10 wide.
WrappedText wrap(std::u16string_view text, int width, Markup markup, TextSizes sizes = {20}) {
    FixedMetrics font;
    return {text, markup, {font, FontStyle::Normal, sizes, width}};
}

std::string withBars(const WrappedText& wrapped) {
    std::string text = utf8::fromUtf16(wrapped.text());
    std::ranges::replace(text, '\v', '|');
    return text;
}

// What a text shows, each look before its run: "[b]bold[]plain[30]large"; a quad as {size x width}.
std::string read(std::u16string_view text) {
    std::string result, look;
    for (const Span& span : ParseRichText(text, Markup::Source)) {
        if (span.kind == Span::Quad) result += fmt::format("{{{}x{}}}", span.quadSize, span.quadWidth);
        if (span.kind != Span::Text) continue;
        // Indexed by the style's value: plain, bold, italic, both. A negative size means that no
        // size tag applies.
        const char* styles[]{"", "b", "i", "bi"};
        const std::string own = styles[int(span.style)] + (span.size < 0 ? "" : std::to_string(span.size)) +
                                utf8::fromUtf16(span.color);
        // exchange stores the new look and returns the old one, so a look is written only where it
        // changes, and "[]" marks the return to plain.
        if (std::exchange(look, own) != own) result += "[" + own + "]";
        result += utf8::fromUtf16(span.text);
    }
    return result;
}

void expectToMapThereAndBack(std::u16string_view text, int width) {
    SCOPED_TRACE(utf8::fromUtf16(text));
    const WrappedText wrapped = wrap(text, width, Markup::None);
    // Without markup, soft breaks are all that wrapping may add, so removing them must give back
    // the source.
    std::u16string bare = wrapped.text();
    std::erase(bare, SoftLineBreakChar);
    ASSERT_TRUE(bare == text);
    EXPECT_EQ(wrapped.text().find(u"\v\v"), bare.npos);
    // The end position counts too: there bare[at] reads the string's terminating null.
    for (int at = 0; at <= std::ssize(text); ++at) {
        const int there = wrapped.fromSource(at);
        // A source position at a soft break maps behind the \v, not onto it: in "abc|def", 3
        // becomes 4.
        EXPECT_EQ(wrapped.text()[there], bare[at]);
        EXPECT_EQ(wrapped.toSource(there), at);
        // A position inside a surrogate pair must stay inside it, and no other may end up in one.
        EXPECT_EQ(utf16::splitsPair(wrapped.text(), there), utf16::splitsPair(text, at));
    }
}

TEST(RichText, OnlyWellFormedTagsCount) {
    // Tags count only in properly nested pairs; an unpaired or crossing one stays as text.
    // `<size>` without a number gives size 0, while a number too large for an int gives no size at
    // all. A backslash before an unknown letter disappears, and a last lone one stays. In
    // `width=2/>` the value is "2/", which is no number, so the width is 0.
    const std::pair<const char16_t*, const char*> cases[]{
        {u"a<b>b<size=30>c</size></b>d", "a[b]b[b30]c[]d"},
        {u"<size=9><color=red><size=7>a</size>b</color></size>", "[7red]a[9red]b"},
        {u"<b>a<i>b</i>", "<b>a[i]b"},
        {u"a</b>", "a</b>"},
        {u"<b><i>a</b></i>", "<b>[i]a</b>"},
        {u"<B>a</B><u>b</u><material>c</material>", "<B>a</B><u>b</u><material>c</material>"},
        {u"<b>a</b >", "<b>a</b >"},
        {u"a<b />b<color=red/>", "ab"},
        {u"<size=1x>a</size>", "<size=1x>a</size>"},
        {u"<size>a</size><size=99999999999>b</size>", "[0]a[]b"},
        {u"<color=red<b>a</b>", "<color=red[b]a"},
        {u"<<b>a</b>", "<[b]a"},
        {u"a\\nb\\tc\\\\d\\qe\\", "a\nb\tc\\dqe\\"},
        {u"\\<b>a<i>\\q</i>\\", "<b>a[i]q[]\\"},
        {u"<quad w=3 size=24 width=0.5 />", "{24x0.5}"},
        {u"<quad size=24 width=2/> a", "{24x0} a"},
        {u"<quad /><quad size=8 width=1,5 />", "{0x0}{8x0}"},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(read(text), expected);
}

TEST(RichText, ACutClosesWhatIsOpen) {
    const std::u16string_view text = u"<b>a<color=red>\\<😀<i>c</i></color></b>d";
    const std::vector<Shown> parts = shownParts(text, Markup::Source);
    // The parts are a, the escaped <, the emoji, c and d. An escape and a surrogate pair each form
    // one part, so a cut at a part's end can't split them.
    ASSERT_EQ(parts.size(), 5u);
    const auto after = [&](int i) { return utf8::fromUtf16(cut(text, Markup::Source, parts[i].end, u"~")); };
    // Everything behind the cut is dropped, and the tags still open there are closed from the
    // innermost outwards.
    EXPECT_EQ(after(0), "<b>a~</b>");
    EXPECT_EQ(after(1), "<b>a<color=red>\\<~</color></b>");
    EXPECT_EQ(after(2), "<b>a<color=red>\\<😀~</color></b>");
}

TEST(Wrap, LinesBreakByTheRulesOfTheirScript) {
    // Chinese characters are 20 wide, twice a letter. Spaces may hang over the edge, so five of
    // them stay behind "one" at width 40. A word too long for a line starts a new one and is then
    // cut. 。 may not begin a line and takes 二 down with it, and 「 may not end one; where no break
    // is allowed, as in "一」。", the line is cut anyway. Each line takes at least one character,
    // even at a negative width.
    const std::tuple<const char16_t*, int, const char*> cases[]{
        {u"one two", 70, "one two"},
        {u"one two", 60, "one |two"},
        {u"one     two", 40, "one     |two"},
        {u"abcdefg", 30, "abc|def|g"},
        {u"a bcdefg", 30, "a |bcd|efg"},
        {u"ab c\nabcd e", 40, "ab c\nabcd |e"},
        {u"一二三四五", 40, "一二|三四|五"},
        {u"一二。三", 40, "一|二。|三"},
        {u"一「二三", 40, "一|「二|三"},
        {u"一」。二", 40, "一」|。二"},
        {u"ab一cd", 40, "ab一|cd"},
        {u"一二", 10, "一|二"},
        {u"ab\f\rc", 30, "ab\f\rc"},
        {u"😀😀😀", 40, "😀😀|😀"},
        {u"ab", -5, "a|b"},
    };
    for (const auto& [text, width, expected] : cases) {
        EXPECT_EQ(withBars(wrap(text, width, Markup::None)), expected);
        expectToMapThereAndBack(text, width);
    }
}

TEST(Wrap, RandomTextsKeepTheirCharactersAndPositions) {
    const std::u16string_view parts[]{u"a",  u"bc", u" ", u" ",  u"\n",    u"一",
                                      u"「", u"。", u"😀", u"\f", u"\xD800"};
    // The fixed seed gives the same texts on every run. Widths from 0 to 89 include some narrower
    // than a single character, and the parts include half a surrogate pair.
    std::mt19937 random(1);
    for (int i = 0; i < 500; ++i) {
        std::u16string text;
        for (int count = random() % 40; count > 0; --count) text += parts[random() % std::size(parts)];
        expectToMapThereAndBack(text, random() % 90);
    }
}

TEST(Wrap, TagsTakeNoRoomAndQuadsTheirOwn) {
    // At size 40 a letter is 20 wide, so "a " and "bc" need 60 and break at 50. A quad is as wide
    // as its size times its width. A < that starts no tag is wrapped in a material tag, which
    // takes no room either.
    const std::tuple<const char16_t*, int, const char*> cases[]{
        {u"<color=red>ab</color> cd", 50, "<color=red>ab</color> cd"},
        {u"<b>ab</b> cd", 50, "<b>ab</b> |cd"},
        {u"a <size=40>bc</size>", 50, "a <size=40>|bc</size>"},
        {u"a<b", 50, "a<material><</material>b"},
        {u"<quad size=90 width=1 />a", 50, "<quad size=90 width=1 />|a"},
        {u"ab<quad size=20 width=2 />", 50, "ab|<quad size=20 width=2 />"},
        {u"a<quad size=20 width=1 />bcd", 50, "a<quad size=20 width=1 />|bcd"},
        {u"「<quad size=9 width=1 /><i> abc</i>", 50, "「<quad size=9 width=1 /><i> |abc</i>"},
        {u"<size=2000000000>ab</size>", 50, "<size=2000000000>a|b</size>"},
    };
    for (const auto& [text, width, expected] : cases)
        EXPECT_EQ(withBars(wrap(text, width, Markup::Source)), expected);
}

TEST(Wrap, WhatNeverClosesIsReadOnce) {
    for (const std::u16string_view piece : {u"<b>", u"<quad a="}) {
        std::u16string text;
        for (int i = 0; i < 100'000; ++i) text += piece;
        const WrappedText wrapped = wrap(text, INT32_MAX, Markup::Source);
        // Each piece has one < to be escaped, and at this width there are no soft breaks to add to
        // the length.
        EXPECT_EQ(wrapped.text().size(),
                  text.size() + 100'000 * std::string_view("<material></material>").size());
    }
}

TEST(Wrap, SizeTagsFollowTheBestFit) {
    // A size tag is scaled by the second size over the first and rounded down: 9 * 30 / 20 = 13.5
    // gives 13, and results too large for an int stop at its maximum. Where the second and third
    // sizes are equal the tag keeps its number. The last row shows that untagged text is measured
    // at the second size: ten letters at 20 just fill 100.
    const std::tuple<const char16_t*, TextSizes, const char*> cases[]{
        {u"<size=40>a</size>", {40, 20, 60}, "<size=20>a</size>"},
        {u"<size=9>a</size>", {20, 30, 60}, "<size=13>a</size>"},
        {u"<size=30>a</size>", {40, 20, 20}, "<size=30>a</size>"},
        {u"<size=2000000000>a</size>", {10, 30, 60}, "<size=2147483647>a</size>"},
        {u"abcdefghij", {40, 20, 20}, "abcdefghij"},
    };
    for (const auto& [text, sizes, expected] : cases)
        EXPECT_EQ(withBars(wrap(text, 100, Markup::Source, sizes)), expected);
}

TEST(Wrap, PositionsSurviveEscaping) {
    const std::u16string_view text = u"a<x \\\\c<i /><size=007>d</size>";
    const WrappedText wrapped = wrap(text, 40, Markup::Source);
    ASSERT_EQ(withBars(wrapped), "a<material><</material>x |\\c<size=7>d</size>");
    for (const char16_t c : std::u16string_view(u"<x\\cd")) {
        const int at = int(text.find(c));
        EXPECT_EQ(wrapped.text()[wrapped.fromSource(at)], c);
        EXPECT_EQ(wrapped.toSource(wrapped.fromSource(at)), at);
    }
    // Negative positions pass through unchanged, while those beyond the end stop at the end.
    EXPECT_EQ(wrapped.fromSource(-3), -3);
    EXPECT_EQ(wrapped.fromSource(999), std::ssize(wrapped.text()));
    EXPECT_EQ(wrapped.toSource(999), std::ssize(text));
}

TEST(BestFit, TheLargestSizeThatFitsIsFoundInAFewTries) {
    using Height = float (*)(int);
    const Height square = [](int size) { return float(size) * float(size); };
    const Height line = [](int size) { return float(size); };
    // The result is the largest size within the limits whose height is not above the room: 31 * 31
    // = 961 fits in 1000, and 32 * 32 = 1024 does not. If nothing fits, or the limits are
    // reversed, it is the lower limit. A NaN height never fits.
    const std::tuple<int, int, int, float, Height, int> cases[]{
        // font size, limits, room
        {14, 10, 60, 1000, square, 31},
        {60, 10, 60, 1000, square, 31},
        {14, 10, 300, 100, line, 100},
        {14, 10, 40, 100, line, 40},
        {14, 10, 60, 5, line, 10},
        {14, 30, 20, 5, line, 30},
        {0, 0, 40, 25, line, 25},
        {14, 0, INT32_MAX, 50, [](int) { return 50.0f; }, INT32_MAX},
        {INT32_MAX, INT32_MIN, INT32_MAX, 50, [](int) { return 50.1f; }, INT32_MIN},
        {14, 10, 40, 50, [](int) { return NAN; }, 10},
        {14, 10, 40, -50, line, 10},
    };
    for (const auto& [fontSize, min, max, room, height, expected] : cases) {
        int tries = 0;
        const auto counted = [&tries, heightAt = height](int size) { return ++tries, heightAt(size); };
        EXPECT_EQ(findBestFit(fontSize, min, max, room, counted), expected);
        // The bound rules out walking size by size, which over the whole int range would take
        // billions of tries.
        EXPECT_LE(tries, max <= 300 ? 15 : 50);
    }
}

} // namespace
