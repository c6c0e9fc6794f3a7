#pragma once

#include "net/Bytes.h"

// From this machine's order of bytes to the network's, and back.
namespace KORV::ByteOrder {

template <Number T> T turned(T value) { return std::bit_cast<T>(numberToBytes<std::endian::big>(value)); }

inline constexpr auto byteorder_16 = turned<std::uint16_t>;
inline constexpr auto byteorder_32 = turned<std::uint32_t>;
inline constexpr auto byteorder_64 = turned<std::uint64_t>;

} // namespace KORV::ByteOrder
