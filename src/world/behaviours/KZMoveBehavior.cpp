/*
 * Moves the owner in a straight line at an even speed. SetData fixes the goal, the distance left
 * and the slope; Tick then takes one step from the present position, shortens that distance by it,
 * and returns true once the object stands on the goal.
 */
#include "world/behaviours/KZMoveBehavior.h"

#include "world/KZUtility.h"

#include <algorithm>

using namespace OmbraEngine;

constinit TypeInfo KZMoveBehavior::Type{describe<KZMoveBehavior, KZBehavior>("KZMoveBehavior")};

void KZMoveBehavior::SetData(Vector3 vDest, float s, bool isOnGround, const SceneNode*) {
    if (!KZObj() || !isFinite(vDest) || std::isnan(s)) return;
    const Vector3 way = vDest - KZObj()->transform()->position();
    m_vDest = vDest;
    m_fDist = way.length();
    m_fRise = way.normalized().y;
    m_fSpeed = s;
    m_isOnGround = isOnGround;
}

bool KZMoveBehavior::Tick(float dt) {
    KZObjectComponent* owner = KZObj();
    if (!owner || !m_vDest) return true;
    Transform& body = *owner->transform();
    const float step = m_fSpeed * dt;
    // Put this way round, a step that is NaN also ends the move at the goal.
    if (!(m_fDist > step)) {
        body.setPosition(*m_vDest);
        return true;
    }
    const Vector3 start = body.position();
    Vector3 position = start;
    // On the ground it goes in short strides, or a long frame would take it below an arched bridge.
    const float strides = m_isOnGround ? std::clamp(std::ceil(step / 0.25f), 1.0f, 1000.0f) : 1;
    // A step of 1 makes four strides of 0.25, and the ground is sought from the height that the
    // stride before has reached.
    for (float i = 1; i <= strides; ++i) {
        const float height = position.y + m_fRise * step / strides;
        position = lerp(start, *m_vDest, step / m_fDist * (i / strides)); // so that no rounding adds up
        if (m_isOnGround)
            position.y = KZUtility::GetSupportPlaneGlobalHeight({position.x, height, position.z});
    }
    m_fDist -= step;
    body.setPosition(position);
    owner->AdjustDirectionBySupportPlane();
    return false;
}
