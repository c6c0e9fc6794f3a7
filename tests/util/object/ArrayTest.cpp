/*
 * Covers arrays with typed elements and several dimensions, byte arrays that share their storage,
 * and conversion between boxed values. Elements go in and out as boxes, so the checks read them
 * through their text. Wrong types, wrong numbers of indices and values out of range must each
 * raise their own kind of exception.
 */
#include "util/object/Array.h"
#include "util/object/ByteArray.h"
#include "util/object/Convert.h"

#include <cmath>
#include <gtest/gtest.h>

namespace {

// Wraps a value in a box of its exact type; 7 becomes an int and 7.5 a double.
template <class V> Ref<Object> box(V value) { return make<Box<V>>(value); }

using Indices = std::vector<std::int32_t>;

TEST(Array, HoldsElementsOfItsTypeInAllDimensions) {
    TypeInfo& integer = ValueType<std::int32_t>::get();
    const Ref<Array> grid = make<Array>(integer, Indices{2, 3});
    EXPECT_EQ(grid->ToString(), "System.Int32[,]");
    EXPECT_EQ(&grid->type(), &integer.MakeArrayType(2));
    EXPECT_EQ(as<Array>(static_cast<Object*>(grid.get())), grid.get());
    grid->SetValue(Indices{1, 2}, box(7));
    EXPECT_EQ(grid->GetValue(Indices{1, 2})->ToString(), "7");
    // Elements that were never set read as zero.
    EXPECT_EQ(grid->GetValue(Indices{0, 2})->ToString(), "0");
    EXPECT_THROW(grid->SetValue(Indices{0, 0}, box(7.5)), InvalidCastException);
    EXPECT_THROW(grid->GetValue(Indices{2, 0}), HostException);
    // One index for two dimensions is an error of the argument, unlike the index 2 above, which is
    // beyond the first length.
    EXPECT_THROW(grid->GetValue(Indices{1}), ArgumentException);
    // The lengths multiply to 2^40, which would wrap to 0 in 32 bits, so the product must be
    // checked before memory is taken.
    EXPECT_THROW(make<Array>(integer, Indices{1 << 20, 1 << 20}), ArgumentOutOfRangeException);
}

TEST(ByteArray, SharesItsBytes) {
    auto bytes = std::make_shared<std::vector<std::uint8_t>>(3);
    Ref<ByteArray> array = make<ByteArray>(bytes);
    (*bytes)[1] = 7;
    // The byte was changed through the outside pointer after the array was made, so the array
    // can't have copied it.
    EXPECT_EQ((*array->bytes)[1], 7);
}

TEST(Convert, RoundsHalvesToEvenAndRefusesWhatDoesNotFit) {
    // Gives the converted text or, on failure, the exception's name, which is the part of its
    // message before the colon.
    const auto toText = [](TypeInfo& type, const Ref<Object>& value) {
        try {
            return convertTo(type, *value)->ToString();
        } catch (const HostException& failure) {
            return std::string(failure.what()).substr(0, std::string(failure.what()).find(':'));
        }
    };
    TypeInfo &integer = ValueType<std::int32_t>::get(), &byte = ValueType<std::uint8_t>::get();
    // Halves go to the even neighbour: 2.5 to 2, 3.5 to 4. The range is checked after rounding, so
    // 255.4 fits a byte and 255.5, becoming 256, does not. The value 2^62 + 1 would lose its last
    // bit on a detour through double.
    const struct {
        TypeInfo& type;
        Ref<Object> value;
        const char* expected;
    } cases[] = {
        {integer, box(2.5), "2"},
        {integer, box(3.5), "4"},
        {integer, box(-0.5), "0"},
        {integer, box(std::string("12")), "12"},
        {integer, box(std::string("12x")), "FormatException"},
        {integer, box(3e9), "OverflowException"},
        {byte, box(255.4), "255"},
        {byte, box(255.5), "OverflowException"},
        {integer, box(std::nan("")), "OverflowException"},
        {ValueType<std::int64_t>::get(), box(std::uint64_t{1} << 62 | 1), "4611686018427387905"},
        {ValueType<bool>::get(), box(2), "True"},
        {ValueType<std::string>::get(), box(true), "True"},
        {ValueType<float>::get(), make<Object>(), "InvalidCastException"},
    };
    for (const auto& [type, value, expected] : cases)
        EXPECT_EQ(toText(type, value), expected) << value->ToString();
}

} // namespace
