#pragma once

#include <cstdint>
#include <istream>
#include <string>

// Reads values from a binary stream, little end first.
class BinaryReaderEx {
public:
    explicit BinaryReaderEx(std::istream& stream) : m_stream(stream) {}

    std::int32_t ReadInt32();
    std::int32_t Read7BitEncodedInt(); // seven bits a byte, the low ones first
    std::string ReadUTF8String();      // its length as above, then the text

private:
    std::string read(std::size_t size);
    std::istream& m_stream;
};
