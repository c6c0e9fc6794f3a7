#pragma once

#include <cstddef>
#include <cstdint>

// Blends so many pixels of four bytes, alpha last, from a at 0 to b at 255. What is between two values is cut
// off.
namespace OrvelMobile {

void exp_BlendMipfogColorArray(const std::uint8_t* aArray, const std::uint8_t* bArray,
                               std::uint8_t* destArray, std::size_t dataCount, std::uint8_t blend);

// The same, and then alpha goes so far towards 255.
void exp_BlendMipfogColorArrayEx(const std::uint8_t* aArray, const std::uint8_t* bArray,
                                 std::uint8_t* destArray, std::size_t dataCount, std::uint8_t blend,
                                 std::uint8_t blend_alphaToOne);

} // namespace OrvelMobile
