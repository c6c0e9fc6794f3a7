#pragma once

#include "engine/graphics/UIVertex.h"
#include "engine/text/TextGenerationSettings.h"

namespace OmbraEngine {

struct MeasuredText;

// All places are in pixels from the pivot, y up.
struct UICharInfo {
    Vector2 cursorPos; // at the top of its line
    float charWidth = 0;
};

struct UILineInfo {
    int startCharIdx = 0;
    int height = 0;
    float topY = 0;
    float leading = 0; // the gap between it and the next; the last has none
};

// Says where the letters of a text go. Each UTF-16 unit, also of a tag, has a character record and a quad;
// one more of both stands for the end. A quad is the glyph's own box, clockwise from the top left; what has
// none gets a point halfway up its line. The room of a <quad> tag belongs to its "<".
class TextGenerator final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    bool Populate(std::u16string_view text, const TextGenerationSettings& settings); // false without a font

    // At the font size, best fit or not; the width without wrapping.
    static float GetPreferredWidth(std::u16string_view text, TextGenerationSettings settings);
    static float GetPreferredHeight(std::u16string_view text, const TextGenerationSettings& settings);

    std::vector<UICharInfo> characters;
    std::vector<UILineInfo> lines;
    std::vector<UIVertex> verts;
    Rect rectExtents;
    int fontSizeUsedForBestFit = 0;
    int textureVersion = 0; // of the font, when the glyphs were placed

private:
    void place(const MeasuredText& text, const TextGenerationSettings& settings);
};

} // namespace OmbraEngine
