/*
 * Decodes a JPEG into a new texture, then overwrites the alpha of its pixels from a separate list
 * of bytes.
 */
#include "host/scene/TextureHelpers.h"

#include "engine/graphics/ImageConversion.h"

using namespace OmbraEngine;

Ref<Texture2D> KZOmbraHelper::GenAlphaTexFromJPG(const std::vector<std::uint8_t>* jpgData,
                                                 const std::vector<std::uint8_t>* alphaData) {
    const Ref<Texture2D> texture = make<Texture2D>();
    if (!jpgData || !alphaData || !ImageConversion::LoadImage(*texture, *jpgData)) return nullptr;
    ColorImage picture = texture->image();
    // Bytes and pixels are matched by index alone, so their counts must agree before any alpha is
    // written.
    if (picture.pixels.size() != alphaData->size()) return nullptr;
    for (std::size_t i = 0; i < picture.pixels.size(); ++i) picture.pixels[i].a = (*alphaData)[i];
    texture->setImage(std::move(picture), TextureFormat::ARGB32);
    return texture;
}
