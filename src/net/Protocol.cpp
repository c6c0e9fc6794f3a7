/*
 * Turns protocols into frames of type, length and body, and cuts such frames out of a stream
 * again. Decode doesn't use the stubs: it wraps each body in a CommonData, whatever its type. The
 * stubs are a separate table of samples, which is cleared when the game stops.
 */
#include "net/Protocol.h"

#include "host/StopGameCleaner.h"

#include <map>

#include <fmt/format.h>

namespace KORV {

constinit TypeInfo Protocol::Type{describe<Protocol, Object>("KORV.IO.Protocol")};
constinit TypeInfo CommonData::Type{describe<CommonData, Protocol>("KORV.CommonData")};

namespace {

std::map<std::int32_t, Ref<Protocol>> stubs;

std::string nameOf(std::int32_t type) {
    constexpr std::pair<NetProtocolType, const char*> names[] = {
        {PROTOCOL_CHALLENGE, "PROTOCOL_CHALLENGE"},       {PROTOCOL_KEYEXCHANGE, "PROTOCOL_KEYEXCHANGE"},
        {PROTOCOL_GAMEDATASEND, "PROTOCOL_GAMEDATASEND"}, {PROTOCOL_MARSHALDATA, "PROTOCOL_MARSHALDATA"},
        {PROTOCOL_KEEPALIVE, "PROTOCOL_KEEPALIVE"},
    };
    for (const auto& [number, name] : names)
        if (number == type) return name;
    return std::to_string(type);
}

} // namespace

void Protocol::Register(std::int32_t type, Ref<Protocol> stub) {
    [[maybe_unused]] static const bool registered = StopGameCleaner::Register([] { stubs.clear(); });
    stubs.try_emplace(type, std::move(stub));
}

Protocol* Protocol::GetStub(std::int32_t type) {
    const auto found = stubs.find(type);
    return found == stubs.end() ? nullptr : found->second.get();
}

void Protocol::Encode(OctetsStream& os) const {
    // The length is known only once the body is written, and its code varies in size, so the
    // header is built apart and inserted before the body. Type 34 with a body of 100 bytes gets
    // the header 22 80 64.
    const std::int32_t start = os.size();
    marshal(os);
    OctetsStream header(0);
    header.compact_uint32(static_cast<std::uint32_t>(m_type)).compact_sint32(os.size() - start);
    os.insert(start, header);
}

Ref<CommonData> Protocol::Decode(OctetsStream& is) {
    is.Begin();
    if (!is.hasCompact()) return nullptr;
    const auto type = static_cast<std::int32_t>(is.uncompact_uint32());
    if (type == 0) throw ProtocolException("Protocol Decode Invalid Type: type=0");
    if (!is.hasCompact()) {
        is.Rollback();
        return nullptr;
    }
    const std::uint32_t size = is.uncompact_uint32();
    // Checked before waiting for the body, so that an excessive length fails at once instead of
    // letting the stream grow. It also keeps the cast to int32 below in range.
    if (size > MaxProtocolSize)
        throw ProtocolException(
            fmt::format("Protocol Decode Invalid Size: type={}, size={}", nameOf(type), size));
    if (std::cmp_less(is.remain(), size)) {
        is.Rollback();
        return nullptr;
    }
    const std::int32_t start = is.position();
    is.position(start + static_cast<std::int32_t>(size));
    // The body is copied, so it outlives later changes to the stream.
    return make<CommonData>(type, make<OctetsStream>(is.bytes().subspan(start, size)));
}

} // namespace KORV
