#pragma once

#include "net/Octets.h"

namespace KORV {

// The compression of a connection: MPPC with a history of 8192 bytes, in blocks that end with a code of their
// own at a byte boundary. The history goes on from block to block, and starts anew once it is full: a block
// must end exactly there.
inline constexpr std::uint32_t MPPC_HIST_LEN = 8192;

class Compress {
public:
    // The data as whole blocks.
    std::vector<std::uint8_t> Update(Bytes data);

private:
    void closeBlock();
    void put(std::uint32_t bits, int count);
    void putCopy(std::uint32_t distance, std::uint32_t length);

    std::array<std::uint8_t, MPPC_HIST_LEN> m_history{};
    std::array<std::uint32_t, 256> m_places{}; // where each byte value was coded last
    std::uint32_t m_start = 0;                 // of the open block
    std::uint32_t m_end = 0;
    std::vector<std::uint8_t> m_output;
    std::uint64_t m_bits = 0; // the low ones wait to become a byte
    int m_bitCount = 0;
};

class Decompress {
public:
    // Appends all that the data completes; the data may be cut anywhere. False: it is no such stream, and the
    // output ends before the fault.
    bool Update(Bytes data, Octets& output);

private:
    std::array<std::uint8_t, MPPC_HIST_LEN> m_history{};
    std::uint32_t m_end = 0;
    std::uint64_t m_bits = 0; // those not decoded yet, the first one on top
    int m_bitCount = 0;
};

} // namespace KORV
