/*
 * Converts texts and bytes for scripts: UTF-8 and UTF-16, Base64, MD5, compression, and a seed for
 * random numbers. Input is read from the Lua stack, and the work is left to the utility classes.
 * Functions that return an optional can give the script no value.
 */
#include "engine/Engine.h"
#include "gameutil/GameUtil.h"
#include "host/KZTimeManager.h"
#include "util/Base64.h"
#include "util/MD5Helper.h"
#include "util/Utf8.h"
#include "util/ZlibWrapper.h"

#include <fmt/format.h>

namespace GameUtil {

namespace {

// The bytes are repaired to valid UTF-8 before they are used.
std::string requiredText(lua_State* L) { return utf8::sanitise(std::string(requiredBytes(L, 1, "text"))); }

// "Unicode" is UTF-16 with the little end first.
std::string Utf8ToUnicode(lua_State* L) {
    std::string bytes;
    // The low byte goes first: the euro sign, U+20AC, becomes AC 20. A character above U+FFFF
    // takes two units, so four bytes.
    for (const char16_t unit : utf8::toUtf16(requiredBytes(L, 1, "text")))
        bytes += {static_cast<char>(unit), static_cast<char>(unit >> 8)};
    return bytes;
}

std::string UnicodeToUtf8(lua_State* L) {
    const std::string_view bytes = requiredBytes(L, 1, "bytes");
    const auto at = [&](std::size_t i) { return static_cast<std::uint8_t>(bytes[i]); };
    std::u16string units;
    // A single byte left at the end becomes the replacement character: 41 00 42 gives "A" and that
    // character.
    for (std::size_t i = 0; i < bytes.size(); i += 2)
        units += static_cast<char16_t>(i + 1 < bytes.size() ? at(i) | at(i + 1) << 8 : utf8::replacement);
    return utf8::fromUtf16(units);
}

// Both are for text: other bytes don't survive.
std::string Base64Encode(lua_State* L) { return Base64::encode(requiredText(L)); }
std::string Base64Decode(lua_State* L) { return utf8::sanitise(Base64::decode(requiredBytes(L, 1, "text"))); }

std::optional<std::string> md5(lua_State* L) {
    // Numbers pass as strings in Lua and are hashed as their text; other types give no value.
    if (!lua_isstring(L, 1)) return {};
    return utf8::toUpper(MD5Helper::CalcMD5(LuaInterface::textAt(L, 1)));
}

template <auto convert> std::optional<std::string> zlib(lua_State* L) { // data, size of the result
    return convert(requiredBytes(L, 1, "data"), toInteger<std::int64_t>(lua_tonumber(L, 2)));
}

int GenRandomSeed() {
    const std::string digest =
        MD5Helper::CalcMD5(fmt::format("{:.15g},{}", KZTimeManager::GetSecondsFromEpoch(),
                                       OmbraEngine::Engine::current().systemInfo.deviceUniqueIdentifier));
    // Eight hex digits are the first four bytes of the digest.
    const auto firstBytes = static_cast<std::uint32_t>(std::stoul(digest.substr(0, 8), nullptr, 16));
    // The swap reads these bytes with the little end first, and the mask clears the sign bit. A
    // digest that starts with 010000ff gives 0xFF000001, then 0x7F000001, so the seed is never
    // negative.
    return static_cast<int>(__builtin_bswap32(firstBytes) & 0x7FFFFFFF);
}

} // namespace

Family encodingFunctions() {
    static constexpr Function all[]{
        entry<&Utf8ToUnicode>("Utf8ToUnicode"),
        entry<&UnicodeToUtf8>("UnicodeToUtf8"),
        entry<&Base64Encode>("Base64Encode"),
        entry<&Base64Decode>("Base64Decode"),
        entry<&md5>("md5"),
        entry<&zlib<&ZlibWrapper::compress>>("Compress"),
        entry<&zlib<&ZlibWrapper::uncompress>>("Uncompress"),
        entry<&GenRandomSeed>("GenRandomSeed"),
    };
    return all;
}

} // namespace GameUtil
