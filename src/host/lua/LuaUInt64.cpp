/*
 * Carries unsigned 64-bit values through Lua as strings of 8 bytes. Each operation decodes its
 * operands with BytesToUInt64, works on the integer and encodes the result with UInt64ToBytes, so
 * the byte order is fixed in these two alone.
 */
#include "host/lua/LuaUInt64.h"

#include "util/ParseNumber.h"

constinit TypeInfo LuaUInt64::Type{describeStatic("LuaUInt64")};

std::string LuaUInt64::UInt64ToBytes(std::uint64_t value) {
    std::string bytes(8, '\0');
    for (char& byte : bytes) {
        // The cast keeps the lowest 8 bits: 0x0102 gives the bytes 02, 01 and six zeros.
        byte = static_cast<char>(value);
        value >>= 8;
    }
    return bytes;
}

std::uint64_t LuaUInt64::BytesToUInt64(std::string_view bytes) {
    if (bytes.size() < 8) throw ArgumentException("a 64-bit value is a string of 8 bytes");
    std::uint64_t value = 0;
    // Starts from the highest byte, at 7. Without the cast a signed char of 0xFF would widen to
    // all ones and spoil the bytes above it.
    for (std::size_t i = 8; i-- > 0;) value = value << 8 | static_cast<std::uint8_t>(bytes[i]);
    return value;
}

std::string LuaUInt64::Make(std::uint32_t high, std::uint32_t low) {
    return UInt64ToBytes(std::uint64_t{high} << 32 | low);
}

std::string LuaUInt64::FromString(std::string_view decimal) {
    return UInt64ToBytes(parseBareNumber<std::uint64_t>(decimal).value_or(0));
}

std::string LuaUInt64::FromDouble(double number) {
    // Written as a negation so that NaN gives 0 too, as negative numbers do. From 2^64 up the
    // conversion would be undefined, so the largest value is used.
    if (!(number > 0)) return UInt64ToBytes(0);
    return UInt64ToBytes(number < 0x1p64 ? static_cast<std::uint64_t>(number) : ~std::uint64_t{0});
}

double LuaUInt64::ToDouble(std::string_view v) { return static_cast<double>(BytesToUInt64(v)); }
std::string LuaUInt64::ToString(std::string_view v) { return std::to_string(BytesToUInt64(v)); }

std::string LuaUInt64::And(std::string_view left, std::string_view right) {
    return UInt64ToBytes(BytesToUInt64(left) & BytesToUInt64(right));
}
std::string LuaUInt64::Or(std::string_view left, std::string_view right) {
    return UInt64ToBytes(BytesToUInt64(left) | BytesToUInt64(right));
}
std::string LuaUInt64::Xor(std::string_view left, std::string_view right) {
    return UInt64ToBytes(BytesToUInt64(left) ^ BytesToUInt64(right));
}
std::string LuaUInt64::Not(std::string_view v) { return UInt64ToBytes(~BytesToUInt64(v)); }
