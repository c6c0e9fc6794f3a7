#pragma once

#include "net/Octets.h"

namespace KORV {

// Fewer bytes are left than a read needs.
struct MarshalException : HostException {
    MarshalException() : HostException("MarshalException", {}) {}
};

// Octets that are written at their end and read from a position. This is how every protocol travels: numbers
// with the big end first, lengths and counts in compact codes of 1 to 5 bytes.
class OctetsStream final : public Octets {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    static constexpr std::int32_t MAXSPARE = 16384;

    using Octets::Octets;
    static Ref<OctetsStream> wrap(Octets& o); // takes the bytes over and leaves o empty

    bool eos() const { return remain() <= 0; }
    std::int32_t position() const { return m_pos; }
    void position(std::int32_t p);
    std::int32_t remain() const { return size() - m_pos; }

    template <Number T> void marshal(T value) { append(numberToBytes<std::endian::big>(value)); }
    void marshal(Bytes data); // its length, then the bytes
    void marshal(const Octets& o) { marshal(o.bytes()); }
    void marshal(std::string_view text) { marshal(bytesOf(text)); }
    void marshal(std::string_view text, const std::string& charset) { marshal(encodeText(text, charset)); }
    OctetsStream& compact_uint32(std::uint32_t x);
    OctetsStream& compact_sint32(std::int32_t x);

    // What is missing is a MarshalException, and the number isn't consumed.
    template <Number T> T unmarshal() {
        const std::uint8_t* const data = take(sizeof(T)).data();
        if constexpr (std::same_as<T, bool>)
            return *data == 1;
        else
            return numberFromBytes<std::endian::big, T>(data);
    }
    std::uint32_t uncompact_uint32();
    std::int32_t uncompact_sint32();
    Bytes unmarshal_bytes(); // valid until the stream changes
    Ref<Octets> unmarshal_Octets() { return make<Octets>(unmarshal_bytes()); }
    std::string unmarshal_String(const std::string& charset = DEFAULT_CHARSET) {
        return decodeText(unmarshal_bytes(), charset);
    }

    template <Number T> void read(T& value) { value = unmarshal<T>(); }
    void read(Octets& o) { o.replace(unmarshal_bytes()); }

    // Whether a compact number is there as a whole, for those who can wait for the rest.
    bool hasCompact() const;

    void Begin() { m_tranpos = m_pos; }
    void Rollback() { m_pos = m_tranpos; }
    void Commit(); // drops what was read, once that is MAXSPARE bytes
    void Reset() { m_pos = m_tranpos = 0; }

private:
    Bytes take(std::uint32_t size);
    std::uint8_t peek() const;

    std::int32_t m_pos = 0;
    std::int32_t m_tranpos = 0;
};

} // namespace KORV
