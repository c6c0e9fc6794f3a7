/*
 * Checks how a text is poured into a grid of limited width and height. Filling returns the text to
 * show, with \v at each soft break, and the number of source units taken, so the rest can go into
 * the next grid. Fixed cases pin down where the cut falls, and random texts are then filled grid
 * after grid until nothing is left.
 */
#include "util/text/GridWrap.h"

#include "tests/support/FixedMetrics.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>

using namespace OmbraEngine;

namespace {

// A Latin letter is 1 wide, a Chinese character 2.
FilledGrid fill(std::u16string_view text, int width, float lines) {
    FixedMetrics font;
    return fillGrid(text, {font, 2, FontStyle::Normal, width, lines * 2, 2, 2});
}

TEST(GridWrap, TakesWhatFits) {
    // Some height always gives a line: even 0 lines shows "ab ". A character wider than the grid
    // is not taken, so 天 in width 1 stays in the rest.
    const struct {
        std::u16string_view source;
        int width;
        float lines;
        std::u16string_view shown, left;
    } cases[]{
        {u"", 5, 1, u"", u""},
        {u"one two three", 7, 2, u"one two \vthree", u""},
        {u"one two   three", 8, 1, u"one two   ", u"three"},
        {u"a\nb\nc", 5, 2, u"a\nb", u"c"},
        {u"abcdefghi", 3, 2, u"abc\vdef", u"ghi"},
        {u"ab cdefgh", 4, 2, u"ab \vcdef", u"gh"},
        {u"天地「玄黄", 6, 1, u"天地", u"「玄黄"},
        {u"天地玄。黄", 6, 1, u"天地", u"玄。黄"},
        {u"😀😀😀", 5, 1, u"😀😀", u"😀"},
        {u"天a", 1, 3, u"\v", u"天a"},
        {u"「天", 2, 3, u"「\v", u"天"},
        {u"ab cd", 2, 1.999f, u"ab \vcd", u""}, // a hair too low
        {u"ab cd", 2, 0, u"ab ", u"cd"},
    };
    for (const auto& [source, width, lines, shown, left] : cases) {
        const FilledGrid filled = fill(source, width, lines);
        EXPECT_EQ(filled.text, shown);
        EXPECT_EQ(source.substr(filled.taken), left);
    }
}

TEST(GridWrap, NothingIsLostOrDoubled) {
    const std::u16string_view parts[]{u"a",  u"word", u" ", u" ",  u"\n", u"天",
                                      u"「", u"。",   u"😀", u"\r", u"\f"};
    std::mt19937 random(1);
    for (int round = 0; round < 500; ++round) {
        std::u16string whole;
        for (int i = 0; i < 40; ++i) whole += parts[random() % std::size(parts)];
        // The width must stay at 2 or more, or a Chinese character might never be taken and the
        // loop would not advance.
        const int width = 3 + round % 7, lines = 1 + round % 3;
        for (std::u16string_view rest = whole; !rest.empty();) {
            auto [text, taken] = fill(rest, width, float(lines));
            ASSERT_GT(taken, 0u);
            // Erasing also strips the soft breaks from the text, which the comparison with the
            // source below relies on.
            EXPECT_LT(std::erase(text, u'\v') + std::ranges::count(text, u'\n'), std::size_t(lines));
            // A newline at the cut is taken but not shown, which makes taken one larger than the
            // text.
            ASSERT_EQ(text + (taken > text.size() ? u"\n" : u""), rest.substr(0, taken));
            rest.remove_prefix(taken);
        }
    }
}

} // namespace
