/*
 * Turns clock times into whole milliseconds or seconds since 1970.
 */
#pragma once

#include "util/Clock.h"

#include <cstdint>

namespace Nimbrel::QuvApi::Util::Extension {

// Milliseconds since 1970, in UTC.
inline std::int64_t ToUnixTime(std::chrono::system_clock::time_point time) {
    using namespace std::chrono;
    // Half a millisecond is added before rounding down, so 1.5 gives 2.
    return floor<milliseconds>(time.time_since_epoch() + microseconds(500)).count();
}

inline std::int64_t unixSecondsNow() { return ToUnixTime(Clock::system().utcNow()) / 1000; }

} // namespace Nimbrel::QuvApi::Util::Extension
