#pragma once

#include <cstdint>
#include <span>

// The font files that are linked into the program. The build says where it found them.
namespace OmbraEngine::FontFiles {

std::span<const std::uint8_t> standard();
std::span<const std::uint8_t> fallback();

} // namespace OmbraEngine::FontFiles
