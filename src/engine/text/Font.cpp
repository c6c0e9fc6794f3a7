/*
 * Measures characters and gives the glyphs of shown texts their places on one texture. entry
 * caches each glyph by size and character; request marks those of a text with the frame and asks
 * the atlas for places. If one finds no room, rebuildTexture takes back all places, packs the
 * glyphs of this frame, raises the version and tells the listeners. Pixels are drawn only in
 * paintTexture, so a new place stays blank until that is called.
 */
#include "engine/text/Font.h"

#include "engine/Engine.h"
#include "engine/graphics/BuiltInAssets.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Texture2D.h"
#include "util/object/Field.h"
#include "util/text/Utf16.h"

namespace OmbraEngine {

constinit TypeInfo Font::Type{describe<Font, EngineObject>("OmbraEngine.Font")};

std::span<const Field> Font::fields() {
    static constexpr Field all[]{
        stored<&Font::m_face>("file"),
        stored<&Font::m_fontSize>("fontSize"),
        stored<&Font::m_dynamic>("dynamic"),
    };
    return all;
}

namespace {

constexpr int spacesInTab = 4;

bool isControl(char32_t character) { return character < 0x20 || (character >= 0x7F && character < 0xA0); }

// Joiners, marks of direction, variation selectors and the like.
bool isIgnorable(char32_t character) {
    constexpr std::pair<char32_t, char32_t> ranges[]{
        {0xAD, 0xAD},     {0x34F, 0x34F},   {0x61C, 0x61C},   {0x180B, 0x180F}, {0x200B, 0x200F},
        {0x2028, 0x202E}, {0x2060, 0x206F}, {0xFE00, 0xFE0F}, {0xFEFF, 0xFEFF}, {0xE0000, 0xE0FFF}};
    return std::ranges::any_of(
        ranges, [=](auto range) { return character >= range.first && character <= range.second; });
}

} // namespace

Font::Font(std::shared_ptr<Typeface> face, int fontSize, bool dynamic)
    : m_face(std::move(face)), m_fontSize(fontSize), m_dynamic(dynamic) {}

Font& Font::operator=(const Font& other) { // a clone begins with an empty texture of its own
    EngineObject::operator=(other);
    m_face = other.m_face;
    m_fontSize = other.m_fontSize;
    m_dynamic = other.m_dynamic;
    return *this;
}

Font::~Font() = default;

void Font::addBuiltIn() {
    Engine::current().resources.add("Arial", [] { return make<Font>(); });
}

// ---- Measuring

int Font::measuredAt(int size) const { return std::clamp(m_dynamic ? size : m_fontSize, 0, maxPixelSize); }

const Typeface& Font::faceOf(char32_t character) const {
    // The fallback is taken only if it has the character. One that both lack stays with the font's
    // own face.
    const bool fallsBack = m_dynamic && !m_face->has(character) && Typeface::fallback().has(character);
    return fallsBack ? Typeface::fallback() : *m_face;
}

bool Font::HasCharacter(char32_t character) const {
    return !isControl(character) && faceOf(character).has(character);
}

Typeface::Glyph Font::measure(char32_t character, int size) const {
    // Must come before the next test, as a tab is a control character itself and would get no
    // advance. With a space of 5 pixels it is 20 wide.
    if (character == '\t') return {.advance = spacesInTab * m_face->glyph(' ', size).advance};
    if (isControl(character) || isIgnorable(character)) return {};
    return faceOf(character).glyph(character, size);
}

GlyphAtlas::Entry& Font::entry(char32_t character, int size) {
    // Done before the key is built, so that sizes that are measured alike share an entry: at 16
    // and not dynamic, requests for 12 and 40 both find the one for 16.
    size = measuredAt(size);
    // The size is in the upper 32 bits and the character in the lower, and paintTexture takes them
    // apart again. Later insertions don't move the values of an unordered_map, so a reference to
    // an entry may be handed out.
    const auto [found, isNew] = m_glyphs.try_emplace(std::uint64_t(size) << 32 | character);
    if (isNew) found->second = {measure(character, size)};
    return found->second;
}

int Font::advance(char32_t character, int size, FontStyle style) {
    const int plain = entry(character, size).advance;
    // What has no advance stays without one in bold, so joiners and the like don't push a text
    // apart.
    return plain > 0 && isBold(style) ? plain + 1 : plain;
}

// ---- The texture

Material* Font::material() {
    checkAlive();
    // Glyphs may have places before anybody asks for the material, so a new texture starts at the
    // side the atlas has by now.
    if (!m_texture) {
        m_texture = make<Texture2D>();
        m_texture->setName("Font Texture");
        sizeTexture();
        if (m_material) m_material->setMainTexture(m_texture.get());
    }
    if (!m_material) {
        m_material =
            make<Material>(enginePart<BuiltInAssets>().material(BuiltInAssets::Use::Text)->shader.get());
        m_material->setName("Font Material");
        m_material->setMainTexture(m_texture.get());
    }
    return m_material.get();
}

void Font::sizeTexture() {
    const int side = m_atlas.side();
    // An unchanged side keeps the picture. A new one begins with an empty image, to be painted
    // again.
    if (m_texture && m_texture->width() != side)
        m_texture->setImage(ColorImage(side, side), TextureFormat::Alpha8);
}

void Font::paintTexture() {
    // Called for the texture that it makes, which is filled below.
    material();
    const int side = m_atlas.side();
    // Begins with an empty image, so glyphs that have lost their places vanish.
    ColorImage image(side, side);
    for (const auto& [key, glyph] : m_glyphs) {
        if (glyph.uv.width == 0) continue;
        const char32_t character = char32_t(key);
        const Raster<std::uint8_t> picture = faceOf(character).picture(character, int(key >> 32));
        // Gives back the very pixel that the atlas chose. The side is a power of two, so dividing
        // by it and multiplying again loses nothing: 51 of 256 comes back as 51, and the cast cuts
        // nothing off.
        const int left = int(glyph.uv.x * float(side)), bottom = int(glyph.uv.y * float(side));
        for (int y = 0; y < picture.height; ++y)
            for (int x = 0; x < picture.width; ++x) image.at(left + x, bottom + y).a = picture.at(x, y);
    }
    m_texture->setImage(std::move(image), TextureFormat::Alpha8);
}

void Font::request(std::u16string_view text, int size, FontStyle) {
    const int frame = Engine::current().time.frameCount;
    bool allFit = true;
    for (std::size_t at = 0; at < text.size(); at = utf16::next(text, at)) {
        GlyphAtlas::Entry& glyph = entry(utf16::characterAt(text, at), size);
        // Marks glyphs that have a place already as well, since a rebuild keeps only those asked
        // for in its frame.
        glyph.askedIn = frame;
        // place stands on the right of &=, so the rest of the text is still tried after one glyph
        // has found no room.
        if (glyph.needsPlace()) allFit &= m_atlas.place(glyph);
    }
    // The largest texture is packed once a frame at most, or the texts would push each other out for ever.
    const bool isHopeless = m_atlas.side() == GlyphAtlas::maxSide && m_rebuiltIn == frame;
    if (!allFit && !isHopeless) rebuildTexture(frame);
}

void Font::rebuildTexture(int frame) {
    std::vector<GlyphAtlas::Entry*> asked;
    for (auto& [key, glyph] : m_glyphs) {
        // With its place gone, each glyph that has a size needs one again. Those not asked for in
        // this frame go without until a text requests them.
        glyph.uv = {};
        if (glyph.askedIn == frame && glyph.needsPlace()) asked.push_back(&glyph);
    }
    // The pointers lead into m_glyphs, which gets no new entries before this is done.
    m_atlas.pack(std::move(asked));
    sizeTexture();
    // Set before the listeners run, as one that requests text in turn would otherwise start
    // another rebuild at the largest side.
    m_rebuiltIn = frame;
    ++m_textureVersion;

    // A listener may drop the last reference to this font; this one keeps it until all have been
    // told.
    const Ref<Font> held(this);
    textureRebuilt.each([](auto& listener) { guarded("after a font's texture was rebuilt", listener); });
}

// The keys of the text caches hold its shell, which a text that is being laid out may still ask.
void Font::die() {
    EngineObject::die();
    textureRebuilt.clear();
    // The shell still needs a face, because measuring uses m_face without a check.
    m_face = Typeface::standard();
    m_glyphs = decltype(m_glyphs)(); // {} would keep the memory
    m_atlas = {};
    m_texture = nullptr;
    m_material = nullptr;
}

} // namespace OmbraEngine
