/*
 * Feeds chosen bit patterns, read as doubles, to the six ID tests and expects at most one of them
 * to say yes to a pattern.
 */
#include "game/ID_FILTER.h"

#include <gtest/gtest.h>

TEST(ID_FILTER, ReadsTheKindFromTheBitsOfTheNumber) {
    constexpr bool (*tests[])(double) = {ID_FILTER::ISPLAYERID, ID_FILTER::ISNPCID,
                                         ID_FILTER::ISMATTERID, ID_FILTER::ISSUBOBJECTID,
                                         ID_FILTER::ISDYNBLDID, ID_FILTER::ISMODELPROXYRENDERMODEL};
    const struct {
        double id;
        int kind; // which of the tests says yes
    } cases[] = {
        {std::bit_cast<double>(std::uint64_t{1}), 0},
        {std::bit_cast<double>(0x01FF'FFFF'FFFF'FFFF), 1},
        {std::bit_cast<double>(0x0200'0000'0000'0001), 2},
        {std::bit_cast<double>(0x0300'0000'0000'0001), 3},
        {std::bit_cast<double>(0x0400'0000'0000'0001), 4},
        {-0.0, 5},
        {1.0, -1},
    };
    // A kind of -1 equals no index, so 1.0, an ordinary number, must be refused by all six tests.
    for (const auto& [id, kind] : cases)
        for (int i = 0; i < 6; ++i) EXPECT_EQ(tests[i](id), i == kind) << id << " test " << i;
}
