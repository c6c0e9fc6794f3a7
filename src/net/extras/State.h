#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>

namespace KORV {

// A phase of a connection: which protocols it allows, and how long it may last.
struct State {
    using Map = std::map<std::string, State>; // by names in capitals
    static void Import(Map states);           // unless there are some; a stop of the game forgets them
    static State* Get(std::string name);      // null when there is none

    void AddProtocolType(std::int32_t type) { set.insert(type); }
    bool TypePolicy(std::int32_t type) const { return set.contains(type); }
    bool TimePolicy(std::int64_t t) const { return timeout < 0 || t < timeout; }

    std::int64_t timeout = -1; // below 0: none
    std::set<std::int32_t> set;
};

} // namespace KORV
