#pragma once

#include "net/Protocol.h"
#include "net/Security.h"

namespace KORV {

// Turns the bytes that arrive on a connection into protocols.
class ProtocolReader {
public:
    void setFilter(std::unique_ptr<Security> filter) { m_filter = std::move(filter); }

    // Adds the bytes, which it may change, and hands out every protocol that is whole by now. After a
    // ProtocolException nothing more can be read; what came before the fault was handed out.
    void receive(Octets& received, std::vector<Ref<CommonData>>& protocols);

private:
    std::unique_ptr<Security> m_filter = Security::Create("NULLSECURITY");
    OctetsStream m_stream;
};

} // namespace KORV
