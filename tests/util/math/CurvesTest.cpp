/*
 * Evaluates gradients, cubic Bezier curves and projectile curves at chosen parameters and compares
 * them with values worked out by hand. The gradient test goes on to change a clone, so its later
 * checks depend on the keys set before. The projectile curves are judged by their two inner
 * handles and by position and velocity at the end.
 */
#include "util/math/Bezier.h"
#include "util/math/GradientWrapper.h"
#include "util/math/ProjectileCurve.h"

#include <gtest/gtest.h>

namespace OmbraEngine {
namespace {

TEST(Gradient, RunsStraightBetweenItsKeysAndItsCopiesAreTheirOwn) {
    GradientWrapper dusk;
    EXPECT_EQ(dusk.Evaluate(0.3f), Color::white());
    // The colour keys come out of order on purpose. At 0.5, halfway between red at 0.25 and blue
    // at 0.75, both are mixed equally, and the separate alpha keys give 0.5.
    dusk.SetKeys({{{Color::blue(), 0.75f}, {Color::red(), 0.25f}}}, {{{0, 0}, {1, 1}}});
    const std::pair<float, Color> cases[]{
        {-1, {1, 0, 0, 0}}, {0.25f, {1, 0, 0, 0.25f}}, {0.5f, {0.5f, 0, 0.5f, 0.5f}}, {2, {0, 0, 1, 1}}};
    for (const auto& [time, color] : cases) EXPECT_EQ(dusk.Evaluate(time), color) << time;

    GradientWrapper faint = dusk.Clone();
    // Passing nullopt leaves the colour keys as they were; the single alpha key then holds for all
    // times.
    faint.SetKeys(std::nullopt, {{{0.125f, 0}}});
    EXPECT_EQ(faint.Evaluate(1), (Color{0, 0, 1, 0.125f}));
    EXPECT_EQ(dusk.Evaluate(1), Color::blue());
    EXPECT_THROW(faint.SetKeys(std::nullopt, {{{1, NAN}}}), ArgumentException);
}

TEST(Bezier, HasItsPointsDirectionsAndSides) {
    using namespace MapEditor::Bezier;
    const Vector3 a{1, 0, 0}, b{1, 8, 0}, c{1, 8, 8}, d{9, 0, 8};
    EXPECT_EQ(GetPoint(a, b, c, d, -1), a);
    // At 0.5 the four points weigh 1/8, 3/8, 3/8 and 1/8, so x is (1 + 3 + 3 + 9) / 8 = 2.
    EXPECT_EQ(GetPoint(a, b, c, d, 0.5f), (Vector3{2, 6, 4}));
    EXPECT_EQ(GetPoint(a, b, c, d, 2), d);
    EXPECT_EQ(GetFirstDerivative(a, b, c, d, 0.5f), (Vector3{6, 0, 12}));
    EXPECT_EQ(GetXZOthogonalVector({0, 5, 0}, {2, -3, 0}), (Vector3{0, 0, 1}));
    // These points differ in height alone, which leaves no direction in the XZ plane to be
    // perpendicular to.
    EXPECT_EQ(GetXZOthogonalVector(a, b), Vector3{});
}

TEST(ProjectileCurve, BendsLikeAThrowOrElseGoesStraight) {
    // Handles are relative to the origin. In the first two rows they lie 5 along the throw, half
    // of the way of 10; in the others they divide the straight way into thirds.
    const struct {
        Vector3 direction, way, firstHandle, secondHandle;
    } cases[]{
        {{1, 1, 0}, {10, 0, 0}, {3.5355f, 3.5355f, 0}, {6.4645f, 3.5355f, 0}},
        {{3, 5, 4}, {10, 0, 0}, {2.1213f, 3.5355f, 2.8284f}, {7.8787f, 3.5355f, 2.8284f}}, // aside and back
        {{0, 1, 0}, {9, 0, 0}, {3, 0, 0}, {6, 0, 0}},                                      // straight up
        {{1, 0, 0}, {9, 0, 0}, {3, 0, 0}, {6, 0, 0}},                                      // in no time
        {{1, 1, 0}, {3, 9, 0}, {1, 3, 0}, {2, 6, 0}},                                      // too high
    };
    const Vector3 origin{20, 1, -4};
    for (const auto& [direction, way, firstHandle, secondHandle] : cases) {
        const ProjectileCurve curve(origin, direction, origin + way);
        EXPECT_LT(distanceBetween(curve.GetStartTangent(), origin + firstHandle), 1e-3f)
            << direction.ToString();
        EXPECT_LT(distanceBetween(curve.GetEndTangent(), origin + secondHandle), 1e-3f)
            << direction.ToString();
        Vector3 position, velocity;
        curve.GetCurvePositionDirection(1, position, velocity);
        EXPECT_EQ(position, origin + way);
        // A cubic curve ends with three times the step from its second handle to its end.
        EXPECT_LT(distanceBetween(velocity, 3 * (way - secondHandle)), 1e-2f);
    }
}

} // namespace
} // namespace OmbraEngine
