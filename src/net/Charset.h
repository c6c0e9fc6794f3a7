#pragma once

#include "net/Bytes.h"

#include <string>
#include <vector>

namespace KORV {

// Between the host's UTF-8 and an encoding by its name, such as "GBK". An unknown name is an
// ArgumentException, and what doesn't fit the encoding a FormatException. Only malformed UTF-8 is mended.
std::vector<std::uint8_t> encodeText(std::string_view text, const std::string& charset);
std::string decodeText(Bytes bytes, const std::string& charset);

} // namespace KORV
