#pragma once

#include "net/Octets.h"

namespace KORV {

// A filter over the bytes of a connection, or a digest of them. Those that take a key get it first.
class Security {
public:
    virtual ~Security() = default;
    virtual void SetParameter(Bytes /*key*/) {}
    virtual bool Update(Octets& o) = 0; // in place; false: the bytes are no such stream, and end at the fault
    virtual void Final(Octets& /*digest*/) {}

    // By name, in any letter case, or by number. An unknown one changes nothing.
    static std::unique_ptr<Security> Create(std::string_view name);
    static std::unique_ptr<Security> Create(std::int32_t type);
};

} // namespace KORV
