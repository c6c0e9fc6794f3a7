#include "util/Utf8.h"

#include "util/Exceptions.h"

#include <algorithm>
#include <cwctype>

namespace utf8 {
namespace {

bool isAscii(char c) { return static_cast<unsigned char>(c) < 0x80; }

std::string map(std::string text, char32_t (*change)(char32_t)) {
    const auto special = std::ranges::find_if_not(text, isAscii);
    std::transform(text.begin(), special, text.begin(), [&](char c) { return static_cast<char>(change(c)); });
    if (special == text.end()) return text;

    std::size_t at = special - text.begin();
    std::string changed = text.substr(0, at);
    while (at < text.size()) append(changed, change(next(text, at)));
    return changed;
}

} // namespace

char32_t next(std::string_view text, std::size_t& at) {
    const unsigned char lead = text[at++];
    if (lead < 0x80) return lead;
    int more = lead < 0xC2 || lead > 0xF4 ? 0 : lead < 0xE0 ? 1 : lead < 0xF0 ? 2 : 3;
    if (more == 0) return replacement;

    // The bounds of the second byte rule out overlong forms, surrogates and what lies beyond U+10FFFF.
    unsigned char low = lead == 0xE0 ? 0xA0 : lead == 0xF0 ? 0x90 : 0x80;
    unsigned char high = lead == 0xED ? 0x9F : lead == 0xF4 ? 0x8F : 0xBF;
    char32_t character = lead & (0x3F >> more);
    for (; more > 0; --more) {
        const unsigned char byte = at < text.size() ? text[at] : 0;
        if (byte < low || byte > high) return replacement;
        character = character << 6 | (byte & 0x3F);
        ++at;
        low = 0x80, high = 0xBF;
    }
    return character;
}

void append(std::string& text, char32_t c) {
    if (c > 0x10FFFF || (c >= 0xD800 && c < 0xE000)) c = replacement;
    const auto tail = [&](int shift) { text += static_cast<char>(0x80 | (c >> shift & 0x3F)); };
    if (c < 0x80) {
        text += static_cast<char>(c);
    } else if (c < 0x800) {
        text += static_cast<char>(0xC0 | c >> 6);
        tail(0);
    } else if (c < 0x10000) {
        text += static_cast<char>(0xE0 | c >> 12);
        tail(6), tail(0);
    } else {
        text += static_cast<char>(0xF0 | c >> 18);
        tail(12), tail(6), tail(0);
    }
}

std::string sanitise(std::string text) {
    for (std::size_t at = std::ranges::find_if_not(text, isAscii) - text.begin(); at < text.size();) {
        const std::size_t start = at;
        if (next(text, at) != replacement || std::string_view(text).substr(start, at - start) == "\uFFFD")
            continue;

        std::string clean = text.substr(0, start);
        for (at = start; at < text.size();) append(clean, next(text, at));
        return clean;
    }
    return text;
}

std::u16string toUtf16(std::string_view text) {
    std::u16string units;
    units.reserve(text.size());
    for (std::size_t at = 0; at < text.size();) {
        const char32_t c = next(text, at);
        if (c >= 0x10000) units += static_cast<char16_t>(0xD7C0 + (c >> 10));
        units += static_cast<char16_t>(c < 0x10000 ? c : 0xDC00 | (c & 0x3FF));
    }
    return units;
}

std::string fromUtf16(std::u16string_view units) {
    std::string text;
    text.reserve(units.size());
    for (std::size_t at = 0; at < units.size(); ++at) {
        char32_t c = units[at];
        if (c >= 0xD800 && c < 0xDC00 && at + 1 < units.size() && (units[at + 1] & 0xFC00) == 0xDC00)
            c = 0x10000 + ((c & 0x3FF) << 10) + (units[++at] & 0x3FF);
        append(text, c);
    }
    return text;
}

locale_t characterRules() {
    static const locale_t rules = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    return rules ? rules : throw InvalidOperationException("the locale C.UTF-8 is not installed");
}
char32_t toLower(char32_t c) {
    return c < 0x80 ? (c >= 'A' && c <= 'Z' ? c + 32 : c)
                    : towlower_l(static_cast<wint_t>(c), characterRules());
}
char32_t toUpper(char32_t c) {
    return c < 0x80 ? (c >= 'a' && c <= 'z' ? c - 32 : c)
                    : towupper_l(static_cast<wint_t>(c), characterRules());
}
std::string toLower(std::string text) { return map(std::move(text), toLower); }
std::string toUpper(std::string text) { return map(std::move(text), toUpper); }

} // namespace utf8
