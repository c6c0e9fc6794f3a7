/*
 * Pins down the conventions of the rotations and placements: a left-handed frame, Euler angles
 * applied as Z, X, Y, and matrices whose inverse undoes them. Results are compared by what they do
 * to vectors or by the angle between rotations, since different numbers may describe one rotation.
 * Every direction is tried against every other, including nearly opposite ones. The last test
 * covers the text and the tolerant equality of boxed values.
 */
#include "util/math/Math.h"
#include "util/object/Box.h"

#include <gtest/gtest.h>

namespace OmbraEngine {
namespace {

// Measures the distance between the points, so one tolerance covers all three components together.
void expectNear(Vector3 a, Vector3 b, float tolerance = 2e-6f) {
    EXPECT_LE((a - b).length(), tolerance) << a.ToString() << " isn't " << b.ToString();
}

// The last two nearly oppose forward and up. There the cross product almost vanishes, and a
// rotation axis taken from it would be mostly rounding error.
const Vector3 directions[] = {Vector3::right(),      Vector3::up(),      Vector3::forward(),
                              -Vector3::right(),     -Vector3::up(),     -Vector3::forward(),
                              {0.48f, -0.6f, 0.64f}, {1e-4f, 1e-4f, -1}, {0, -1, 2e-7f}};

TEST(Quaternion, TurnsInTheLeftHandedFrame) {
    expectNear(Quaternion::AngleAxis(90, Vector3::up()) * Vector3::forward(), Vector3::right());
    expectNear(Quaternion::AngleAxis(90, Vector3::right()) * Vector3::up(), Vector3::forward());
    // The axis has length 5: only its direction may count.
    expectNear(Quaternion::AngleAxis(90, {0, 0, 5}) * Vector3::right(), Vector3::up());
    // About Z first, then X, then Y.
    expectNear(Quaternion::Euler(0, 90, 90) * Vector3::right(), Vector3::up());
    // X takes up to forward, then Y takes forward to right. The other way round, Y would leave up
    // alone and X would end at forward.
    expectNear(Quaternion::Euler(90, 90, 0) * Vector3::up(), Vector3::right());
    expectNear(Quaternion::Euler(90, 0, 90) * Vector3::right(), Vector3::forward());
}

TEST(Quaternion, ComesBackFromItsEulerAngles) {
    // At 90 and 270 degrees about X the other two axes fall together; the values close by test the
    // change from one formula to another.
    for (float x : {0.f, 30.f, 89.f, 89.99f, 90.f, 100.f, 180.f, 270.f, 270.01f, -45.f})
        for (float y : {0.f, 45.f, 180.f, 300.f, -90.f})
            for (float z : {0.f, 10.f, 90.f, 200.f, -1.f}) {
                const Quaternion q = Quaternion::Euler(x, y, z);
                const Vector3 angles = q.eulerAngles();
                // Compares the rotations, as an X of 100 may well come back as another set of
                // angles.
                EXPECT_LT(Quaternion::Angle(q, Quaternion::Euler(angles)), 1e-4f)
                    << x << ' ' << y << ' ' << z;
                // A tiny negative angle plus 360 can round to 360 itself, which is out of range.
                for (float angle : {angles.x, angles.y, angles.z})
                    EXPECT_TRUE(angle >= 0 && angle < 360) << angle;
            }
    expectNear(Quaternion::Euler(-30, 200, 10).eulerAngles(), {330, 200, 10}, 1e-4f);
    // With X at 90, Y and Z turn about the same axis, so just their difference 50 - 20 = 30
    // remains. It is given to Y, and Z reads 0.
    expectNear(Quaternion::Euler(90, 50, 20).eulerAngles(), {90, 30, 0}, 1e-4f);
    expectNear(Quaternion{}.eulerAngles(), {});
}

TEST(Quaternion, TurnsOneDirectionToAnother) {
    for (Vector3 from : directions)
        for (Vector3 to : directions) {
            // Neither function may depend on the lengths: one vector is three times too long, the
            // other below a hundred times too short.
            expectNear(Quaternion::FromToRotation(from * 3, to) * from.normalized(), to.normalized());

            const Quaternion look = Quaternion::LookRotation(from * 0.01f, to);
            expectNear(look * Vector3::forward(), from.normalized());
            // In this frame up cross forward points right. If both are nearly parallel, no right
            // side is defined by them, so it isn't compared.
            const Vector3 side = cross(to, from);
            if (side.length() > 0.01f) expectNear(look * Vector3::right(), side.normalized(), 1e-4f);
        }
    // Many axes turn a vector to its opposite. This expects the half turn about up, which keeps up
    // where it was.
    expectNear(Quaternion::FromToRotation(Vector3::forward(), -Vector3::forward()) * Vector3::up(),
               Vector3::up());
    // A zero vector has no direction, and each of these answers with no rotation.
    EXPECT_EQ(Quaternion::LookRotation({}), Quaternion::identity());
    EXPECT_EQ(Quaternion::FromToRotation({}, Vector3::up()), Quaternion::identity());
    EXPECT_EQ(Quaternion::AngleAxis(50, {}), Quaternion::identity());
}

TEST(Quaternion, SlerpTakesTheShortWayEvenly) {
    // From 350 to 90 the short way leads through 0 and measures 100 degrees, not 260.
    const Quaternion a = Quaternion::Euler(0, 350, 0), b = Quaternion::Euler(0, 90, 0);
    for (float t : {0.f, 0.25f, 0.5f, 1.f})
        EXPECT_NEAR(Quaternion::Angle(a, Quaternion::Slerp(a, b, t)), 100 * t, 1e-4f);
    EXPECT_EQ(Quaternion::Slerp(a, b, 7), Quaternion::Slerp(a, b, 1));
    // The cosine of so small an angle rounds to 1 in a float, so an angle taken from it alone
    // would read 0.
    EXPECT_NEAR(Quaternion::Angle(a, a * Quaternion::Euler(0.01f, 0, 0)), 0.01f, 1e-4f);
}

TEST(Matrix4x4, InverseUndoesPlacement) {
    const Vector3 point{3, -4, 5};
    // The second scale mirrors. The third has a determinant of about 1e-12, which mustn't be
    // mistaken for zero.
    for (Vector3 scale : {Vector3{1, 1, 1}, {2, 0.5f, -3}, {1e-4f, 1e-4f, 1e-4f}}) {
        const Quaternion turn = Quaternion::Euler(20, 130, 70);
        const Matrix4x4 placed = Matrix4x4::TRS({10, 20, 30}, turn, scale);
        expectNear(placed.MultiplyPoint3x4(point) - Vector3{10, 20, 30},
                   turn * Vector3{point.x * scale.x, point.y * scale.y, point.z * scale.z}, 1e-5f);
        const Matrix4x4 parent = Matrix4x4::TRS({1, 2, 3}, Quaternion::Euler(5, 6, 7), {1, 2, 3});
        const Matrix4x4 both = parent * placed; // turned and unevenly scaled twice: askew
        expectNear(both.MultiplyPoint3x4(point), parent.MultiplyPoint3x4(placed.MultiplyPoint3x4(point)),
                   1e-4f);
        const Matrix4x4 none = both.inverse() * both;
        for (int row = 0; row < 4; ++row)
            for (int column = 0; column < 4; ++column) {
                // The last column of the inverse is the translation divided by the scale, and its
                // error grows likewise: at a scale of 1e-4 the tolerance is 0.1.
                const float tolerance = column == 3 ? 1e-5f / std::abs(scale.y) : 1e-5f;
                EXPECT_NEAR(none(row, column), row == column, tolerance) << row << ' ' << column;
            }
    }
}

TEST(Matrix4x4, InverseOfAFlatPlacementKeepsTheOtherAxes) {
    const Quaternion turn = Quaternion::Euler(20, 130, 70);
    // A Z scale of 0 makes the determinant zero, yet X and Y can still be recovered: (5, 6, 7)
    // comes back as (5, 6, 0).
    const Matrix4x4 flat = Matrix4x4::TRS({1, 2, 3}, turn, {2, 4, 0});
    expectNear(flat.inverse().MultiplyPoint3x4(flat.MultiplyPoint3x4({5, 6, 7})), {5, 6, 0}, 1e-5f);
    // A turned child of a flat parent is flat but for rounding errors.
    const Matrix4x4 child = flat * Matrix4x4::TRS({}, Quaternion::Euler(40, 50, 60), Vector3::one());
    // Dividing by a scale that is nearly zero from rounding would give enormous values; the bound
    // of 10 shows that the axis was dropped.
    EXPECT_LT(child.inverse().MultiplyVector(Vector3::one()).length(), 10);
    EXPECT_EQ(Matrix4x4::TRS({}, turn, {}).inverse().MultiplyPoint3x4({5, 6, 7}), Vector3::zero());
}

TEST(Values, ReadAndCompareInTheirBoxes) {
    EXPECT_EQ(make<Box<Vector3>>(Vector3{1, 2, 3.14f})->ToString(), "(1.0, 2.0, 3.1)");
    EXPECT_EQ(make<Box<Quaternion>>(Quaternion::identity())->ToString(), "(0.0, 0.0, 0.0, 1.0)");
    EXPECT_EQ(make<Box<Color>>(Color{1, 0.5f, 0.25f, 1})->ToString(), "(1.000, 0.500, 0.250, 1.000)");
    // The values differ by about 1e-6, which still counts as equal, while 1e-4 does not.
    const Ref<Object> a = make<Box<Vector3>>(Vector3{1, 2, 3}),
                      b = make<Box<Vector3>>(Vector3{1, 2, 3.000001f});
    EXPECT_TRUE(a->Equals(b.get()));
    EXPECT_FALSE(a->Equals(make<Box<Vector3>>(Vector3{1, 2, 3.0001f}).get()));
    // At a length of about 8.5e-6 the vector is too short to have a direction and becomes zero.
    EXPECT_EQ((Vector3{6e-6f, 0, 6e-6f}.normalized().length()), 0);
}

} // namespace
} // namespace OmbraEngine
