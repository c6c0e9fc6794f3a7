#pragma once

#include "engine/text/TextGenerationSettings.h"

namespace OmbraEngine {

// A text in its lines, before it has a place: what each unit shows, and how much room it takes, in pixels.
struct MeasuredText {
    struct Cell {
        enum Kind : char { Nothing, Glyph, Quad } kind = Nothing;
        char32_t character = 0;
        int size = 0; // of the font there; of a quad its height
        int width = 0;
        Color32 color;
    };
    struct Line {
        std::size_t begin = 0, end = 0;
        int height = 0, ascent = 0;
        float depth = 0; // of its top below that of the first
        float width = 0;
        float trailingSpaces = 0; // their part of it
        float bottom() const { return depth + float(height); }
    };

    std::vector<Cell> cells; // one for each unit
    std::vector<Line> lines; // an empty text has one too, and so has the end behind a line feed

    // The spans are those of a text of that length. The settings have a font.
    MeasuredText(std::span<const RichTextHelper::Span> spans, std::size_t length,
                 const TextGenerationSettings& settings, int fitSize);

    float width() const;
    float height() const { return lines.empty() ? 0 : lines.back().bottom(); }
    void truncate(float room); // drops the lines that don't fit whole, which may be all
};

} // namespace OmbraEngine
