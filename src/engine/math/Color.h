#pragma once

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

} // namespace OmbraEngine
