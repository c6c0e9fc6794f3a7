#pragma once

#include "engine/Engine.h"
#include "engine/text/Font.h"
#include "tests/support/FixedMetrics.h"

// Boxes fill their cells, and a space has none.
struct FixedTypeface final : OmbraEngine::Typeface {
    bool has(char32_t) const override { return true; }
    Glyph glyph(char32_t character, int size) const override {
        const int width = FixedMetrics::widthOf(character, size);
        return character == ' ' ? Glyph{width} : Glyph{width, 0, 0, width, size};
    }
    Raster<std::uint8_t> picture(char32_t character, int size) const override {
        return {FixedMetrics::widthOf(character, size), size, 255};
    }
    int lineHeight(int size) const override { return size; }
    int ascent(int size) const override { return size; }
};

// Gives the running engine a font with the fixed metrics. Scripts get it with Resources.Load('Fixed').
inline OmbraEngine::Font* addFixedFont() {
    using namespace OmbraEngine;
    Resources& resources = Engine::current().resources;
    resources.add("Fixed", [] { return make<Font>(std::make_shared<FixedTypeface>()); });
    return resources.Load<Font>("Fixed");
}
