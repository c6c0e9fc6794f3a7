/*
 * Checks matrices, planes, quaternions, frustums, boxes, scalar helpers and animation curves
 * against hand-made values or against a second way to the same result. Tables of cases run through
 * one loop each, and the message printed on failure names the case. The tests share nothing but
 * one constant rotation. Most of the cases sit at limits: singular matrices, mirrored scales, NaN,
 * infinity, box edges and the places where floats round.
 */
#include "util/math/AnimationCurve.h"
#include "util/math/Frustum.h"
#include "util/math/Math.h"
#include "util/math/Ray.h"

#include <gtest/gtest.h>

namespace OmbraEngine {
namespace {

// An uneven rotation about all three axes, so that a swapped axis or sign can't cancel out
// unnoticed.
const Quaternion turn = Quaternion::Euler(20, 130, 70);

TEST(Matrix4x4, ProjectionsTakeTheirCornersToThoseOfTheCubeAndBack) {
    const struct {
        Matrix4x4 projection;
        // For a perspective the far corner grows with depth: 3 and 6 at near 2 become 6 and 12 at
        // far 4.
        Vector3 low, high; // left, bottom and near; right, top and far
    } cases[]{
        {Matrix4x4::Orthographic(-1, 3, -2, 6, 1, 5), {-1, -2, 1}, {3, 6, 5}},
        {Matrix4x4::Frustum(-1, 3, -2, 6, 2, 4), {-1, -2, 2}, {6, 12, 4}},
        {Matrix4x4::Perspective(90, 2, 1, 3), {-2, -1, 1}, {6, 3, 3}},
    };
    for (const auto& [projection, low, high] : cases) {
        EXPECT_EQ(projection.MultiplyPoint(low), -Vector3::one());
        EXPECT_EQ(projection.MultiplyPoint(high), Vector3::one());
        EXPECT_EQ(projection.inverse().MultiplyPoint(Vector3::one()), high);
        const FrustumPlanes planes = projection.frustumPlanes();
        // Low supplies left, bottom and near, and the far plane goes into w.
        EXPECT_EQ((Vector4{planes.left, planes.bottom, planes.near, planes.far}), low.withW(high.z));
    }
    // The w that later divides the point is its own depth, so cameras look along positive z here.
    EXPECT_EQ((Matrix4x4::Perspective(60, 1, 1, 100) * Vector4{1, 2, 7, 1}).w, 7);
}

TEST(Matrix4x4, AnyHasAnInverseUnlessItsDeterminantIsZero) {
    Matrix4x4 m{{{2, -1, 0, 3}, {1, 3, 2, -2}, {0, 1, -1, 4}, {5, 0, 2, 1}}};
    EXPECT_TRUE(approximately(m * m.inverse(), Matrix4x4::identity()));
    EXPECT_TRUE(approximately(m.transpose().inverse(), m.inverse().transpose()));
    // A rotation has determinant 1 and a translation changes nothing, which leaves the product of
    // the scales: 1 * 2 * -3 = -6.
    EXPECT_NEAR((m * Matrix4x4::TRS({1, 2, 3}, turn, {1, 2, -3})).determinant() / m.determinant(), -6, 1e-4f);
    // The last row is now the sum of the first two, so the rows are dependent and no inverse
    // exists. The zero matrix is returned for that.
    m.SetRow(3, m.GetRow(0) + m.GetRow(1));
    EXPECT_EQ(m.determinant(), 0);
    EXPECT_EQ(m.inverse(), Matrix4x4::zero());
}

TEST(Matrix4x4, APlacementIsMadeAnewFromItsParts) {
    // Mirrored scales have no unique parts: (1, -1, -1) equals a half turn about X. Hence the
    // rebuilt product is compared below, and not the rotation or the scale alone.
    for (Vector3 scale : {Vector3{1, 2, 3}, {1, -2, 3}, {-1, -2, -3}, {1, -1, -1}}) {
        const Matrix4x4 m = Matrix4x4::TRS({1, 2, 3}, turn, scale);
        EXPECT_TRUE(m.IsValidTRS());
        EXPECT_TRUE(approximately(m, Matrix4x4::Translate({1, 2, 3}) * Matrix4x4::Rotate(m.rotation()) *
                                         Matrix4x4::Scale(m.lossyScale())));
        // The first argument is a point and the second a normal, giving the plane x + y = 1. All
        // three points tried next fulfil it, while (2, 2, 0) lies on the side of the normal and
        // has to stay there even when the matrix mirrors.
        const Plane moved = m.TransformPlane(Plane::through({0, 1, 0}, {1, 1, 0}));
        for (Vector3 inPlane : {Vector3{0, 1, 0}, {1, 0, 0}, {1, 0, 1}})
            EXPECT_NEAR(moved.distanceTo(m.MultiplyPoint(inPlane)), 0, 1e-5f);
        EXPECT_GT(moved.distanceTo(m.MultiplyPoint({2, 2, 0})), 0);
    }
    // Scaling after a turn shears, a zero scale loses an axis, a perspective has a last row of its
    // own, and NaN is no place.
    for (const Matrix4x4& none :
         {Matrix4x4::Scale({1, 2, 3}) * Matrix4x4::Rotate(turn), Matrix4x4::Scale({1, 0, 1}),
          Matrix4x4::Perspective(60, 1, 1, 9), Matrix4x4::Translate({NAN, 0, 0})})
        EXPECT_FALSE(none.IsValidTRS()) << none.ToString();
}

TEST(Quaternion, StepsTowardsAnother) {
    // The goal is 100 degrees away from turn. Negating all four components gives the same
    // rotation, so steps must still take the short way to it.
    const Quaternion to = turn * Quaternion::Euler(0, 100, 0), negated{-to.x, -to.y, -to.z, -to.w};
    // A step of -30 moves away, to 130 degrees from the goal, and 500 stops at the goal.
    for (float step : {30.f, -30.f, 100.f, 500.f})
        EXPECT_NEAR(Quaternion::Angle(Quaternion::RotateTowards(turn, negated, step), to),
                    std::max(100 - step, 0.f), 1e-3f);
    EXPECT_NEAR(Quaternion::Angle(Quaternion::Lerp(turn, negated, 0.5f), to), 50, 1e-3f);
}

// Else nobody who turns towards a goal would ever see that he has reached it.
TEST(Quaternion, IsKeptByANodeAsItWasMade) {
    for (int degrees = 0; degrees < 360; ++degrees) {
        const Quaternion goal = Quaternion::Euler(30, float(degrees), 0);
        EXPECT_EQ(goal.normalized(), goal) << degrees;
    }
}

TEST(Frustum, HoldsWhatACameraSees) {
    // The camera stands at x = 10 and looks along positive x; its inverse takes world points into
    // its own space before the projection.
    const Matrix4x4 camera = Matrix4x4::LookAt({10, 0, 0}, {20, 0, 0}, Vector3::up());
    const Frustum frustum(Matrix4x4::Perspective(90, 1, 1, 100) * camera.inverse());
    // Each centre gets a cube of side 1. The near plane is at x = 11, so a cube at 10.6 reaches it
    // with 11.1 and one at 10.4 ends at 10.9. At 20 the cube extends to depth 10.5, where the view
    // is 10.5 high: 10.9 - 0.5 is inside, 11.1 - 0.5 is not.
    const std::pair<Vector3, bool> cases[]{
        {{20, 0, 0}, true},     {{0, 0, 0}, false},   {{10.6f, 0, 0}, true},  {{10.4f, 0, 0}, false},
        {{110.4f, 0, 0}, true}, {{111, 0, 0}, false}, {{20, 10.9f, 0}, true}, {{20, 11.1f, 0}, false},
        {{20, -12, 0}, false},  {{20, 0, 12}, false}, {{20, 0, -12}, false},  {{20, NAN, 0}, false},
    };
    for (const auto& [center, seen] : cases)
        EXPECT_EQ(frustum.intersects(Bounds::fromSize(center, Vector3::one())), seen) << center.ToString();
    // The frustum lies wholly within this box, so no corner of the box is inside it.
    EXPECT_TRUE(frustum.intersects(Bounds::fromSize({}, Vector3::one() * 1000)));
}

TEST(Bounds, IsEnteredByRays) {
    const Bounds box = Bounds::fromCorners({0, 0, 0}, {2, 2, 2});
    // A miss is written as -1. Starting inside gives 0, and gliding along an edge counts as a hit.
    // The direction (3, 4, 0) has length 5 and reaches the box after one such step, so distances
    // are in units of space.
    const std::pair<Ray, float> cases[]{
        {{{-3, 1, 1}, {1, 0, 0}}, 3},   {{{5, 1, 1}, {-1, 0, 0}}, 3},  {{{1, 1, 1}, {0, 1, 0}}, 0},
        {{{-3, 2, 0}, {1, 0, 0}}, 3},   {{{-3, -3, 1}, {3, 4, 0}}, 5}, {{{-3, 1, 1}, {-1, 0, 0}}, -1},
        {{{-3, 1, 1}, {1, 1, 0}}, -1},  {{{-3, 3, 1}, {1, 0, 0}}, -1}, {{{-3, 1, 1}, {}}, -1},
        {{{NAN, 1, 1}, {1, 0, 0}}, -1},
    };
    for (const auto& [ray, distance] : cases)
        EXPECT_NEAR(box.distanceAlong(ray).value_or(-1), distance, 1e-5f) << ray.ToString();
}

TEST(Bounds, ContainsWhatItIncludedInSpiteOfRounding) {
    Bounds box;
    // A default box already holds the origin, which must stay inside while the points drift away
    // in x and y and swing in z.
    for (float i = 1; i < 500; ++i) {
        const Vector3 point{i * 0.37f, -i * i / 7, std::sin(i) * i};
        box.Include(point);
        ASSERT_TRUE(box.Contains(point) && box.Contains({})) << i;
    }
}

TEST(Bounds, TransformedIsTheBoxAroundItsCorners) {
    const Matrix4x4 m = Matrix4x4::TRS({1, 2, 3}, turn, {1, -2, 0.5f});
    // Begins at the first transformed corner with no size, as a default box would bring in the
    // origin too.
    Bounds around{m.MultiplyPoint({}), {}};
    for (float x : {0, 1})
        for (float y : {0, 2})
            for (float z : {0, 3}) around.Include(m.MultiplyPoint({x, y, z}));
    EXPECT_EQ(Bounds::fromCorners({}, {1, 2, 3}).transformed(m), around);
}

TEST(Scalars, StayWithinTheirRanges) {
    EXPECT_EQ(repeat(-0.5f, 2), 1.5f);
    // Adding 2 to -1e-10 rounds to 2, which is outside the range; such a value gives 0, as do
    // infinity and NaN.
    for (float odd : {-1e-10f, INFINITY, NAN}) EXPECT_EQ(repeat(odd, 2), 0);
    // The factor 7 is cut to 1. Computing a + (b - a) would give 0 here, because 0.1 is lost
    // beside 1e8, so the end has to be met exactly.
    EXPECT_EQ(lerp(1e8f, 0.1f, 7), 0.1f);
    // NaN and negatives become 0, 9 is cut to 255, and 0.5 * 255 = 127.5 rounds up to 128.
    EXPECT_EQ((Color{NAN, -1, 9, 0.5f}.toColor32()), (Color32{0, 0, 255, 128}));
    EXPECT_FALSE(isFinite(Vector3{0, INFINITY, 0}));
    // Each component is finite, but their sum or squares would overflow, so neither can serve as
    // the check.
    EXPECT_TRUE(isFinite(Vector3::one() * 3e38f));
}

TEST(Scalars, TheSpringDoesNotDependOnTheLengthOfItsSteps) {
    float velocity = 0, stepped = 0, atOnce = 0;
    // Ten steps of 0.1 must end with the same value and velocity as the single step of 1 below.
    for (int i = 0; i < 10; ++i) stepped = smoothDamp(stepped, 10.f, velocity, 0.5f, 0.1f);
    EXPECT_NEAR(stepped, smoothDamp(0.f, 10.f, atOnce, 0.5f, 1), 1e-4f);
    EXPECT_NEAR(velocity, atOnce, 1e-4f);
    EXPECT_TRUE(stepped > 9 && stepped < 10) << stepped;
}

TEST(AnimationCurve, FollowsItsTangents) {
    // A key is time, value, slope before and slope after. Slopes 0 at 0 and 12 at 2 are those of
    // the cube of time, so the curve between is exactly that. The infinite slope holds 8 until the
    // key at 3 takes over.
    const AnimationCurve cubed({{0, 0, 0, 0}, {2, 8, 12, INFINITY}, {3, -1}});
    for (float time : {0.5f, 1.f, 1.5f}) EXPECT_FLOAT_EQ(cubed.Evaluate(time), time * time * time);
    EXPECT_EQ(cubed.Evaluate(2.99f), 8); // a step
    EXPECT_EQ(cubed.Evaluate(3), -1);
}

} // namespace
} // namespace OmbraEngine
