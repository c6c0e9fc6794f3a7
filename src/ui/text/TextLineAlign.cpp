/*
 * Turns the glyph boxes of a text's cached layout into a height for another rectangle. The line's
 * first usable glyph gives the middle in pixels, the scale factor converts it to layout units, and
 * only the target's y changes.
 */
#include "ui/text/TextLineAlign.h"

#include "util/object/Field.h"

namespace OmbraEngineEx {

using namespace OmbraEngine;

constinit TypeInfo TextLineAlign::Type{
    describe<TextLineAlign, ScriptBehaviour>("OmbraEngineEx.TextLineAlign")};

std::span<const Field> TextLineAlign::fields() {
    static constexpr Field all[]{
        stored<&TextLineAlign::m_alignTarget>("m_alignTarget"),
        stored<&TextLineAlign::m_referenceText>("m_referenceText"),
        stored<&TextLineAlign::m_alignOffset>("m_alignOffset"),
    };
    return all;
}

namespace {

// Of its first glyph that has a box, in pixels.
float middleOfLine(const TextGeneratorEx& layout, int line) {
    const int end =
        line + 1 < layout.lineCount() ? layout.lines()[line + 1].startCharIdx : layout.characterCount();
    float middle = 0;
    for (int i = layout.lines()[line].startCharIdx; i < end; ++i) {
        if (layout.characters()[i].charWidth <= 0) continue;
        const float top = layout.verts()[4 * i].position.y, bottom = layout.verts()[4 * i + 2].position.y;
        middle = (top + bottom) / 2;
        // A flat box doesn't end the search, but its height stands if no better glyph follows. A
        // line without any box gives 0.
        if (!approximately(top, bottom)) break;
    }
    return middle;
}

} // namespace

void TextLineAlign::AlignTextAtLine(int line) {
    if (!m_referenceText) return;
    const TextGeneratorEx& layout = *m_referenceText->cachedTextGenerator();
    if (line < 0 || line >= layout.lineCount()) return;
    RectTransform& target = *m_alignTarget;
    const float middle = middleOfLine(layout, line) / layout.scaleFactor();
    target.setAnchoredPosition(
        {target.anchoredPosition().x, m_alignOffset + middle + target.pivot().y * target.sizeDelta().y / 2});
}

} // namespace OmbraEngineEx
