/*
 * Reads integers and length-prefixed texts from a stream. Each value comes through read(), which
 * delivers the full count or throws EndOfStreamException, so the callers never see a short result.
 */
#include "util/BinaryReaderEx.h"

#include "util/Utf8.h"

#include <algorithm>

// The buffer grows with what really arrives, since a damaged file may announce any size.
std::string BinaryReaderEx::read(std::size_t size) {
    std::string data;
    while (data.size() < size) {
        const std::size_t start = data.size(), part = std::min<std::size_t>(size - start, 64 * 1024);
        data.resize(start + part);
        if (!m_stream.read(data.data() + start, part)) throw EndOfStreamException();
    }
    return data;
}

std::int32_t BinaryReaderEx::ReadInt32() {
    std::uint32_t value = 0;
    const std::string bytes = read(4);
    // Starts with the highest byte: 01 02 00 00 gives 0x0201 = 513. Without the cast, a byte from
    // 0x80 up could be sign-extended and spoil the bits above it.
    for (int i = 3; i >= 0; --i) value = value << 8 | static_cast<unsigned char>(bytes[i]);
    return static_cast<std::int32_t>(value);
}

std::int32_t BinaryReaderEx::Read7BitEncodedInt() {
    return read7BitEncodedInt([this] { return static_cast<std::uint8_t>(read(1)[0]); });
}

std::string BinaryReaderEx::ReadUTF8String() {
    const std::int32_t length = Read7BitEncodedInt();
    // Five bytes can set bit 31, which makes the length negative; as a std::size_t it would become
    // enormous.
    if (length < 0) throw IOException("Invalid binary file (string len < 0)");
    return utf8::sanitise(read(length));
}
