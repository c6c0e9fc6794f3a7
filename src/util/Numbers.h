#pragma once

#include <cmath>
#include <concepts>
#include <cstdint>

// Truncates towards zero. A narrower integer keeps the low bits of the 64-bit result, as scripts expect of
// their numbers. What has no 64-bit result (NaN, the infinities, anything larger) gives 0.
template <std::integral Integer> constexpr Integer toInteger(double value) {
    constexpr double twoTo63 = 9223372036854775808.0;
    if (value >= -twoTo63 && value < twoTo63) return static_cast<Integer>(static_cast<std::int64_t>(value));
    if (std::same_as<Integer, std::uint64_t> && value >= twoTo63 && value < 2 * twoTo63)
        return static_cast<Integer>(static_cast<std::uint64_t>(value));
    return 0;
}

// The same, rounded to the nearest integer; halves go to the even one.
template <std::integral Integer> Integer roundToInteger(double value) {
    return toInteger<Integer>(std::nearbyint(value));
}
