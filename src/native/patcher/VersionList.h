#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace OrvelMobile {

// What the directory server says of the resources: their newest version, and the packs that lead there.
struct VersionList {
    struct Pack {
        std::int32_t from;
        std::int64_t size;
        std::string md5;
    };
    std::int32_t newest;
    std::vector<Pack> packs;

    static VersionList parse(std::string_view text);   // or a FormatException
    const Pack* packFor(std::int32_t installed) const; // the smallest that fits; null when none does
};

} // namespace OrvelMobile
