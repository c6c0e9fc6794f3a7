#pragma once

#include "util/text/GlyphMetrics.h"

#include <cstdint>
#include <string>

namespace OmbraEngine {

// A room for a part of a plain text; all in pixels.
struct Grid {
    GlyphMetrics& font;
    int fontSize;
    FontStyle style;
    std::int64_t width;
    float height;
    float firstLine, lineStep; // how much of that the first line takes, and each further one
};

struct FilledGrid {
    std::u16string text;   // with soft line breaks
    std::size_t taken = 0; // of the source; so is, unwritten, a line feed that would begin a line too many
};

// As much of the beginning of a text as fits. The first line always does, but the text stops before a
// character that needs a line of its own and is as wide as the grid.
FilledGrid fillGrid(std::u16string_view source, const Grid& grid);

} // namespace OmbraEngine
