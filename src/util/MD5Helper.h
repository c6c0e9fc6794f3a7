#pragma once

#include <istream>
#include <string>
#include <string_view>

// MD5 digests as 32 lower-case hexadecimal digits.
namespace MD5Helper {

std::string CalcMD5(std::string_view data);
std::string CalcMD5(std::istream& stream); // of what is left to read
std::string CalcFileMD5(const std::string& filePath);

} // namespace MD5Helper
