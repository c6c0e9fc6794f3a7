#pragma once

#include "util/text/GlyphMetrics.h"

// Metrics that can be worked out in the head: half the size wide below U+2E80, the full size from there on,
// and bold one pixel more. A line is as high as the size.
struct FixedMetrics final : OmbraEngine::GlyphMetrics {
    static int widthOf(char32_t character, int size) { return character < 0x2E80 ? size / 2 : size; }

    void request(std::u16string_view, int, OmbraEngine::FontStyle) override {}
    int advance(char32_t character, int size, OmbraEngine::FontStyle style) override {
        return widthOf(character, size) + isBold(style);
    }
    int lineHeight(int size) override { return size; }
};
