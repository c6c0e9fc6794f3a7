/*
 * Binds a widget's font settings to their stored names, limits the sizes after loading, and turns
 * the whole into settings for a text generator. Whether the font is dynamic decides how the size
 * takes effect. A dynamic font gets the sizes themselves and the scale of the canvas, while any
 * other gets sizes of 0 and has its size expressed through the scale factor alone.
 */
#include "ui/text/FontData.h"

#include "engine/ui/Canvas.h"
#include "util/object/Field.h"

namespace OmbraEngine::UI {

std::span<const Field> FontData::fields() {
    static constexpr Field all[]{
        stored<&FontData::font>("m_Font"),
        stored<&FontData::fontSize>("m_FontSize"),
        stored<&FontData::fontStyle>("m_FontStyle"),
        stored<&FontData::bestFit>("m_BestFit"),
        stored<&FontData::minSize>("m_MinSize"),
        stored<&FontData::maxSize>("m_MaxSize"),
        stored<&FontData::alignment>("m_Alignment"),
        stored<&FontData::alignByGeometry>("m_AlignByGeometry"),
        stored<&FontData::ellipsisIfNeeded>("m_EllipsisIfNeeded"),
        stored<&FontData::richText>("m_RichText"),
        stored<&FontData::horizontalOverflow>("m_HorizontalOverflow"),
        stored<&FontData::verticalOverflow>("m_VerticalOverflow"),
        stored<&FontData::lineSpacing>("m_LineSpacing"),
    };
    return all;
}

void FontData::OnAfterDeserialize() {
    constexpr int largest = 300;
    // The font size must be limited first, as it bounds the other two. A size of 400 with a
    // minimum of 350 and a maximum of 40 ends as 300 for all three.
    fontSize = std::clamp(fontSize, 0, largest);
    minSize = std::clamp(minSize, 0, fontSize);
    maxSize = std::clamp(maxSize, fontSize, largest);
}

float FontData::pixelsPerUnit(const Canvas* canvas) const {
    if (!canvas) return 1;
    if (!font || font->dynamic()) return canvas->scaleFactor();
    // A font made at 32 and used at 16 gives 2, so that 2 of its pixels fill one unit. If either
    // size is 0 the ratio would be useless or a division by zero, and 1 stands in.
    return font->fontSize() > 0 && fontSize > 0 ? float(font->fontSize()) / float(fontSize) : 1;
}

TextGenerationSettings FontData::generationSettings(const Canvas* canvas, Color color, Vector2 extents,
                                                    Vector2 pivot) const {
    const bool hasSizes = font && font->dynamic();
    return {
        .font = font,
        .color = color,
        .fontSize = hasSizes ? fontSize : 0,
        .lineSpacing = lineSpacing,
        .richText = richText,
        .scaleFactor = pixelsPerUnit(canvas),
        .fontStyle = fontStyle,
        .textAnchor = alignment,
        .alignByGeometry = alignByGeometry,
        .resizeTextForBestFit = bestFit,
        .resizeTextMinSize = hasSizes ? minSize : 0,
        .resizeTextMaxSize = hasSizes ? maxSize : 0,
        .verticalOverflow = verticalOverflow,
        .horizontalOverflow = horizontalOverflow,
        .generationExtents = extents,
        .pivot = pivot,
    };
}

} // namespace OmbraEngine::UI
