#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Scripts may hold the voice service's application id and key in a scrambled form; docs/voice.md has it.
struct Unscrambler {
    static Unscrambler ofThisGame(); // from its shipped settings; a malformed file is a FormatException

    std::int32_t appIdKey = 0, appKeyKey = 0, mask = 0;

    std::string Decrypt(std::string_view data, std::int32_t key) const; // a failure is logged, and gives ""
};
