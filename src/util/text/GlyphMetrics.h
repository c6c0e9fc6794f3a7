#pragma once

#include <string_view>

namespace OmbraEngine {

enum class FontStyle { Normal, Bold, Italic, BoldAndItalic };

constexpr FontStyle operator|(FontStyle a, FontStyle b) { return FontStyle(int(a) | int(b)); }
constexpr bool isBold(FontStyle style) {
    return style == FontStyle::Bold || style == FontStyle::BoldAndItalic;
}

// What layout asks of a font; all in whole pixels.
struct GlyphMetrics {
    virtual void request(std::u16string_view text, int size, FontStyle style) = 0; // these will be shown
    virtual int advance(char32_t character, int size, FontStyle style) = 0;
    virtual int lineHeight(int size) = 0;

protected:
    ~GlyphMetrics() = default;
};

} // namespace OmbraEngine
