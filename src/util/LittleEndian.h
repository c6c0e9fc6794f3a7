#pragma once

#include <bit>
#include <string>
#include <type_traits>

static_assert(std::endian::native == std::endian::little);

// Appends a number, or a record of numbers without gaps, as files hold them: little end first.
template <class T> void appendLittleEndian(std::string& bytes, const T& value) {
    static_assert(std::has_unique_object_representations_v<T>);
    bytes.append(reinterpret_cast<const char*>(&value), sizeof value);
}
