/*
 * Turns text into the form-style spelling of URLs and back, byte by byte, so a letter that takes
 * several bytes in UTF-8 becomes several escapes.
 */
#include "engine/WWW.h"

#include "util/Utf8.h"
#include "util/object/TypeInfo.h"

#include <fmt/format.h>

#include <charconv>

namespace OmbraEngine {

constinit TypeInfo WWW::Type{describeStatic("OmbraEngine.WWW")};

namespace {

constexpr std::string_view reserved = "@&;:<>=?\"'/\\!#%+$,{}|^[]`";

// Both digits have to be read: "4g" stops after the 4, so ptr isn't end and the result is "?".
char byteOf(std::string_view digits) {
    unsigned char byte = 0;
    const char* end = digits.data() + digits.size();
    return std::from_chars(digits.data(), end, byte, 16).ptr == end ? static_cast<char>(byte) : '?';
}

} // namespace

std::string WWW::EscapeURL(std::string_view text) {
    std::string escaped;
    for (const char c : text) {
        const auto byte = static_cast<unsigned char>(c);
        // The plus sign is in reserved and becomes %2b, which keeps it apart from a space: "a b+c"
        // gives "a+b%2bc".
        if (byte < ' ' || byte > '~' || reserved.find(c) != reserved.npos)
            escaped += fmt::format("%{:02x}", byte);
        else
            escaped += c == ' ' ? '+' : c;
    }
    return escaped;
}

std::string WWW::UnEscapeURL(std::string_view text) {
    std::string plain;
    for (std::size_t at = 0; at < text.size(); ++at) {
        if (text[at] == '%' && at + 2 < text.size()) {
            plain += byteOf(text.substr(at + 1, 2));
            at += 2;
        } else {
            plain += text[at] == '+' ? ' ' : text[at];
        }
    }
    // Only here are the bytes of a longer letter together again.
    return utf8::sanitise(std::move(plain));
}

} // namespace OmbraEngine
