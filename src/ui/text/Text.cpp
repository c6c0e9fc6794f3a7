/*
 * Turns a string and its font data into a mesh of letter quads, and into the sizes that a layout
 * asks for. Two generators are made on first use: one lays out for drawing, the other only
 * measures, so that a question about size leaves the drawn layout alone. Setters just mark
 * vertices or layout dirty, and populateMesh does the work later. While enabled, the text listens
 * to its font, because a rebuilt texture makes the texture coordinates of a finished layout
 * useless.
 */
#include "ui/text/Text.h"

#include "engine/SceneNode.h"
#include "engine/graphics/Material.h"
#include "ui/graphics/VertexHelper.h"
#include "ui/text/DisableTextGeneratorExFontCache.h"
#include "ui/text/Ellipsis.h"
#include "util/Restore.h"
#include "util/Utf8.h"
#include "util/object/Field.h"
#include "util/object/Message.h"
#include "util/text/LineBreaker.h"

namespace OmbraEngine::UI {

using OmbraEngineEx::TextGeneratorEx;

constexpr Message textMessages[]{
    message<&Text::setText>("set_text"),
    message<&Text::setFontSize>("set_fontSize"),
};
constinit TypeInfo Text::Type{describe<Text, MaskableGraphic>("OmbraEngine.UI.Text", textMessages)};
constinit TypeInfo LegacyTextGenerator::Type{
    describe<LegacyTextGenerator, ScriptBehaviour>("LegacyTextGenerator")};

std::span<const Field> Text::fields() {
    static constexpr Field all[]{
        stored<&Text::m_data>("m_FontData"),
        stored<&Text::m_text>("m_Text"),
    };
    return all;
}

void Text::setText(std::string_view text) {
    if (m_text == text) return;
    m_text = text;
    const bool isEmptied = text.empty();
    SetVerticesDirty();
    if (!isEmptied) SetLayoutDirty();
}

// ---- Its font

void Text::setFont(Font* font) {
    if (isNull(font)) font = nullptr;
    if (font == this->font()) return;
    m_data.font = font;
    // A disabled text follows no font; OnEnable takes that up with whichever font is set by then.
    if (isActiveAndEnabled()) track(font);
    SetAllDirty();
}

// There is room for one listener id, so the old font is left before the new one is joined. The
// listener captures this object, which is why OnDisable calls here with null.
void Text::track(Font* font) {
    if (Font* old = m_state.tracked.get()) old->textureRebuilt.remove(m_state.onRebuilt);
    m_state.tracked = font;
    if (font) m_state.onRebuilt = font->textureRebuilt.add([this] { FontTextureChanged(); });
}

void Text::FontTextureChanged() {
    // Populating can itself make the font rebuild its texture, and the signal then arrives in the
    // middle of populateMesh. Invalidating now would take away the layout that is being built or
    // read.
    if (m_state.isBuildingMesh) return;
    forgetLayout();
    if (!isActiveAndEnabled()) return;
    if (CanvasUpdateRegistry::instance().isRebuilding())
        UpdateGeometry(); // or it would show the wrong letters for a frame
    else
        SetAllDirty();
}

Texture* Text::mainTexture() const {
    // The letters lie in the font's texture, so that one goes before the texture of the text's own
    // material.
    Texture* texture = font() ? font()->material()->mainTexture() : nullptr;
    if (texture) return texture;
    return m_material ? m_material->mainTexture() : MaskableGraphic::mainTexture();
}

void Text::OnEnable() {
    track(font());
    // Rebuilds of the font's texture went unheard while the text was disabled, so an old layout
    // can't be relied on.
    forgetLayout();
    MaskableGraphic::OnEnable();
}

void Text::OnDisable() {
    track(nullptr);
    MaskableGraphic::OnDisable();
}

void Text::sayFarewell() {
    MaskableGraphic::sayFarewell();
    forgetLayout(); // a script may hold the generator
    m_data.font = nullptr;
}

// ---- Laying out

// It makes no generator for that: until the first mesh, a script may still choose its kind.
void Text::forgetLayout() {
    if (m_state.drawing) m_state.drawing->Invalidate();
}

void Text::onCanvasChanged() {
    MaskableGraphic::onCanvasChanged();
    if (!isActiveAndEnabled() || !canvas()) return;
    // Compared with the scale of the last layout, so a canvas change that keeps the scale costs
    // nothing.
    if (!m_state.drawing || m_state.drawing->scaleFactor() != pixelsPerUnit()) onCanvasScaleChanged();
}

// Letters are whole pixels wide, so at another scale the text needs other room, and may break elsewhere.
void Text::onCanvasScaleChanged() {
    SetVerticesDirty();
    SetLayoutDirty();
}

bool Text::IsLegacyTextGenerator() const { return sceneNode()->GetComponent<LegacyTextGenerator>(); }

Ref<TextGeneratorEx> Text::newGenerator() const {
    return make<TextGeneratorEx>(IsLegacyTextGenerator(),
                                 !OmbraEngineEx::DisableTextGeneratorExFontCache::IsDisabled(font()));
}

TextGeneratorEx* Text::cachedTextGenerator() {
    // This first call settles the kind: a LegacyTextGenerator or another font that comes later
    // doesn't alter a generator that exists already.
    if (!m_state.drawing) m_state.drawing = newGenerator();
    return m_state.drawing.get();
}

TextGeneratorEx* Text::cachedTextGeneratorForLayout() {
    if (!m_state.measuring) m_state.measuring = newGenerator();
    return m_state.measuring.get();
}

TextGenerationSettings Text::GetGenerationSettings(Vector2 extents) const {
    return m_data.generationSettings(canvas(), color(), extents, rectTransform()->pivot());
}

Vector2 Text::GetTextAnchorPivot(TextAnchor anchor) {
    if (anchor < TextAnchor::UpperLeft || anchor > TextAnchor::LowerRight) return {};
    // The share counts from the top and a pivot from the bottom, hence the flip: a share of {0, 0}
    // becomes the pivot {0, 1}.
    return {shareBefore(anchor).x, 1 - shareBefore(anchor).y};
}

float Text::preferredWidth() {
    // No extents are needed, since a width is measured without wrapping. The answer is in pixels:
    // 300 at a scale factor of 2 are 150 units.
    const TextGenerationSettings settings = GetGenerationSettings({});
    return cachedTextGeneratorForLayout()->GetPreferredWidth(utf8::toUtf16(m_text), settings) /
           settings.scaleFactor;
}

float Text::preferredHeight() {
    // The height depends on where lines break, so the present width goes in. The height of 0 keeps
    // the generator from searching for a best fit.
    const TextGenerationSettings settings = GetGenerationSettings({GetPixelAdjustedRect().width, 0});
    return cachedTextGeneratorForLayout()->GetPreferredHeight(utf8::toUtf16(m_text), settings) /
           settings.scaleFactor;
}

std::u16string Text::populateMesh(VertexHelper& mesh) {
    // Set until the method returns, also by the early way out, so that FontTextureChanged holds
    // still meanwhile.
    const Restore building(m_state.isBuildingMesh, true);
    const TextGenerationSettings settings = GetGenerationSettings(rectTransform()->size());
    const std::u16string source = utf8::toUtf16(text());
    TextGeneratorEx& generator = *cachedTextGenerator();
    generator.Populate(source, settings);
    if (ellipsisIfNeeded() && settings.wraps()) endWithEllipsis(generator, source, settings);

    mesh.Clear();
    std::u16string drawn;
    // Without a font Populate has emptied the generator, so this is where such a text ends, with a
    // cleared mesh.
    if (generator.characterCountVisible() == 0) return drawn;
    const float unitsPerPixel = 1 / settings.scaleFactor;
    const Vector3 first = generator.verts().front().position * unitsPerPixel;
    // Only the first vertex is aligned to pixels, and all others move by the same amount, which
    // keeps the letter spacing. If 10.3 becomes 10, everything shifts by -0.3.
    const Vector2 rounding = PixelAdjustPoint({first.x, first.y}) - Vector2{first.x, first.y};
    for (int i = 0; i < generator.characterCountVisible(); ++i) {
        // Characters, internal string and vertices run in parallel, four vertices to a character:
        // character 5 has 20 to 23.
        const auto quad = generator.verts().subspan(4 * i).first<4>();
        const char16_t unit = generator.LastInternalString()[i];
        // No width and no extent in the texture means that there is nothing to draw. A placeholder
        // is kept all the same, so that a caller can find its quad: each unit added to the result
        // goes with one quad added to the mesh.
        const bool isEmpty = generator.characters()[i].charWidth <= 0 && quad[0].uv0.x == quad[2].uv0.x;
        if (isEmpty && unit != DummyChar) continue;
        mesh.AddUIVertexQuad(quad, unitsPerPixel);
        drawn += unit;
    }
    for (Vector3& position : mesh.GetPositions()) position += Vector3{rounding.x, rounding.y, 0};
    return drawn;
}

} // namespace OmbraEngine::UI
