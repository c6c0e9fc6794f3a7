/*
 * Places a text in its rectangle and writes the character records, line records and vertices for
 * it. Populate parses the text once, measures it at the chosen size, drops lines that don't fit,
 * requests the glyphs and then hands over to the placing. That order matters, since the texture
 * coordinates are read while placing and the requests can still move them. The preferred sizes
 * stop after the measuring and touch no generator.
 */
#include "engine/text/TextGenerator.h"

#include "engine/text/MeasuredText.h"

namespace OmbraEngine {

using RichTextHelper::Markup;
using RichTextHelper::Span;

constinit TypeInfo TextGenerator::Type{describe<TextGenerator, Object>("OmbraEngine.TextGenerator")};

namespace {

std::vector<Span> spansOf(std::u16string_view text, const TextGenerationSettings& settings) {
    return ParseRichText(text, settings.richText ? Markup::Escaped : Markup::None, settings.fontStyle);
}

MeasuredText atFontSize(std::u16string_view text, const TextGenerationSettings& settings) {
    return {spansOf(text, settings), text.size(), settings, settings.fontSize};
}

// The upper edge gets the larger v, so texture places run upward like those of the box. A box
// without size gives four equal corners, which keeps the count at four vertices a quad.
void addQuad(std::vector<UIVertex>& verts, Rect box, Color32 color, Rect uv = {}) {
    verts.push_back({{box.xMin(), box.yMax(), 0}, color, {uv.xMin(), uv.yMax()}});
    verts.push_back({{box.xMax(), box.yMax(), 0}, color, uv.max()});
    verts.push_back({{box.xMax(), box.yMin(), 0}, color, {uv.xMax(), uv.yMin()}});
    verts.push_back({{box.xMin(), box.yMin(), 0}, color, uv.min()});
}

// The cursor is at the top of the line.
void addQuadOf(std::vector<UIVertex>& verts, const MeasuredText::Cell& cell, const MeasuredText::Line& line,
               Vector2 cursor, Font& font) {
    // The pen is on the base line: with the top of the line at 100 and an ascent of 16 it is at
    // 84.
    const Vector2 pen{cursor.x, cursor.y - float(line.ascent)};
    // A quad stands on the base line and shows its whole texture.
    if (cell.kind == cell.Quad)
        return addQuad(verts, {pen.x, pen.y, float(cell.width), float(cell.size)}, cell.color, {0, 0, 1, 1});
    const GlyphAtlas::Entry glyph =
        cell.kind == cell.Glyph ? font.glyph(cell.character, cell.size) : GlyphAtlas::Entry();
    // Tags and blank glyphs both end up here. With the top at 100 and a height of 20 the point is
    // at 90.
    if (glyph.width == 0) return addQuad(verts, {cursor.x, cursor.y - float(line.height) / 2}, cell.color);
    const Rect box{pen.x + float(glyph.left), pen.y + float(glyph.bottom), float(glyph.width),
                   float(glyph.height)};
    addQuad(verts, box, cell.color, glyph.uv);
}

} // namespace

float TextGenerator::GetPreferredWidth(std::u16string_view text, TextGenerationSettings settings) {
    // The settings came by value, so the caller's own still wrap.
    settings.horizontalOverflow = HorizontalWrapMode::Overflow;
    return settings.font ? atFontSize(text, settings).width() : 0;
}

float TextGenerator::GetPreferredHeight(std::u16string_view text, const TextGenerationSettings& settings) {
    return settings.font ? atFontSize(text, settings).height() : 0;
}

bool TextGenerator::Populate(std::u16string_view text, const TextGenerationSettings& settings) {
    *this = TextGenerator();
    // The old result is already cleared here, so without a font the generator is left empty.
    if (!settings.font) return false;
    const std::vector<Span> spans = spansOf(text, settings);
    // The spans don't depend on the size and are shared by all tries. The cells and lines are
    // built afresh for each.
    const auto measuredAt = [&](int size) { return MeasuredText(spans, text.size(), settings, size); };
    fontSizeUsedForBestFit = settings.resizeTextForBestFit
                                 ? settings.bestFit([&](int size) { return measuredAt(size).height(); })
                                 : settings.fontSize;

    MeasuredText measured = measuredAt(fontSizeUsedForBestFit);
    if (settings.verticalOverflow == VerticalWrapMode::Truncate && !settings.generateOutOfBounds)
        measured.truncate(settings.generationExtents.y * settings.scaleFactor);

    // These have to be the sizes of the measuring above, so that the glyphs requested are those
    // that the placing looks up.
    const TextSizes sizes = settings.sizesAt(fontSizeUsedForBestFit);
    for (const Span& span : spans) // all before any is placed: a request may move the others
        if (span.kind == Span::Text) settings.font->request(span.text, sizes.pixelsOf(span), span.style);
    place(measured, settings);
    return true;
}

void TextGenerator::place(const MeasuredText& text, const TextGenerationSettings& settings) {
    Font& font = *settings.font;
    const Vector2 size = settings.generationExtents * settings.scaleFactor;
    // Puts the pivot at the origin: a room of 200 by 100 with its pivot in the middle begins at
    // -100, -50.
    const Rect room{-settings.pivot.x * size.x, -settings.pivot.y * size.y, size.x, size.y};
    const Vector2 share = shareBefore(settings.textAnchor);
    // The share is the part of the free space that goes before the text: 80 wide in that room at a
    // share of 0.5 leaves 60 on the left and starts at -40.
    const auto leftOf = [&](float width) { return room.x + (room.width - width) * share.x; };
    // The same from the top down, as y points up: a text 40 high in a room of 100 that ends at 50
    // has its top at 20.
    const float top = room.yMax() - (room.height - text.height()) * share.y;

    characters.reserve(text.cells.size() + 1);
    verts.reserve(4 * characters.capacity());
    // Lives outside the loop, because the end record needs it. If truncating left no line, it
    // stays where an empty one would start.
    Vector2 cursor{leftOf(0), top};
    for (const MeasuredText::Line& line : text.lines) {
        // Trailing spaces don't count for the alignment, so they hang over the edge when the text
        // is on the right.
        cursor = {leftOf(line.width - line.trailingSpaces), top - line.depth};
        const float leading =
            &line == &text.lines.back() ? 0 : float(line.height) * (settings.lineSpacing - 1);
        lines.push_back({int(line.begin), line.height, cursor.y, leading});
        for (std::size_t i = line.begin; i < line.end; ++i) {
            characters.push_back({cursor, float(text.cells[i].width)});
            addQuadOf(verts, text.cells[i], line, cursor, font);
            cursor.x += float(text.cells[i].width);
        }
    }
    // The end record is where the last line stopped, with no width, and its quad is a point there.
    characters.push_back({cursor});
    addQuad(verts, {cursor.x, cursor.y}, {});

    rectExtents = settings.updateBounds
                      ? Rect{leftOf(text.width()), top - text.height(), text.width(), text.height()}
                      : room;
    // Read after the glyphs were looked up, so that it goes with the texture coordinates in verts.
    textureVersion = font.textureVersion();
}

} // namespace OmbraEngine
