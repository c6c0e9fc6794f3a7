#pragma once

#include "util/object/TypeInfo.h"

// Unsigned 64-bit integers in Lua, whose numbers can't hold them: strings of 8 bytes, the lowest first. Equal
// values are equal strings; everything else that scripts do with them is here.
struct LuaUInt64 {
    static TypeInfo Type;

    static std::string UInt64ToBytes(std::uint64_t value);
    static std::uint64_t BytesToUInt64(std::string_view bytes); // the first 8; throws when there are fewer

    static std::string Make(std::uint32_t high, std::uint32_t low);
    static std::string FromString(std::string_view decimal); // 0 when it is no such number
    static std::string FromDouble(double number);            // truncated, and kept within the range
    static double ToDouble(std::string_view v);
    static std::string ToString(std::string_view v);

    static std::string And(std::string_view left, std::string_view right);
    static std::string Or(std::string_view left, std::string_view right);
    static std::string Xor(std::string_view left, std::string_view right);
    static std::string Not(std::string_view v);
};
