#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

namespace Http {

// Which bytes of a file an answer holds.
struct ContentRange {
    std::int64_t first, last, fileSize;

    static std::optional<ContentRange> parse(std::string_view header); // "bytes 0-9/10"; all three are needed
    std::int64_t length() const { return last - first + 1; }
};

} // namespace Http
