#pragma once

#include "engine/graphics/Texture.h"

namespace ImageCodec {
struct Decoded;
}

namespace OmbraEngine {

// Channels that a format lacks read 1. Any other code keeps all four.
enum class TextureFormat { Alpha8, RGB24, ARGB32, RGBA32 };

// A texture whose pixels are written and read one by one. Row 0 is the bottom one. With mip maps it has
// smaller and smaller levels, down to one pixel.
class Texture2D final : public Texture {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    Texture2D() = default;
    Texture2D(int width, int height, TextureFormat format = TextureFormat::RGBA32, bool mipmap = false);
    explicit Texture2D(ColorImage picture, TextureFormat format = TextureFormat::RGBA32, bool mipmap = false);

    static Texture2D* blackTexture();
    static Texture2D* whiteTexture();

    int width() const override { return m_levels.front().width; }
    int height() const override { return m_levels.front().height; }
    void setWidth(int width) override { Resize(width, height()); }
    void setHeight(int height) override { Resize(width(), height); }
    TextureFormat format() const { return m_format; }
    int mipmapCount() const { return static_cast<int>(m_levels.size()); }
    bool isReadable() const { return m_readable; }
    const ColorImage& image() const override { return m_levels.front(); }

    void setImage(ColorImage picture, TextureFormat format);      // takes its size; the lower levels follow
    void load(std::span<const std::uint8_t> file, bool readable); // the same from a PNG or a JPEG
    void Compress(bool /*highQuality*/) {}                        // pixels stay as they are

    // All from here on throws once the texture is no longer readable.

    void Apply(bool updateMipmaps = true, bool makeNoLongerReadable = false);
    bool Resize(int width, int height); // the pixels are lost
    bool Resize(int width, int height, TextureFormat format, bool hasMipMap);

    // Points outside follow the wrap mode, but none is written there.
    Color GetPixel(int x, int y) const;
    Color GetPixelBilinear(float u, float v) const;
    void SetPixel(int x, int y, Color color);

    std::vector<Color> GetPixels(int x, int y, int blockWidth, int blockHeight, int miplevel = 0) const;
    void SetPixels(int x, int y, int blockWidth, int blockHeight, const std::vector<Color>& colors,
                   int miplevel = 0);

    // A whole level.
    const ColorImage& level(int miplevel = 0) const;
    ColorImage& writableLevel(int miplevel); // its size must stay, and its pixels fit the format
    std::span<const Color32> GetPixels32(int miplevel = 0) const { return level(miplevel).pixels; }
    void SetPixels32(std::span<const Color32> colors, int miplevel = 0);

    // From the active target, else from the picture of the screen. What lies outside of it changes nothing.
    void ReadPixels(Rect source, int destX, int destY, bool recalculateMipMaps = true);

    // Becomes an atlas of these, all shrunk alike if they don't fit. Gives their places from 0 to 1; an empty
    // one for null.
    std::vector<Rect> PackTextures(const std::vector<Texture2D*>& textures, int padding, int maximumAtlasSize,
                                   bool makeNoLongerReadable = false);

private:
    void die() override;
    void setPicture(ImageCodec::Decoded picture);
    void setHasMipMap(bool hasMipMap);
    void averageLevels();
    void checkReadable() const;
    Color32 inFormat(Color32 color) const;

    std::vector<ColorImage> m_levels = std::vector<ColorImage>(1);
    TextureFormat m_format = TextureFormat::RGBA32;
    bool m_hasMipMap = false;
    bool m_readable = true;
};

} // namespace OmbraEngine
