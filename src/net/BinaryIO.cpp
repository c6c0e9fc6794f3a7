#include "net/BinaryIO.h"

#include "util/BinaryReaderEx.h"
#include "util/Utf8.h"

constinit TypeInfo BinaryReader::Type{describe<BinaryReader, Object>("System.IO.BinaryReader")};
constinit TypeInfo BinaryWriter::Type{describe<BinaryWriter, Object>("System.IO.BinaryWriter")};

void BinaryReader::Close() {
    m_data = nullptr;
    m_pos = m_length = 0;
}

KORV::Bytes BinaryReader::ReadBytes(std::int32_t count) {
    if (!m_data) throw InvalidOperationException("the reader is closed");
    if (count < 0) throw ArgumentOutOfRangeException("count", "count is less than 0");
    const std::int32_t start = m_pos;
    m_pos += std::min(count, m_length - m_pos);
    return {m_data.get() + start, static_cast<std::size_t>(m_pos - start)};
}

KORV::Bytes BinaryReader::ReadAll(std::uint32_t count) {
    const KORV::Bytes data = ReadBytes(static_cast<std::int32_t>(std::min<std::uint32_t>(count, INT32_MAX)));
    return data.size() == count ? data : throw EndOfStreamException("Failed to read past end of stream.");
}

std::string BinaryReader::ReadString() {
    const std::int32_t length = read7BitEncodedInt([this] { return Read<std::uint8_t>(); });
    if (length < 0) throw IOException("Invalid binary file (string len < 0)");

    const std::string_view data = KORV::textOf(ReadAll(length));
    std::string text;
    for (std::size_t at = 0; at < data.size();) {
        const std::size_t start = at;
        const char32_t c = utf8::next(data, at);
        const std::string_view character = data.substr(start, at - start);
        if (c != utf8::replacement || character == "\uFFFD")
            text += character; // what is malformed is left out
    }
    return text;
}

void BinaryWriter::WriteString(std::string_view text) {
    std::size_t length = text.size();
    for (; length >= 0x80; length >>= 7) Write(static_cast<std::uint8_t>(length | 0x80));
    Write(static_cast<std::uint8_t>(length));
    bytes.append(KORV::bytesOf(text));
}
