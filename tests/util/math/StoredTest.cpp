/*
 * Describes two small classes with stored fields and then reads and writes single floats in them
 * by name. A search starts at the given type and goes on to its bases; a colour member is reached
 * through its channel, as in "color.g". Fields bind either to a member or to a getter and setter,
 * and the lookup treats both alike.
 */
#include "util/math/Stored.h"

#include <gtest/gtest.h>

using namespace OmbraEngine;

namespace {

class Lamp : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    Color color() const { return m_color; }
    // Counts its calls, so the test can tell that a write went through the setter and how often.
    void setColor(Color color) { m_color = color, ++changes; }
    int changes = 0;
    bool on = false;

private:
    float m_range = 1;
    Color m_color{1, 1, 1, 1};
};
constinit TypeInfo Lamp::Type{describe<Lamp, Object>("Test.Lamp")};

std::span<const Field> Lamp::fields() {
    static constexpr Field all[]{stored<&Lamp::m_range>("range"),
                                 stored<&Lamp::color, &Lamp::setColor>("color"), stored<&Lamp::on>("on")};
    return all;
}

struct Spot : Lamp {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields() {
        static constexpr Field all[]{stored<&Spot::angle>("angle")};
        return all;
    }
    float angle = 30;
};
constinit TypeInfo Spot::Type{describe<Spot, Lamp>("Test.Spot")};

TEST(StoredFields, EachFloatIsFoundByItsNameUpTheBases) {
    Spot spot;
    FloatField::find(Spot::Type, "angle")->set(spot, 45);
    // Writing one channel has to keep the other three, and calls the setter just once.
    FloatField::find(Spot::Type, "color.g")->set(spot, 0.5f);
    EXPECT_EQ(spot.angle, 45);
    EXPECT_EQ(spot.color(), (Color{1, 0.5f, 1, 1}));
    EXPECT_EQ(spot.changes, 1);
    EXPECT_EQ(FloatField::find(Spot::Type, "range")->get(spot), 1);
    // A whole colour and a bool are no floats, colours have no x, and a float has no parts.
    for (const char* none : {"color", "color.x", "range.x", "on", "nothing", ""})
        EXPECT_FALSE(FloatField::find(Spot::Type, none)) << none;
    // The search goes up to the bases and never down to a derived type.
    EXPECT_FALSE(FloatField::find(Lamp::Type, "angle"));
}

} // namespace
