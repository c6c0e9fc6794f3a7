#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// zlib streams in an output of exactly the size that the caller states, filled up with zeros. Nothing when
// the data is no such stream, doesn't fit, or cannot possibly have that size.
namespace ZlibWrapper {

std::optional<std::string> compress(std::string_view data, std::int64_t compressedDataSize);
std::optional<std::string> uncompress(std::string_view data, std::int64_t uncompressedDataSize);

} // namespace ZlibWrapper
