/*
 * Gives a new name the next number from one shared table, starting at 1, and a known name its old
 * number.
 */
#include "engine/graphics/PropertyId.h"

#include <map>

namespace OmbraEngine {

PropertyId::PropertyId(std::string_view name) {
    static std::map<std::string, int, std::less<>> numbers;
    auto found = numbers.find(name);
    if (found == numbers.end()) found = numbers.emplace(name, static_cast<int>(numbers.size()) + 1).first;
    number = found->second;
}

} // namespace OmbraEngine
