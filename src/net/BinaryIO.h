#pragma once

#include "net/Octets.h"

// Reads values with the little end first, out of bytes in memory that it shares with their owner.
// What is missing at the end is an EndOfStreamException.
class BinaryReader : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    explicit BinaryReader(const KORV::Octets& o) : BinaryReader(o.sharedBuffer(), o) {}
    BinaryReader(const std::shared_ptr<const std::uint8_t[]>& owner, KORV::Bytes data)
        : m_data(owner, data.data()), m_length(static_cast<std::int32_t>(data.size())) {}

    std::int32_t position() const { return m_pos; }
    std::int32_t length() const { return m_length; }
    void Close(); // nothing can be read any more

    template <KORV::Number T> T Read() {
        const std::uint8_t* const data = ReadAll(sizeof(T)).data();
        if constexpr (std::same_as<T, bool>)
            return *data != 0;
        else
            return KORV::numberFromBytes<std::endian::little, T>(data);
    }
    KORV::Bytes ReadBytes(std::int32_t count); // as many as there are; valid while the reader lives
    KORV::Bytes ReadAll(std::uint32_t count);  // or fails
    std::string ReadString();

private:
    std::shared_ptr<const std::uint8_t[]> m_data;
    std::int32_t m_length;
    std::int32_t m_pos = 0;
};

// Writes values in the same form into memory.
class BinaryWriter : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    template <KORV::Number T> void Write(T value) {
        bytes.append(KORV::numberToBytes<std::endian::little>(value));
    }
    void WriteString(std::string_view text); // its length in groups of 7 bits, then the text

    KORV::Octets bytes;
};
