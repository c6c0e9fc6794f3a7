#include "util/http/ContentRange.h"

#include "util/ParseNumber.h"

namespace Http {

std::optional<ContentRange> ContentRange::parse(std::string_view header) {
    constexpr std::string_view unit = "bytes ";
    const std::size_t dash = header.find('-'), slash = header.find('/', dash);
    if (!header.starts_with(unit) || slash == header.npos) return {};
    const auto number = [&](std::size_t from, std::size_t to) {
        return parseBareNumber<std::int64_t>(header.substr(from, to - from)).value_or(-1);
    };
    const ContentRange range{number(unit.size(), dash), number(dash + 1, slash),
                             number(slash + 1, header.size())};
    if (range.first < 0 || range.last < range.first || range.fileSize <= range.last) return {};
    return range;
}

} // namespace Http
