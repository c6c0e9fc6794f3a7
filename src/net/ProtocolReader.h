#pragma once

#include "net/Protocol.h"
#include "net/Security.h"

namespace KORV {

// Turns the bytes that arrive on a connection into protocols.
class ProtocolReader {
public:
    void setFilter(std::unique_ptr<Security> filter) { m_filter = std::move(filter); }

    void add(Octets& received); // it may change them

    // The next protocol that is whole by now, or null. What cannot be read is a ProtocolException, once
    // everything before it was handed out.
    Ref<CommonData> next();

private:
    std::unique_ptr<Security> m_filter = Security::Create("NULLSECURITY");
    OctetsStream m_stream;
    bool m_isSound = true;
};

} // namespace KORV
