#pragma once

#include "util/StringUtility.h"

#include <unordered_map>

struct AnyTextHash {
    using is_transparent = void;
    std::size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};

// A hash map by text in which a view can be looked up without a copy.
template <class Value> using TextMap = std::unordered_map<std::string, Value, AnyTextHash, std::equal_to<>>;

// For a map whose keys are in lower case; null when it hasn't the key. One that is written in lower case is
// found without an allocation.
template <class Value> const Value* findIgnoringCase(const TextMap<Value>& map, std::string_view key) {
    auto found = map.find(key);
    if (found == map.end()) found = map.find(StringUtility::BetterToLower(std::string(key)));
    return found == map.end() ? nullptr : &found->second;
}
