/*
 * Checks 64-bit whole numbers kept as strings of eight bytes, since a Lua number, being a double,
 * holds them exactly only up to 2^53. The table compares results as decimal text, which shows all
 * digits.
 */
#include "host/lua/LuaUInt64.h"

#include <gtest/gtest.h>

TEST(LuaUInt64, CarriesWhatALuaNumberCanNot) {
    using namespace std::string_literals;
    const std::string all(8, '\xFF'), none(8, '\0');
    // Make takes the high half first, but the bytes begin with the lowest. The suffix s keeps the
    // zero bytes inside the literal.
    EXPECT_EQ(LuaUInt64::Make(1, 2), "\2\0\0\0\1\0\0\0"s);
    // The first eight bytes are read and the rest is ignored; fewer than eight throw.
    EXPECT_EQ(LuaUInt64::BytesToUInt64(LuaUInt64::Make(0x8899AABB, 0xCCDDEEFF) + "more"),
              0x8899AABBCCDDEEFFu);
    EXPECT_THROW(LuaUInt64::BytesToUInt64("7 bytes"), ArgumentException);

    // Text that is too large gives 0, whereas a double that is too large gives the highest value.
    // For And, the halves 3 and 1 share 1, and 5 and 4 share 4: 4294967296 + 4.
    const struct {
        std::string value;
        const char* text;
    } cases[] = {
        {LuaUInt64::FromString("18446744073709551615"), "18446744073709551615"},
        {LuaUInt64::FromString("18446744073709551616"), "0"},
        {LuaUInt64::FromString("12x"), "0"},
        {LuaUInt64::FromString(""), "0"},
        {LuaUInt64::FromDouble(2.9), "2"},
        {LuaUInt64::FromDouble(-1.5), "0"},
        {LuaUInt64::FromDouble(std::numeric_limits<double>::quiet_NaN()), "0"},
        {LuaUInt64::FromDouble(1e30), "18446744073709551615"},
        {LuaUInt64::Not(none), "18446744073709551615"},
        {LuaUInt64::And(LuaUInt64::Make(3, 5), LuaUInt64::Make(1, 4)), "4294967300"},
        {LuaUInt64::Or(LuaUInt64::Make(1, 1), LuaUInt64::Make(0, 2)), "4294967299"},
        {LuaUInt64::Xor(all, LuaUInt64::Not(LuaUInt64::FromDouble(6))), "6"},
    };
    for (const auto& [value, text] : cases) EXPECT_EQ(LuaUInt64::ToString(value), text);
    // The highest value needs 64 bits and a double has 53, so it is rounded up to 2^64.
    EXPECT_EQ(LuaUInt64::ToDouble(all), 0x1p64);
}
