#pragma once

#include "net/Bytes.h"

#include <fmt/format.h>
#include <fmt/ranges.h>
#include <string>
#include <vector>

// "22 03 01" for the bytes, and back. Blanks and bars are only for the eye.
inline std::string hex(KORV::Bytes bytes) { return fmt::format("{:02X}", fmt::join(bytes, " ")); }

inline std::vector<std::uint8_t> unhex(std::string text) {
    std::erase_if(text, [](char c) { return c == ' ' || c == '|'; });
    std::vector<std::uint8_t> bytes;
    for (std::size_t at = 0; at < text.size(); at += 2)
        bytes.push_back(static_cast<std::uint8_t>(std::stoi(text.substr(at, 2), nullptr, 16)));
    return bytes;
}
