#pragma once

#include "util/object/Box.h"

#include <array>
#include <bit>

// Equals and GetHashCode of values that are nothing but floats. They are exact where == is tolerant: no hash
// could agree with that.
namespace Bindings {

template <class V> auto floatsOf(const V& value) {
    return std::bit_cast<std::array<float, sizeof(V) / sizeof(float)>>(value);
}

template <class V> bool exactlyEquals(const V& value, Object* other) {
    const V* that = unbox<V>(other);
    return that && floatsOf(*that) == floatsOf(value);
}

template <class V> std::int32_t hashOfFloats(const V& value) {
    std::uint32_t hash = 0;
    for (const float part : floatsOf(value)) // 0 and -0 are equal
        hash = std::rotl(hash, 5) * 31 + (part == 0 ? 0 : std::bit_cast<std::uint32_t>(part));
    return static_cast<std::int32_t>(hash);
}

} // namespace Bindings
