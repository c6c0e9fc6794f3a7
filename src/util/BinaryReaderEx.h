#pragma once

#include "util/Exceptions.h"

#include <cstdint>
#include <istream>
#include <string>

// The number that stands before a text: seven bits a byte, the low ones first. `next` gives the next byte.
template <class Next> std::int32_t read7BitEncodedInt(Next next) {
    std::uint32_t value = 0;
    for (int shift = 0; shift < 35; shift += 7) {
        const std::uint8_t byte = next();
        value |= static_cast<std::uint32_t>(byte & 0x7F) << shift;
        if (byte < 0x80) return static_cast<std::int32_t>(value);
    }
    throw FormatException("Too many bytes in what should have been a 7 bit encoded Int32.");
}

inline std::string to7BitEncodedInt(std::size_t value) {
    std::string bytes;
    for (; value >= 0x80; value >>= 7) bytes += static_cast<char>(value | 0x80);
    return bytes += static_cast<char>(value);
}

// Reads values from a binary stream, little end first.
class BinaryReaderEx {
public:
    explicit BinaryReaderEx(std::istream& stream) : m_stream(stream) {}

    std::int32_t ReadInt32();
    std::int32_t Read7BitEncodedInt();
    std::string ReadUTF8String(); // its length in that form, then the text

private:
    std::string read(std::size_t size);
    std::istream& m_stream;
};
