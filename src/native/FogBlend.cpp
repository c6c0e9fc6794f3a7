/*
 * Mixes two arrays of pixels byte by byte with whole numbers. The extended blend runs the plain
 * one first and then works on the alpha bytes of its result.
 */
#include "native/FogBlend.h"

namespace OrvelMobile {

static std::uint8_t mixedByte(std::uint8_t a, std::uint8_t b, std::uint8_t share) {
    // The sum is at most 255 * 255 = 65025, so it fits. Mixing 100 and 200 with a share of 128
    // gives 38300 / 255, which is 150.
    return static_cast<std::uint16_t>(a * (255 - share) + b * share) / 255; // 16 bits let many go at once
}

void exp_BlendMipfogColorArray(const std::uint8_t* aArray, const std::uint8_t* bArray,
                               std::uint8_t* destArray, std::size_t dataCount, std::uint8_t blend) {
    for (std::size_t i = 0; i < 4 * dataCount; ++i) destArray[i] = mixedByte(aArray[i], bArray[i], blend);
}

void exp_BlendMipfogColorArrayEx(const std::uint8_t* aArray, const std::uint8_t* bArray,
                                 std::uint8_t* destArray, std::size_t dataCount, std::uint8_t blend,
                                 std::uint8_t blend_alphaToOne) {
    exp_BlendMipfogColorArray(aArray, bArray, destArray, dataCount, blend);
    if (blend_alphaToOne == 0) return;
    // Alpha is the fourth byte of each pixel, hence the start at 3 and the step of 4.
    for (std::size_t i = 3; i < 4 * dataCount; i += 4)
        destArray[i] = mixedByte(destArray[i], 255, blend_alphaToOne);
}

} // namespace OrvelMobile
