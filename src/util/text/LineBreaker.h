#pragma once

#include "util/text/GlyphMetrics.h"

#include <cstdint>
#include <optional>

namespace OmbraEngine {

inline constexpr char16_t SoftLineBreakChar = u'\v'; // a line break that a wrap has put in
inline constexpr char16_t DummyChar = u'\f';         // keeps a place for a link or a picture

constexpr bool endsLine(char32_t unit) { return unit == '\n' || unit == SoftLineBreakChar; }
bool takesNoRoom(char16_t unit); // whatever the font: a placeholder, U+000D, the low half of a pair

// A room in units as whole pixels. The product is often a hair too small, so there is a little to spare.
inline constexpr float sparePixel = 0.01f;
std::int64_t pixelsOfRoom(float units, float scale);

// The size of a font or a picture as whole pixels: never below 0, and small enough to be added up.
int pixelsOfSize(int size, float scale);

// How far one unit of a text moves the pen. The high half of a pair counts as the whole character.
int advanceAt(GlyphMetrics& font, std::u16string_view text, std::size_t at, int size, FontStyle style);

// Finds where lines must end, one unit of a text after the other. Latin text breaks behind spaces, which may
// run past the end of the line; CJK text anywhere but after an opening and before a closing mark. A word that
// is longer than the line is cut. Positions are the caller's, and don't count the breaks.
class LineBreaker {
public:
    explicit LineBreaker(std::int64_t width) : m_limit(width) {}

    struct Step {
        std::optional<std::size_t> breakAt; // the line ends at its last chance, before this position
        bool breaksHere = false;            // (also) right before this unit: there was no chance
        bool sticksOut = false;             // it is the first of its line, and too wide all the same
    };
    Step add(char16_t unit, int advance, std::size_t at); // a line feed begins a new line, and says nothing

    // A picture, behind which a line may always end. True: it must end before it.
    bool addBox(int width, std::size_t end);

private:
    void markChance(std::size_t at);
    Step place(char16_t unit, int advance);

    std::int64_t m_limit, m_width = 0, m_widthAtChance = 0;
    std::optional<std::size_t> m_chance;
    char16_t m_previous = '\n';
    bool m_atChance = false;
    bool m_swallowsSpaces = false;
};

} // namespace OmbraEngine
