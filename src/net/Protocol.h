#pragma once

#include "net/OctetsStream.h"

#include <tuple>

namespace KORV {

enum NetProtocolType : std::int32_t {
    PROTOCOL_CHALLENGE = 1,
    PROTOCOL_KEYEXCHANGE = 2,
    PROTOCOL_GAMEDATASEND = 34,
    PROTOCOL_MARSHALDATA = 56,
    PROTOCOL_KEEPALIVE = 90
};

// What a server sent can't be a protocol: the connection is lost.
struct ProtocolException : HostException {
    explicit ProtocolException(std::string_view message) : HostException("ProtocolException", message) {}
};

class CommonData;

// A message between the client and a server: a type number and a body.
class Protocol : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    explicit Protocol(std::int32_t type) : m_type(type) {}
    std::int32_t getProtocolType() const { return m_type; }
    virtual void marshal(OctetsStream& os) const = 0; // the body alone

    struct {
        double RecvTime = 0; // milliseconds since the epoch; 0 for what was made here
    } Syncinfo;

    // The frame: type, length, body.
    void Encode(OctetsStream& os) const;

    // The next protocol that has arrived as a whole, or null; then nothing is consumed. A frame that cannot
    // be one is a ProtocolException.
    static Ref<CommonData> Decode(OctetsStream& is);

    static constexpr std::uint32_t MaxProtocolSize = 0xA00000; // the longest body that is accepted

    // A sample of each type, until the game stops. The first one stays; null when there is none.
    static void Register(std::int32_t type, Ref<Protocol> stub);
    static Protocol* GetStub(std::int32_t type);

private:
    std::int32_t m_type;
};

// A protocol whose body stays a stream: each one that is received, and those that scripts write themselves.
class CommonData final : public Protocol {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    explicit CommonData(std::int32_t type, Ref<OctetsStream> os = nullptr)
        : Protocol(type), m_os(std::move(os)) {}
    void marshal(OctetsStream& os) const override { os.append(m_os->bytes()); } // whatever was read of it

    const Ref<OctetsStream>& GetData() const { return m_os; }
    void ClearData() { m_os = nullptr; }

private:
    Ref<OctetsStream> m_os;
};

// Stands for a type that can't be made. It has no body.
struct ProtocolDefault final : Protocol {
    explicit ProtocolDefault(std::int32_t errorType = 0) : Protocol(0), errorType(errorType) {}
    void marshal(OctetsStream&) const override {}

    std::int32_t errorType;
};

// A protocol with known fields. The derived class lists them once, in the order in which they travel:
//     auto fields() { return std::tie(data, localsid); }
template <class Derived, std::int32_t TypeNumber> struct Record : Protocol {
    static constexpr std::int32_t number = TypeNumber;
    Record() : Protocol(number) {}

    void marshal(OctetsStream& os) const override {
        std::apply([&](const auto&... field) { (os.marshal(field), ...); }, record().fields());
    }
    void unmarshal(OctetsStream& os) {
        std::apply([&](auto&... field) { (os.read(field), ...); }, record().fields());
    }

private:
    Derived& record() const { return static_cast<Derived&>(const_cast<Record&>(*this)); }
};

} // namespace KORV
