#pragma once

#include "ui/text/TextCaches.h"

namespace OmbraEngineEx {

// Lays out the texts of widgets. It wraps and fits them itself, which gives the internal string, and shares
// the results with all other generators. Its records count positions in that string; the caller's are
// "plain". In legacy mode the engine's generator does it all, on the text as it is.
class TextGeneratorEx final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    using Settings = OmbraEngine::TextGenerationSettings;

    explicit TextGeneratorEx(bool isLegacy = false, bool usesCaches = true);
    TextGeneratorEx(const TextGeneratorEx&) = delete;
    TextGeneratorEx& operator=(const TextGeneratorEx&) = delete;
    ~TextGeneratorEx() override { Invalidate(); }

    // A font size of 0 is the font's own. Without a font the answers are false and 0.
    bool Populate(std::u16string_view text, Settings settings);           // no work for what it shows already
    float GetPreferredWidth(std::u16string_view text, Settings settings); // both in pixels
    float GetPreferredHeight(std::u16string_view text, Settings settings);
    void Invalidate(); // it is empty again, and holds nothing

    // What it shows. The lists last until that changes.
    std::span<const OmbraEngine::UICharInfo> characters() const { return result().characters; }
    std::span<const OmbraEngine::UILineInfo> lines() const { return result().lines; }
    std::span<const OmbraEngine::UIVertex> verts() const { return result().verts; }
    int characterCount() const { return static_cast<int>(characters().size()); }
    int characterCountVisible() const { return std::max(characterCount() - 1, 0); } // without the end
    int lineCount() const { return static_cast<int>(lines().size()); }
    int vertexCount() const { return static_cast<int>(verts().size()); }
    OmbraEngine::Rect rectExtents() const { return result().rectExtents; }
    float scaleFactor() const { return m_last.settings.scaleFactor; } // the canvas may have another by now
    int fontSizeUsedForBestFit() const { return result().fontSizeUsedForBestFit; }

    std::u16string_view LastInternalString() const;
    int PlainCharPosToInternal(int position) const;
    int PlainCharPosFromInternal(int position) const;
    RichTextHelper::Markup markupOf(const Settings& settings) const; // how it reads a text

    // Where the placeholder of that number stands, and what stands so many steps from it, soft breaks not
    // counted. -1 when there is no such placeholder; an offset may lead out of the text.
    static int GetDummyCharPos(std::u16string_view text, int index);
    static int GetDummyCharPosWithOffset(std::u16string_view text, int index, int offset);

    // For scripts that use a font's texture themselves: it has changed unless it was marked since.
    static void AddNotifyFontTextureChangeFont(const OmbraEngine::Font& font);
    static bool IsFontTextureChanged(const OmbraEngine::Font& font);

private:
    using Key = TextCaches::Key;
    using Wrapped = std::shared_ptr<const OmbraEngine::WrappedText>;

    const OmbraEngine::TextGenerator& result() const;
    PopulatedResult layOut(const Key& key) const;
    TextCaches::Layouts::Handle sharedLayout(const Key& key) const;
    Wrapped WrapAndBestFitText(std::u16string_view text, Settings& settings) const;
    Wrapped wrapAt(int fitSize, std::u16string_view text, const Settings& settings) const;
    float preferredSize(const Key& key, bool isWidth) const;

    bool m_isLegacy, m_usesCaches;
    Key m_last;
    PopulatedResult m_shown;
    TextCaches::Layouts::Handle m_entry; // counted, so that others find it as long as it is shown
};

} // namespace OmbraEngineEx
