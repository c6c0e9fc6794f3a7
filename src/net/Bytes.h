/*
 * Lends text and bytes to each other without a copy, and turns numbers into bytes of a chosen
 * order and back. The views own nothing, so what they show must outlive them.
 */
#pragma once

#include <algorithm>
#include <array>
#include <bit>
#include <cstdint>
#include <cstring>
#include <span>
#include <string_view>
#include <type_traits>

namespace KORV {

using Bytes = std::span<const std::uint8_t>;

inline Bytes bytesOf(std::string_view text) {
    return {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()};
}
inline std::string_view textOf(Bytes bytes) {
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

template <class T>
concept Number = std::is_arithmetic_v<T>;

// A number as it travels. Protocols have the big end first, game commands the little one.
template <std::endian Order, Number T> std::array<std::uint8_t, sizeof(T)> numberToBytes(T value) {
    auto bytes = std::bit_cast<std::array<std::uint8_t, sizeof(T)>>(value);
    // With the big end first on a little-endian host, the 16-bit 0x0102 lies as 02 01 and leaves
    // as 01 02.
    if constexpr (Order != std::endian::native) std::ranges::reverse(bytes);
    return bytes;
}
template <std::endian Order, Number T> T numberFromBytes(const std::uint8_t* data) {
    std::array<std::uint8_t, sizeof(T)> bytes;
    // A copy, since data may not be aligned for T. The caller must have made sure that sizeof(T)
    // bytes are there.
    std::memcpy(bytes.data(), data, sizeof(T));
    if constexpr (Order != std::endian::native) std::ranges::reverse(bytes);
    return std::bit_cast<T>(bytes);
}

} // namespace KORV
