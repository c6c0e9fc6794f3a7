/*
 * Tests the conversion of doubles to integers, which drops the fraction, wraps what is too large
 * and gives 0 for infinities and NaN.
 */
#include "util/Numbers.h"

#include <gtest/gtest.h>
#include <limits>

TEST(Numbers, EveryDoubleHasAnInteger) {
    const double infinity = std::numeric_limits<double>::infinity();
    EXPECT_EQ(toInteger<std::int32_t>(-2.9), -2);
    EXPECT_EQ(toInteger<std::int32_t>(4294967297.0), 1); // low bits
    EXPECT_EQ(toInteger<std::uint8_t>(-1), 255);
    EXPECT_EQ(toInteger<std::int64_t>(-9223372036854775808.0), std::numeric_limits<std::int64_t>::min());
    // This is 2^64 - 2048, the largest double below 2^64.
    EXPECT_EQ(toInteger<std::uint64_t>(18446744073709549568.0), 18446744073709549568u);
    for (double bad : {infinity, -infinity, std::nan(""), 1e300}) EXPECT_EQ(toInteger<std::int64_t>(bad), 0);
    // Halves go to the even neighbour.
    EXPECT_EQ(roundToInteger<std::int32_t>(2.5), 2);
    EXPECT_EQ(roundToInteger<std::int32_t>(3.5), 4);
    EXPECT_EQ(roundToInteger<std::int32_t>(-2.6), -3);
}
