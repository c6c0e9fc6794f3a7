#pragma once

#include "util/text/RichTextHelper.h"

#include <cstdint>
#include <span>

namespace OmbraEngine {

// How large the pieces of a text come out. Under a best fit the sizes of tags follow the text, but a text
// that shrinks makes none of them larger.
struct TextSizes {
    int fontSize = 0;       // that the text was written for
    int fitSize = fontSize; // that it is shown at
    int maxSize = fontSize; // of the best fit
    float scale = 1;        // pixels for each unit

    int of(const RichTextHelper::Span& span) const; // in units
    int pixelsOf(const RichTextHelper::Span& span) const;
    int quadHeight(const RichTextHelper::Span& quad) const; // both in pixels
    int quadWidth(const RichTextHelper::Span& quad) const;
};

// The positions in the source before which a line must end so that none is wider than so many pixels.
std::vector<std::size_t> findLineBreaks(std::span<const RichTextHelper::Span> spans, GlyphMetrics& font,
                                        const TextSizes& sizes, std::int64_t width);

// A text as it is laid out: with its soft line breaks, and its markup escaped.
class WrappedText {
public:
    struct Room {
        GlyphMetrics& font;
        FontStyle style;
        TextSizes sizes; // the size tags are written anew for them
        std::int64_t width;
    };
    WrappedText(std::u16string_view source, RichTextHelper::Markup markup); // its lines stay as they are
    WrappedText(std::u16string_view source, RichTextHelper::Markup markup, const Room& room);

    const std::u16string& text() const { return m_text; }

    // Between positions in the source and in this text. One just before a soft break goes behind it. Those
    // below 1 stay, those beyond the end come to the end.
    int fromSource(int position) const;
    int toSource(int position) const;

private:
    class Writer;

    std::u16string m_text;
    std::vector<int> m_positions; // where each position of the source went, its end too
};

} // namespace OmbraEngine
