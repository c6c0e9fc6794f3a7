#pragma once

#include "ui/graphics/MaskableGraphic.h"
#include "ui/layout/ILayout.h"
#include "ui/text/FontData.h"
#include "ui/text/TextGeneratorEx.h"

namespace OmbraEngine::UI {

// Shows a text in its rectangle, and asks a layout for the room that it needs. Without a font it shows
// nothing.
class Text : public MaskableGraphic, public ILayoutElement {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    virtual const std::string& text() const { return m_text; }
    virtual void setText(std::string_view text); // emptying it leaves the layout as it is
    Font* font() const { return m_data.font ? m_data.font.get() : nullptr; }
    void setFont(Font* font);

    int fontSize() const { return m_data.fontSize; }
    void setFontSize(int size) { setForLayout(m_data.fontSize, size); }
    FontStyle fontStyle() const { return m_data.fontStyle; }
    void setFontStyle(FontStyle style) { setForLayout(m_data.fontStyle, style); }
    float lineSpacing() const { return m_data.lineSpacing; }
    void setLineSpacing(float spacing) { setForLayout(m_data.lineSpacing, spacing); }
    bool supportRichText() const { return m_data.richText; }
    void setSupportRichText(bool supports) { setForLayout(m_data.richText, supports); }
    TextAnchor alignment() const { return m_data.alignment; }
    void setAlignment(TextAnchor alignment) { setForLayout(m_data.alignment, alignment); }
    bool alignByGeometry() const { return m_data.alignByGeometry; }
    void setAlignByGeometry(bool aligns) { setForVertices(m_data.alignByGeometry, aligns); }

    // What becomes of a text that doesn't fit.
    HorizontalWrapMode horizontalOverflow() const { return m_data.horizontalOverflow; }
    void setHorizontalOverflow(HorizontalWrapMode mode) { setForLayout(m_data.horizontalOverflow, mode); }
    VerticalWrapMode verticalOverflow() const { return m_data.verticalOverflow; }
    void setVerticalOverflow(VerticalWrapMode mode) { setForLayout(m_data.verticalOverflow, mode); }
    bool ellipsisIfNeeded() const { return m_data.ellipsisIfNeeded; }
    void setEllipsisIfNeeded(bool ends) { setForVertices(m_data.ellipsisIfNeeded, ends); }
    bool resizeTextForBestFit() const { return m_data.bestFit; }
    void setResizeTextForBestFit(bool resizes) { setForLayout(m_data.bestFit, resizes); }
    int resizeTextMinSize() const { return m_data.minSize; }
    void setResizeTextMinSize(int size) { setForLayout(m_data.minSize, size); }
    int resizeTextMaxSize() const { return m_data.maxSize; }
    void setResizeTextMaxSize(int size) { setForLayout(m_data.maxSize, size); }

    float preferredWidth() override;
    float preferredHeight() override; // at the width that it has
    float pixelsPerUnit() const { return m_data.pixelsPerUnit(canvas()); }
    TextGenerationSettings GetGenerationSettings(Vector2 extents) const;
    static Vector2 GetTextAnchorPivot(TextAnchor anchor);

    // The first has the layout of the last mesh, the second only measures. Never null.
    OmbraEngineEx::TextGeneratorEx* cachedTextGenerator();
    OmbraEngineEx::TextGeneratorEx* cachedTextGeneratorForLayout();

    // Of the kind that its node and its font ask for.
    Ref<OmbraEngineEx::TextGeneratorEx> newGenerator() const;
    bool IsLegacyTextGenerator() const;

    Texture* mainTexture() const override;
    void FontTextureChanged();

    void OnEnable() override;
    void OnDisable() override;
    void OnLoaded() override { m_data.OnAfterDeserialize(); }

protected:
    void OnPopulateMesh(VertexHelper& mesh) override { populateMesh(mesh); }

    // Gives the characters of the internal string that have a quad in the mesh, in its order. Tags and line
    // breaks have none; placeholders always do.
    std::u16string populateMesh(VertexHelper& mesh);

    void onCanvasChanged() override;
    void onCanvasScaleChanged() override;
    void sayFarewell() override;

private:
    template <class V> void setForLayout(V& member, V value) {
        if (std::exchange(member, value) == value) return;
        SetVerticesDirty();
        SetLayoutDirty();
    }
    void track(Font* font);
    void forgetLayout();

    FontData m_data;
    std::string m_text;

    struct State {
        Ref<OmbraEngineEx::TextGeneratorEx> drawing, measuring;
        Ref<Font> tracked;
        Signal<>::Id onRebuilt = 0;
        bool isBuildingMesh = false;
    };
    NotCopied<State> m_state;
};

// On the node of a text, it leaves wrapping and fitting to the engine's generator.
class LegacyTextGenerator final : public ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
};

} // namespace OmbraEngine::UI
