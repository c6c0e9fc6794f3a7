#pragma once

#include "engine/graphics/Texture2D.h"

namespace OmbraEngine {

// Textures to and from the bytes of PNG and JPEG files.
struct ImageConversion {
    static TypeInfo Type;
    using Bytes = std::vector<std::uint8_t>;

    // The texture must be readable, and have pixels.
    static Bytes EncodeToPNG(const Texture2D& texture);
    static Bytes EncodeToJPG(const Texture2D& texture, int quality = 75);

    // The texture takes the image's size. False when the data is no image: the log says why, and the texture
    // stays as it is.
    static bool LoadImage(Texture2D& texture, std::span<const std::uint8_t> data,
                          bool markNonReadable = false);
};

} // namespace OmbraEngine
