/*
 * Turns the owner from its present level direction to another, over a time that SetData derives
 * from the angle between them.
 */
#include "world/behaviours/KZTurnBehavior.h"

#include "util/math/Angles.h"
#include "world/Facing.h"

using namespace OmbraEngine;

constinit TypeInfo KZTurnBehavior::Type{describe<KZTurnBehavior, KZBehavior>("KZTurnBehavior")};

void KZTurnBehavior::SetData(Vector3 vDest, float speed) {
    if (!KZObj() || !isFinite(vDest)) return;
    m_startDir = Facing::level(Facing::localForward(*KZObj()->transform()));
    m_destDir = Facing::level(vDest);
    // 90 degrees at 180 a second take 0.5 seconds.
    m_totalTime = angleBetween(m_startDir, m_destDir) / speed;
    m_timePassed = 0;
}

bool KZTurnBehavior::Tick(float dt) {
    if (!KZObj()) return true;
    m_timePassed += dt;
    if (m_timePassed < m_totalTime) {
        KZObj()->SetDirection(slerp(m_startDir, m_destDir, m_timePassed / m_totalTime));
        return false;
    }
    // A zero direction names no way to face, so the object keeps the one it has.
    if (m_destDir != Vector3::zero()) KZObj()->SetDirection(m_destDir);
    return true;
}
