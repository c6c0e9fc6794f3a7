/*
 * Shapes a cubic Bezier curve like a throw under gravity. CalculateCurve works out the flight time
 * and the landing direction and stores four control points, which GetCurvePositionDirection then
 * evaluates. A change to m_smoothLevel or gravityAcceleration shows only after CalculateCurve runs
 * again.
 */
#include "util/math/ProjectileCurve.h"

#include "util/math/Bezier.h"

#include <algorithm>

void ProjectileCurve::CalculateCurve(Vector3 origin, Vector3 direction, Vector3 target) {
    startPos = origin;
    endPos = target;

    const Vector3 launch = direction.normalized(), way = target - origin;
    const Vector3 levelLaunch{launch.x, 0, launch.z}, levelWay{way.x, 0, way.z};
    const bool isUpright = levelLaunch.length() <= OmbraEngine::shortestDirection;
    const float slope = isUpright ? 0 : launch.y / levelLaunch.length();
    // Solves way.y = distance * slope - gravity * time² / 2 for the time. A level distance of 4.9
    // at slope 1 and equal height takes 1 second. A target above the line of launch gives the root
    // of a negative number, a NaN, which isnormal turns down along with 0 and infinity.
    const float flightTime = std::sqrt(2 * (levelWay.length() * slope - way.y) / gravityAcceleration);
    if (isUpright || !std::isnormal(flightTime)) {
        // Inner points at the thirds make the line run at an even pace.
        startTangent = origin + way / 3;
        endTangent = target - way / 3;
        return;
    }

    // Seen from above, it lands as it started, mirrored about the way to the target.
    const float speed = levelWay.length() / flightTime;
    const Vector3 velocity = levelLaunch.normalized() * speed, ahead = levelWay.normalized();
    Vector3 landing = 2 * dot(velocity, ahead) * ahead - velocity;
    // In the example above, 4.9 - 9.8 = -4.9: it comes down as steeply as it rose.
    landing.y = slope * speed - gravityAcceleration * flightTime;

    const float handle = way.length() * m_smoothLevel;
    // A slope of 2 halves the first handle, a slope of 0.5 the second.
    startTangent = origin + launch * (handle / std::max(1.0f, slope));
    endTangent = target - landing.normalized() * (handle * std::min(1.0f, slope));
}

void ProjectileCurve::GetCurvePositionDirection(float t, Vector3& position, Vector3& direction) const {
    position = MapEditor::Bezier::GetPoint(startPos, startTangent, endTangent, endPos, t);
    direction = MapEditor::Bezier::GetFirstDerivative(startPos, startTangent, endTangent, endPos, t);
}
