/*
 * Copies a text into a room of limited width and height, with a soft line break wherever
 * LineBreaker ends a line. Source text is copied only when a line ends or the source does, so a
 * break can still go in at an earlier position. The first line that would exceed the height ends
 * the filling.
 */
#include "util/text/GridWrap.h"

#include "util/text/LineBreaker.h"

namespace OmbraEngine {

FilledGrid fillGrid(std::u16string_view source, const Grid& grid) {
    FilledGrid filled;
    const auto takeUpTo = [&](std::size_t end) {
        filled.text += source.substr(filled.taken, end - filled.taken);
        filled.taken = end;
    };
    double furtherLines = 0;
    const auto endLine = [&](std::size_t end, char16_t with) { // false: it was the last
        takeUpTo(end);
        // With a first line of 20, a step of 18 and a height of 56, two further lines fit (20 +
        // 36); the third would need 74.
        if (grid.firstLine + ++furtherLines * grid.lineStep > grid.height + sparePixel) return false;
        filled.text += with;
        return true;
    };

    grid.font.request(source, grid.fontSize, grid.style);
    LineBreaker breaker(grid.width);
    for (std::size_t at = 0; at < source.size(); ++at) {
        const int advance = advanceAt(grid.font, source, at, grid.fontSize, grid.style);
        const LineBreaker::Step step = breaker.add(source[at], advance, at);
        if (endsLine(source[at])) {
            const bool goesOn = endLine(at, source[at]);
            ++filled.taken;
            if (!goesOn) return filled;
        }
        if (step.breakAt && !endLine(*step.breakAt, SoftLineBreakChar)) return filled;
        if (step.breaksHere || step.sticksOut)
            if (!endLine(at, SoftLineBreakChar) || advance >= grid.width) return filled;
    }
    takeUpTo(source.size());
    return filled;
}

} // namespace OmbraEngine
