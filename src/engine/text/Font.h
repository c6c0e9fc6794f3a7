#pragma once

#include "engine/EngineObject.h"
#include "engine/text/GlyphAtlas.h"
#include "util/Signal.h"
#include "util/text/GlyphMetrics.h"

#include <unordered_map>

namespace OmbraEngine {

class Material;
class Texture2D;

// A typeface, and a texture on which the glyphs that are shown have their places. It stays blank until it is
// painted. Bold adds a pixel to each advance, italic nothing. A dynamic font has every size, and takes what
// it lacks from the fallback; any other has its own size only.
class Font final : public EngineObject, public GlyphMetrics {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    static constexpr int maxPixelSize = 1000; // larger glyphs are measured as at this

    explicit Font(std::shared_ptr<Typeface> face = Typeface::standard(), int fontSize = 16,
                  bool dynamic = true);
    Font(const Font&) = delete;
    Font& operator=(const Font&);
    ~Font() override;

    static void addBuiltIn(); // "Arial" becomes a resource of the running engine

    int fontSize() const { return m_fontSize; }
    bool dynamic() const { return m_dynamic; }
    bool HasCharacter(char32_t character) const; // never a control character
    Material* material();                        // its main texture is the font's
    void paintTexture();                         // shows the glyphs that have places now

    // Gives these a place. That may move all others, and take it from those that this frame hasn't asked for.
    void request(std::u16string_view text, int size, FontStyle style) override;
    int advance(char32_t character, int size, FontStyle style) override;
    int lineHeight(int size) override { return m_face->lineHeight(measuredAt(size)); }
    int ascent(int size) const { return m_face->ascent(measuredAt(size)); }
    const GlyphAtlas::Entry& glyph(char32_t character, int size) { return entry(character, size); }

    // When glyphs have moved the version rises first, so that no listener takes an old layout for good.
    int textureVersion() const { return m_textureVersion; }
    Signal<> textureRebuilt;

protected:
    void die() override;

private:
    int measuredAt(int size) const;
    const Typeface& faceOf(char32_t character) const;
    Typeface::Glyph measure(char32_t character, int size) const;
    GlyphAtlas::Entry& entry(char32_t character, int size);
    void rebuildTexture(int frame);
    void sizeTexture();

    std::shared_ptr<Typeface> m_face;
    int m_fontSize;
    bool m_dynamic;

    std::unordered_map<std::uint64_t, GlyphAtlas::Entry> m_glyphs; // by size and character
    GlyphAtlas m_atlas;
    int m_textureVersion = 0, m_rebuiltIn = -1;
    Ref<Texture2D> m_texture;
    Ref<Material> m_material;
};

} // namespace OmbraEngine
