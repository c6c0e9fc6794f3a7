#pragma once

#include <istream>
#include <stop_token>
#include <string>
#include <string_view>

// MD5 digests as 32 lower-case hexadecimal digits. A stop ends the reading with an IOException.
namespace MD5Helper {

bool isDigest(std::string_view text); // in any letter case

std::string CalcMD5(std::string_view data);
std::string CalcMD5(std::istream& stream, const std::stop_token& stop = {}); // of what is left to read
std::string CalcFileMD5(const std::string& filePath, const std::stop_token& stop = {});

} // namespace MD5Helper
