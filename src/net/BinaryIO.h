#pragma once

#include "net/Octets.h"

namespace OrvelMobile {
class File;
}

// Reads values with the little end first, out of bytes in memory that it shares with their owner.
// What is missing at the end is an EndOfStreamException.
class BinaryReader : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    explicit BinaryReader(const KORV::Octets& o) : BinaryReader(o.sharedBuffer(), o) {}
    BinaryReader(const std::shared_ptr<const std::uint8_t[]>& owner, KORV::Bytes data)
        : m_data(owner, data.data()), m_length(static_cast<std::int32_t>(data.size())) {}
    static Ref<BinaryReader> ofGameFile(const std::string& path); // reads it whole; less than 2 GiB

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

// Writes values in the same form, into memory or into a file. What can't be written is an IOException.
class BinaryWriter : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    static constexpr std::size_t mostWaiting = 64 * 1024; // bytes that are not in the file yet

    BinaryWriter();
    explicit BinaryWriter(const std::string& path); // empties a file that is there
    ~BinaryWriter() override;                       // closes it, and logs what fails

    template <KORV::Number T> void Write(T value) {
        WriteBytes({KORV::numberToBytes<std::endian::little>(value)});
    }
    void WriteString(std::string_view text); // its length in groups of 7 bits, then the text
    void WriteBytes(std::initializer_list<KORV::Bytes> pieces); // all of them, or none
    void Close();                                               // nothing can be written any more

    KORV::Octets& memory(); // all that was written; a writer of a file refuses

private:
    void flush();

    KORV::Octets m_bytes;
    std::unique_ptr<OrvelMobile::File> m_file; // until it is closed
    std::int64_t m_fileSize = 0;
    const bool m_isForFile = false;
    bool m_isClosed = false;
};
