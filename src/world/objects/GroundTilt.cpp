/*
 * Finds the slope from two rays, takes its normal as the body's up, limits how far that may turn
 * in this frame, and turns the body to it. The last up, its angle and both ground heights carry
 * over to the next call, so adjust expects one call a frame with that frame's dt.
 */
#include "world/objects/GroundTilt.h"

#include "engine/Engine.h"
#include "engine/physics/Physics.h"
#include "util/math/Angles.h"
#include "world/Facing.h"
#include "world/KZUtility.h"

using namespace OmbraEngine;

// From the rear to the front; zero without ground.
Vector3 GroundTilt::slopeUnder(Vector3 position, Vector3 toFrontFoot, float reach, float dt) {
    const auto groundAt = [&](Vector3 foot) -> std::optional<Vector3> { // as seen from the body
        const auto hit =
            enginePart<Physics>().Raycast({position + foot + Vector3::up() * reach, -Vector3::up()},
                                          2 * reach, KZUtility::SupportPlaneRaycastMask);
        if (!hit) return {};
        return hit->point - position;
    };
    std::optional<Vector3> front = groundAt(toFrontFoot), rear = groundAt(-toFrontFoot);
    // With ground under one foot only, the slope runs between that foot and the body, and the
    // smoothed heights stay as they are.
    if (!front || !rear) return front.value_or(Vector3()) - rear.value_or(Vector3());

    constexpr float smoothHeightSpeed = 4;
    front->y = m_lastFrontDiffY = lerp(m_lastFrontDiffY, front->y, dt * smoothHeightSpeed);
    rear->y = m_lastRearDiffY = lerp(m_lastRearDiffY, rear->y, dt * smoothHeightSpeed);

    // At a step one foot is much farther off than the other, and only the nearer one is trusted.
    const float a = std::abs(front->y), b = std::abs(rear->y);
    // True when one is over three times the other: 0.5 and 0.1 give 0.4 > 0.2, and the foot at 0.1
    // decides.
    if (std::abs(a - b) > 2 * std::fmin(a, b)) return a > b ? -*rear : *front;
    return *front - *rear;
}

void GroundTilt::adjust(Transform& body, float feetGap, float reach, float dt) {
    const Vector3 ahead = Facing::level(body.forward()), right = body.right();
    const auto leanOf = [&](Vector3 up) {
        return std::copysign(angleBetween(Vector3::up(), up), dot(ahead, up));
    };

    Vector3 up = cross(slopeUnder(body.position(), ahead * feetGap, reach, dt), right).normalized();
    if (up == Vector3::zero()) up = Vector3::up();
    const float change = std::abs(leanOf(up) - m_lastUpAngle);
    // At 90 degrees a second and dt 0.02 only 1.8 degrees are allowed, so a change of 6 goes 0.3
    // of the way.
    if (dt * maxSpeed < change) up = slerp(m_lastUp, up, dt * maxSpeed / change);

    m_lastUp = up;
    m_lastUpAngle = leanOf(up);
    // Without right.y the body pitches but does not roll.
    Facing::turn(body, cross({right.x, 0, right.z}, up));
}
