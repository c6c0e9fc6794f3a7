#pragma once

#include <string>
#include <string_view>

namespace OmbraEngine {

// Names a property of shaders. Its number stands for that name as long as the process lives, and is never 0.
// Whoever writes a property in every frame keeps its id.
struct PropertyId {
    PropertyId(std::string_view name);
    PropertyId(const std::string& name) : PropertyId(std::string_view(name)) {}
    PropertyId(const char* name) : PropertyId(std::string_view(name)) {}
    explicit PropertyId(int number) : number(number) {}

    bool operator==(const PropertyId&) const = default;

    int number;
};

} // namespace OmbraEngine
