/*
 * Packs bytes into MPPC blocks and unpacks them. Compress copies the data into its history, codes
 * it against earlier bytes there and closes a block after each part; Decompress rebuilds the same
 * history from the codes and copies its output from there. Both carry history and position from
 * call to call, so both ends must handle the same stream from its start without a gap.
 */
#include "net/StreamCompression.h"

namespace KORV {

// The codes, as bits:
//     a byte        0 and 7 bits, or 10 and 7 bits
//     a distance    1111 and 6 bits, from 0; 1110 and 8 bits, from 64; 110 and 13 bits, from 320
//     its length    0 for 3; above, a one for each bit of the number but two, 0, and the bits after its first
// The distance 0 has no length: it ends the block.

std::vector<std::uint8_t> Compress::Update(Bytes data) {
    while (!data.empty()) {
        // A block may not cross the end of the history: with m_end at 8000, 500 bytes become
        // blocks of 192 and 308.
        const std::size_t part = std::min<std::size_t>(data.size(), MPPC_HIST_LEN - m_end);
        std::copy_n(data.begin(), part, m_history.begin() + m_end);
        m_end += static_cast<std::uint32_t>(part);
        data = data.subspan(part);
        closeBlock();
    }
    return std::exchange(m_output, {});
}

void Compress::closeBlock() {
    for (std::uint32_t at = m_start; at < m_end;) {
        const std::uint8_t byte = m_history[at];
        const std::uint32_t earlier = std::exchange(m_places[byte], at);
        std::uint32_t length = 0;
        // A place may be left from before the history restarted. Whatever lies below at is coded
        // already, and the bytes themselves are compared, so it can't give a wrong copy. The match
        // may run past at: five equal bytes at the start become one byte and a copy of 4 from
        // distance 1.
        if (earlier < at)
            while (at + length < m_end && m_history[earlier + length] == m_history[at + length]) ++length;
        if (length >= 3) {
            putCopy(at - earlier, length);
            at += length;
        } else {
            byte < 0x80 ? put(byte, 8) : put(0b10 << 7 | (byte & 0x7F), 9);
            ++at;
        }
    }
    put(0b1111'000000, 10);
    put(0, (8 - m_bitCount) % 8);
    m_start = m_end %= MPPC_HIST_LEN;
}

void Compress::putCopy(std::uint32_t distance, std::uint32_t length) {
    if (distance < 64)
        put(0b1111 << 6 | distance, 10);
    else if (distance < 320)
        put(0b1110 << 8 | (distance - 64), 12);
    else
        put(0b110 << 13 | (distance - 320), 16);

    // Length 10 makes bits 3: it is put as 110, and then 10 - 8 = 2 as 010.
    const int bits = std::bit_width(length) - 1;
    if (length == 3) {
        put(0, 1);
    } else {
        put((1u << bits) - 2, bits);
        put(length - (1u << bits), bits);
    }
}

void Compress::put(std::uint32_t bits, int count) {
    m_bits = m_bits << count | bits;
    for (m_bitCount += count; m_bitCount >= 8; m_bitCount -= 8)
        m_output.push_back(static_cast<std::uint8_t>(m_bits >> (m_bitCount - 8)));
}

namespace {

// Reads one code. Bits that haven't arrived read as 0, and `used` then tells that they are missing.
struct CodeReader {
    std::uint64_t bits;
    int used = 0;

    std::uint32_t take(int count) {
        const auto taken = static_cast<std::uint32_t>(bits >> (64 - count));
        bits <<= count;
        used += count;
        return taken;
    }
    std::uint32_t takeLength() {
        const int ones = std::countl_one(bits);
        // Missing bits read as 0, so twelve ones have really arrived. The length returned is more
        // than the history holds, and Update refuses it.
        if (ones > 11) return MPPC_HIST_LEN + 1; // there is no such length
        take(ones + 1);
        return ones == 0 ? 3 : (2u << ones) + take(ones + 1);
    }
};

} // namespace

bool Decompress::Update(Bytes data, Octets& output) {
    std::uint32_t given = m_end;
    const auto give = [&] { output.append(Bytes(m_history).subspan(given, m_end - given)); };

    for (std::size_t at = 0;;) {
        for (; at < data.size() && m_bitCount <= 56; m_bitCount += 8)
            m_bits |= std::uint64_t{data[at++]} << (56 - m_bitCount);

        CodeReader code{m_bits};
        std::uint8_t byte = 0;
        std::uint32_t distance = 0, length = 1;
        switch (std::countl_one(m_bits)) {
        case 0:
            byte = static_cast<std::uint8_t>(code.take(8));
            break;
        case 1:
            byte = static_cast<std::uint8_t>(0x80 | (code.take(9) & 0x7F));
            break;
        case 2:
            distance = 320 + (code.take(16) & 0x1FFF);
            break;
        case 3:
            distance = 64 + (code.take(12) & 0xFF);
            break;
        default:
            distance = code.take(10) & 0x3F;
            length = 0;
            break;
        }
        if (distance) length = code.takeLength();

        // A code has at most 40 bits, and at least 57 are loaded while data lasts, so one that
        // isn't whole means that the data has run out. It stays in m_bits for the next call.
        const bool isWhole = code.used <= m_bitCount;
        if (!isWhole || distance > m_end || length > MPPC_HIST_LEN - m_end) {
            give();
            return !isWhole;
        }
        m_bits = code.bits;
        m_bitCount -= code.used;

        if (distance) {
            // Byte by byte, since the source may overlap what is being written.
            for (; length > 0; --length, ++m_end) m_history[m_end] = m_history[m_end - distance];
        } else if (length) {
            m_history[m_end++] = byte;
        } else {
            // Whole bytes were loaded, so the odd bits are the block's padding: 29 left become 24.
            m_bits <<= m_bitCount % 8;
            m_bitCount -= m_bitCount % 8;
            if (m_end < MPPC_HIST_LEN) continue;
            // The history is full: its bytes must go out before the next block overwrites them
            // from 0 on.
            give();
            m_end = given = 0;
        }
    }
}

} // namespace KORV
