#pragma once

#include "engine/graphics/Texture2D.h"

namespace KZOmbraHelper {

// A JPEG and a byte of opacity for each of its pixels, from the bottom row up, as one new texture. Null when
// either is missing, the image is broken, or the two differ in size.
Ref<OmbraEngine::Texture2D> GenAlphaTexFromJPG(const std::vector<std::uint8_t>* jpgData,
                                               const std::vector<std::uint8_t>* alphaData);

} // namespace KZOmbraHelper
