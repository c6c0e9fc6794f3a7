#pragma once

#include <string>
#include <string_view>

// The standard alphabet, with padding and without line breaks.
namespace Base64 {

std::string encode(std::string_view bytes);
std::string decode(std::string_view text); // passes over white space; what is no Base64 is a FormatException

} // namespace Base64
