/*
 * Writes numbers and byte runs at the end of the buffer and reads them back from m_pos. Reads go
 * through take, which checks what remains, moves m_pos and returns a view into the buffer rather
 * than a copy. Compact codes keep their length, and for signed numbers the sign, in the first
 * bits. Begin and Rollback let a reader retry when data is short, and Commit then drops what was
 * read.
 */
#include "net/OctetsStream.h"

#include <cstring>

namespace KORV {

constinit TypeInfo OctetsStream::Type{describe<OctetsStream, Octets>("KORV.Common.OctetsStream")};

Ref<OctetsStream> OctetsStream::wrap(Octets& o) {
    const Ref<OctetsStream> stream = make<OctetsStream>();
    stream->swap(o);
    return stream;
}

void OctetsStream::position(std::int32_t p) {
    if (p < 0 || p > size()) throw ArgumentOutOfRangeException("p");
    m_pos = p;
}

void OctetsStream::marshal(Bytes data) {
    const auto kept = sharedBuffer(); // the data may be our own
    compact_sint32(static_cast<std::int32_t>(data.size()));
    append(data);
}

// The first bits tell the length of the code. Lengths are written by the signed one and read by the unsigned
// one, which agree on them.
OctetsStream& OctetsStream::compact_uint32(std::uint32_t x) {
    // Codes of 1, 2, 4 and 5 bytes start with the bits 00, 10, 110 and 111. 300 is 0x12C and
    // travels as 81 2C.
    if (x < 0x40) {
        marshal(static_cast<std::uint8_t>(x));
    } else if (x < 0x4000) {
        marshal(static_cast<std::uint16_t>(x | 0x8000));
    } else if (x < 0x20000000) {
        marshal(x | 0xC0000000);
    } else {
        push_back(0xE0);
        marshal(x);
    }
    return *this;
}

OctetsStream& OctetsStream::compact_sint32(std::int32_t x) {
    const bool negative = x < 0;
    // Negating as unsigned also works for the smallest int32, whose magnitude 0x80000000 has no
    // positive int32. The sign takes one bit of the code, so each short form reaches half as far:
    // 300 is 81 2C, and -300 is A1 2C.
    const std::uint32_t n = negative ? 0u - static_cast<std::uint32_t>(x) : x;
    if (n < 0x40) {
        marshal(static_cast<std::uint8_t>(negative ? n | 0x40 : n));
    } else if (n < 0x2000) {
        marshal(static_cast<std::uint16_t>(n | (negative ? 0xA000 : 0x8000)));
    } else if (n < 0x10000000) {
        marshal(n | (negative ? 0xD0000000 : 0xC0000000));
    } else {
        push_back(negative ? 0xF0 : 0xE0);
        marshal(n);
    }
    return *this;
}

std::uint32_t OctetsStream::uncompact_uint32() {
    switch (peek() & 0xE0) {
    case 0xE0:
        // The marker is a byte of its own here and is skipped; in the shorter codes it shares a
        // byte with the number and is masked off.
        ++m_pos;
        return unmarshal<std::uint32_t>();
    case 0xC0:
        return unmarshal<std::uint32_t>() & 0x3FFFFFFF;
    case 0xA0:
    case 0x80:
        return unmarshal<std::uint16_t>() & 0x7FFF;
    default:
        return unmarshal<std::uint8_t>();
    }
}

std::int32_t OctetsStream::uncompact_sint32() {
    const auto negative = [](std::uint32_t n) { return static_cast<std::int32_t>(0u - n); };
    switch (peek() & 0xF0) {
    case 0xF0:
        ++m_pos;
        return negative(unmarshal<std::uint32_t>());
    case 0xE0:
        ++m_pos;
        return unmarshal<std::int32_t>();
    case 0xD0:
        return negative(unmarshal<std::uint32_t>() & 0x2FFFFFFF);
    case 0xC0:
        return unmarshal<std::int32_t>() & 0x3FFFFFFF;
    // Two cases, as the highest bit of the magnitude lies in the first four bits. A1 2C masked
    // with 0x5FFF is 300, which gives -300.
    case 0xB0:
    case 0xA0:
        return negative(unmarshal<std::uint16_t>() & 0x5FFF);
    case 0x90:
    case 0x80:
        return unmarshal<std::uint16_t>() & 0x7FFF;
    case 0x70:
    case 0x60:
    case 0x50:
    case 0x40:
        return negative(unmarshal<std::uint8_t>() & 0x3F);
    default:
        return unmarshal<std::uint8_t>();
    }
}

bool OctetsStream::hasCompact() const {
    if (eos()) return false;
    const std::uint8_t first = peek();
    return remain() >= (first < 0x80 ? 1 : first < 0xC0 ? 2 : first < 0xE0 ? 4 : 5);
}

Bytes OctetsStream::unmarshal_bytes() { return take(uncompact_uint32()); }

void OctetsStream::Commit() {
    // Waiting for MAXSPARE read bytes avoids a move after each small read. With 20000 of 20100
    // bytes read, the last 100 move to the front and the rest is wiped. Views taken earlier are no
    // longer valid, and m_tranpos stays, so Begin must come before the next Rollback.
    if (m_pos < MAXSPARE) return;
    const std::int32_t rest = remain();
    std::memmove(buffer().data(), buffer().data() + m_pos, static_cast<std::size_t>(rest));
    wipe(rest); // a password may be among what was read
    m_pos = 0;
}

Bytes OctetsStream::take(std::uint32_t size) {
    // Compared in 64 bits, since a length that was read can exceed an int32. It throws before
    // m_pos moves.
    if (std::int64_t{size} > remain()) throw MarshalException();
    m_pos += static_cast<std::int32_t>(size);
    return bytes().subspan(m_pos - size, size);
}

std::uint8_t OctetsStream::peek() const { return eos() ? throw MarshalException() : bytes()[m_pos]; }

} // namespace KORV
