#pragma once

#include <string>

class TypeInfo;

namespace OmbraEngine {

struct Rect {
    static TypeInfo Type;
    float x = 0, y = 0, width = 0, height = 0;

    bool operator==(const Rect&) const = default;
    std::string ToString() const;
};

} // namespace OmbraEngine
