#pragma once

#include <cstdint>
#include <string>

class TypeInfo;

namespace OmbraEngine {

// Red, green, blue and opacity, each 0 to 1.
struct Color {
    static TypeInfo Type;
    float r = 0, g = 0, b = 0, a = 0;

    bool operator==(const Color&) const = default;
    std::string ToString() const;
};

// The same in a byte each.
struct Color32 {
    static TypeInfo Type;
    std::uint8_t r = 0, g = 0, b = 0, a = 0;

    bool operator==(const Color32&) const = default;
    std::string ToString() const;
};

} // namespace OmbraEngine
