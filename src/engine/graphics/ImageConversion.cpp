/*
 * Encodes a texture's pixels as PNG or JPEG, and loads image bytes into a texture, where bad data
 * becomes a warning and a false result.
 */
#include "engine/graphics/ImageConversion.h"

#include "engine/Log.h"
#include "util/image/ImageCodec.h"

namespace OmbraEngine {

constinit TypeInfo ImageConversion::Type{describeStatic("OmbraEngine.ImageConversion")};

ImageConversion::Bytes ImageConversion::EncodeToPNG(const Texture2D& texture) {
    return ImageCodec::encodePng(texture.level(), texture.format() != TextureFormat::RGB24);
}

ImageConversion::Bytes ImageConversion::EncodeToJPG(const Texture2D& texture, int quality) {
    return ImageCodec::encodeJpeg(texture.level(), quality);
}

bool ImageConversion::LoadImage(Texture2D& texture, std::span<const std::uint8_t> data,
                                bool markNonReadable) {
    try {
        // The flag is turned round: load() is told whether the texture stays readable.
        texture.load(data, !markNonReadable);
        return true;
    } catch (const HostException& failure) {
        // A destroyed texture is the caller's mistake and no matter of the data, so that exception
        // goes on.
        if (texture.destroyed()) throw;
        Log::warning("the image was not loaded: " + std::string(failure.message()));
        return false;
    }
}

} // namespace OmbraEngine
