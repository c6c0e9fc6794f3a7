/*
 * Holds a picture as a list of levels, the full size first, and guards access to it by scripts.
 * New pictures come in through setImage(), which fits the pixels to the format and rebuilds the
 * lower levels. Writes to single pixels or blocks fit the format too, but leave the other levels
 * stale until Apply(). The inherited image() skips the readable check, so drawing goes on after
 * scripts have lost access.
 */
#include "engine/graphics/Texture2D.h"

#include "engine/graphics/Graphics.h"
#include "util/Numbers.h"
#include "util/image/Atlas.h"
#include "util/image/ImageCodec.h"
#include "util/object/Field.h"

#include <fmt/format.h>

// Has to stand before fields(), since a specialisation must be declared ahead of its first use.
template <>
struct StoredForm<ImageCodec::Decoded> : StoredContent<ImageCodec::Decoded, ImageCodec::decode> {};

namespace OmbraEngine {

constinit TypeInfo Texture2D::Type{describe<Texture2D, Texture>("OmbraEngine.Texture2D")};

std::span<const Field> Texture2D::fields() {
    static constexpr Field all[]{
        // Both setters end in averageLevels(), so the levels come out right whichever of the two
        // runs last.
        stored<&Texture2D::setPicture>("picture"),
        stored<&Texture2D::setHasMipMap>("mipmap"),
        stored<&Texture2D::m_readable>("readable"),
    };
    return all;
}

namespace {

Texture2D* builtIn(Ref<Texture2D>& kept, const char* name, Color32 color) {
    if (!kept) {
        kept = make<Texture2D>(ColorImage(4, 4, color));
        kept->setName(name);
    }
    return kept.get();
}

void checkBlock(const ColorImage& level, PixelRect block) {
    // A block that sticks out is changed by the cut: on a level 4 wide, x 3 with width 2 would
    // lose a column, so it throws.
    if (block.within(level.width, level.height) != block)
        throw ArgumentException(
            fmt::format("the block of {} x {} at ({}, {}) is not inside the level of {} x {}", block.width,
                        block.height, block.x, block.y, level.width, level.height));
}

void checkEnough(std::size_t colors, int width, int height) {
    if (colors < static_cast<std::size_t>(width * height))
        throw ArgumentException(
            fmt::format("{} colours are too few for {} x {} pixels", colors, width, height));
}

// Rounds down, so -0.5 becomes -1, and the clamp keeps huge values within an int.
int wholePixels(float value) { return toInteger<int>(std::clamp(std::floor(value), -1e9f, 1e9f)); }

} // namespace

Texture2D::Texture2D(int width, int height, TextureFormat format, bool mipmap)
    : Texture2D(ColorImage(width, height), format, mipmap) {}

// The flag is set before the body runs, because setImage() reads it when it builds the levels.
Texture2D::Texture2D(ColorImage picture, TextureFormat format, bool mipmap) : m_hasMipMap(mipmap) {
    setImage(std::move(picture), format);
}

Texture2D* Texture2D::blackTexture() { return builtIn(Graphics::current().m_black, "Black", {0, 0, 0, 255}); }

Texture2D* Texture2D::whiteTexture() {
    return builtIn(Graphics::current().m_white, "White", {255, 255, 255, 255});
}

void Texture2D::die() {
    // One empty level stays, as width(), height() and image() take the front of the list without a
    // check.
    m_levels = std::vector<ColorImage>(1);
    Texture::die();
}

// ---- The whole picture

void Texture2D::setImage(ColorImage picture, TextureFormat format) {
    checkAlive();
    m_format = format;
    // Tries the format on a transparent colour first: Alpha8 and RGB24 change it, so their pixels
    // need converting, while the other formats skip the loop. m_format must be set by now, since
    // inFormat() goes by it.
    if (inFormat({}) != Color32{})
        for (Color32& pixel : picture.pixels) pixel = inFormat(pixel);
    m_levels.front() = std::move(picture);
    averageLevels();
}

void Texture2D::setPicture(ImageCodec::Decoded picture) {
    setImage(std::move(picture.image), picture.hasAlpha ? TextureFormat::RGBA32 : TextureFormat::RGB24);
}

void Texture2D::load(std::span<const std::uint8_t> file, bool readable) {
    setPicture(ImageCodec::decode(file));
    // Set last, so a file that fails to decode leaves the flag alone. Nothing here asks for a
    // readable texture, so load() also works on one that no longer is.
    m_readable = readable;
}

void Texture2D::setHasMipMap(bool hasMipMap) {
    m_hasMipMap = hasMipMap;
    averageLevels();
}

void Texture2D::averageLevels() {
    m_levels.resize(1);
    // Sides halve, rounding down but never below 1: 8 x 2 is followed by 4 x 1, 2 x 1 and 1 x 1.
    // An empty picture gets no further levels.
    while (m_hasMipMap && m_levels.back().pixels.size() > 1) {
        const ColorImage& above = m_levels.back();
        ColorImage half(std::max(1, above.width / 2), std::max(1, above.height / 2));
        scale(above, half);
        // This may move the levels in memory, so "above" must not be used after it.
        m_levels.push_back(std::move(half));
    }
}

void Texture2D::Apply(bool updateMipmaps, bool makeNoLongerReadable) {
    checkReadable();
    // Rebuilds from level 0, which overwrites what SetPixels() put into lower levels; pass false
    // to keep that.
    if (updateMipmaps) averageLevels();
    m_readable = !makeNoLongerReadable;
}

bool Texture2D::Resize(int width, int height) { return Resize(width, height, m_format, m_hasMipMap); }

bool Texture2D::Resize(int width, int height, TextureFormat format, bool hasMipMap) {
    checkReadable();
    // Made before any member changes, so if this throws the texture is still as it was.
    ColorImage blank(width, height);
    m_hasMipMap = hasMipMap;
    setImage(std::move(blank), format);
    return true;
}

// ---- Pixels

void Texture2D::checkReadable() const {
    checkAlive();
    if (!m_readable) throw InvalidOperationException(ToString() + " is no longer readable");
}

Color32 Texture2D::inFormat(Color32 color) const {
    if (m_format == TextureFormat::Alpha8) return {255, 255, 255, color.a};
    if (m_format == TextureFormat::RGB24) color.a = 255;
    return color;
}

const ColorImage& Texture2D::level(int miplevel) const {
    checkReadable();
    if (miplevel < 0 || miplevel >= mipmapCount())
        throw ArgumentOutOfRangeException(
            "miplevel", fmt::format("there is no level {} among {}", miplevel, mipmapCount()));
    return m_levels[static_cast<std::size_t>(miplevel)];
}

// Shares the checks of level(). The cast is sound because this method is not const, so neither are
// the levels.
ColorImage& Texture2D::writableLevel(int miplevel) { return const_cast<ColorImage&>(level(miplevel)); }

Color Texture2D::GetPixel(int x, int y) const {
    checkReadable();
    return texel(x, y);
}

Color Texture2D::GetPixelBilinear(float u, float v) const {
    // bilinear() reads image(), which has no check of its own.
    checkReadable();
    return bilinear({u, v});
}

void Texture2D::SetPixel(int x, int y, Color color) {
    ColorImage& to = writableLevel(0);
    if (x >= 0 && x < to.width && y >= 0 && y < to.height) to.at(x, y) = inFormat(color.toColor32());
}

std::vector<Color> Texture2D::GetPixels(int x, int y, int blockWidth, int blockHeight, int miplevel) const {
    const ColorImage& from = level(miplevel);
    checkBlock(from, {x, y, blockWidth, blockHeight});
    std::vector<Color> colors;
    colors.reserve(static_cast<std::size_t>(blockWidth * blockHeight));
    // Row by row from the bottom: in a block 3 wide, colour 4 is the second pixel of the second
    // row. SetPixels() expects the same order.
    for (int row = y; row < y + blockHeight; ++row)
        for (int column = x; column < x + blockWidth; ++column)
            colors.push_back(from.at(column, row).toColor());
    return colors;
}

void Texture2D::SetPixels(int x, int y, int blockWidth, int blockHeight, const std::vector<Color>& colors,
                          int miplevel) {
    ColorImage& to = writableLevel(miplevel);
    checkBlock(to, {x, y, blockWidth, blockHeight});
    // Both checks precede the first write, so a refused call changes no pixel and "next" can't run
    // past the end.
    checkEnough(colors.size(), blockWidth, blockHeight);
    auto next = colors.begin();
    for (int row = y; row < y + blockHeight; ++row)
        for (int column = x; column < x + blockWidth; ++column)
            to.at(column, row) = inFormat((next++)->toColor32());
}

void Texture2D::SetPixels32(std::span<const Color32> colors, int miplevel) {
    ColorImage& to = writableLevel(miplevel);
    checkEnough(colors.size(), to.width, to.height);
    // Surplus colours are cut off here; taking first() of too short a span would be undefined,
    // which checkEnough() rules out.
    std::ranges::transform(colors.first(to.pixels.size()), to.pixels.begin(),
                           [this](Color32 color) { return inFormat(color); });
}

void Texture2D::ReadPixels(Rect source, int destX, int destY, bool recalculateMipMaps) {
    ColorImage& to = writableLevel(0);
    const PixelRect part{wholePixels(source.x), wholePixels(source.y), wholePixels(source.width),
                         wholePixels(source.height)};
    copyPixels(Graphics::current().activeSurface().read(), part, to, destX, destY);
    // The surface's pixels arrive with all four channels and must be fitted to the format. Pixels
    // in this range that the copy left alone already fit, and fitting them again changes nothing.
    const PixelRect written = PixelRect{destX, destY, part.width, part.height}.within(to.width, to.height);
    for (int y = written.y; y < written.y + written.height; ++y)
        for (int x = written.x; x < written.x + written.width; ++x) to.at(x, y) = inFormat(to.at(x, y));
    if (recalculateMipMaps) averageLevels();
}

std::vector<Rect> Texture2D::PackTextures(const std::vector<Texture2D*>& textures, int padding,
                                          int maximumAtlasSize, bool makeNoLongerReadable) {
    checkReadable();
    static const ColorImage nothing;
    std::vector<const ColorImage*> pictures;
    for (const Texture2D* texture : textures)
        pictures.push_back(isNull(texture) ? &nothing : &texture->level());
    Atlas atlas = Atlas::of(pictures, padding, maximumAtlasSize);
    setImage(std::move(atlas.image), TextureFormat::RGBA32);
    m_readable = !makeNoLongerReadable;

    const auto share = [](int part, int whole) {
        return static_cast<float>(part) / static_cast<float>(whole);
    };
    std::vector<Rect> places;
    // width() and height() are the atlas's by now: a place 64 wide in an atlas of 256 gets 0.25.
    for (const PixelRect& place : atlas.places)
        places.push_back({share(place.x, width()), share(place.y, height()), share(place.width, width()),
                          share(place.height, height())});
    return places;
}

} // namespace OmbraEngine
