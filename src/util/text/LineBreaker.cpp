/*
 * Measures a text unit by unit and says where its lines must end, with the rounding to whole
 * pixels that this rests on. add deals with line ends and with units that take no room, and hands
 * what must be held against the limit to place; addBox does this for pictures. They share the
 * width of the current line and its last chance to break, so units and boxes must come in the
 * order of the text.
 */
#include "util/text/LineBreaker.h"

#include "util/text/Utf16.h"

#include <cmath>
#include <utility>

namespace OmbraEngine {

namespace {

bool IsCJKChar(char16_t c) { return c >= 0x2E80 || (c >= 0x2000 && c <= 0x206F); }
bool isAmong(std::u16string_view marks, char16_t c) { return marks.find(c) != marks.npos; }
bool IsCJKLeadingPunctuation(char16_t c) { return isAmong(u"‘“「《（", c); }
bool IsCJKTrailingPunctuation(char16_t c) { return isAmong(u"’”」》），。：；、？！", c); }

bool mayBreakBetween(char16_t before, char16_t after) {
    if (!IsCJKChar(before) && !IsCJKChar(after)) return before == ' ' || after == ' ';
    const bool opens = IsCJKLeadingPunctuation(before), closes = IsCJKTrailingPunctuation(after);
    if (opens == closes) return true;
    return opens ? IsCJKLeadingPunctuation(after) : IsCJKTrailingPunctuation(before);
}

std::int64_t floorWithin(float value, float low, float high) {
    // Casting NaN or a number out of range would be undefined, hence the check and the limits.
    return std::isnan(value) ? 0 : static_cast<std::int64_t>(std::floor(std::clamp(value, low, high)));
}

} // namespace

bool takesNoRoom(char16_t unit) { return unit == DummyChar || unit == '\r' || utf16::isLowSurrogate(unit); }

std::int64_t pixelsOfRoom(float units, float scale) {
    return floorWithin(units * scale + sparePixel, -1e15f, 1e15f);
}

int pixelsOfSize(int size, float scale) {
    return static_cast<int>(floorWithin(float(size) * scale, 0, 1e6f));
}

int advanceAt(GlyphMetrics& font, std::u16string_view text, std::size_t at, int size, FontStyle style) {
    if (takesNoRoom(text[at]) || endsLine(text[at])) return 0;
    return font.advance(utf16::characterAt(text, at), size, style);
}

LineBreaker::Step LineBreaker::add(char16_t unit, int advance, std::size_t at) {
    // Such a unit doesn't become the previous one either, so the characters around it are judged
    // as neighbours.
    if (takesNoRoom(unit)) return {};
    if (endsLine(unit)) {
        *this = LineBreaker(m_limit);
        return {};
    }
    const char16_t previous = std::exchange(m_previous, unit);
    if (unit != ' ') m_atChance = m_swallowsSpaces = false;
    if (m_swallowsSpaces) return {};

    if (m_width != 0 && mayBreakBetween(previous, unit)) markChance(at);
    // A space at a chance is never held against the limit; the chance moves behind it.
    if (unit != ' ' || !m_atChance) return place(unit, advance);
    m_width += advance;
    markChance(at + 1);
    return {};
}

LineBreaker::Step LineBreaker::place(char16_t unit, int advance) {
    Step step;
    // Take "ab cd" with 10 pixels a unit and a limit of 40. The space leaves a chance at 3 with
    // width 30. At "d" the line would reach 50, so it ends before 3, and the 10 pixels of "c"
    // begin the next.
    if (advance > 0 && m_width + advance > m_limit && m_chance) {
        step.breakAt = std::exchange(m_chance, std::nullopt);
        m_width -= m_widthAtChance;
        m_swallowsSpaces = m_atChance;
    }
    const bool overflows = m_width + advance > m_limit;
    step.sticksOut = overflows && m_width == 0;
    step.breaksHere = overflows && m_width != 0;
    if (!step.breaksHere) {
        m_width += advance;
        return step;
    }
    m_chance.reset();
    m_swallowsSpaces = unit == ' ';
    if (unit != ' ') m_width = advance;
    return step;
}

bool LineBreaker::addBox(int width, std::size_t end) {
    // A box that is first on its line stays there, however wide. With 70 of 100 pixels used, one
    // of 40 breaks and the new line starts at 40.
    const bool breaks = width > 0 && m_width > 0 && m_width + width > m_limit;
    m_width = breaks ? width : m_width + width;
    markChance(end);
    return breaks;
}

void LineBreaker::markChance(std::size_t at) {
    m_chance = at;
    // Kept so that place can tell how much of the line lies behind the chance and moves down.
    m_widthAtChance = m_width;
    m_atChance = true;
}

} // namespace OmbraEngine
