/*
 * Computes a jump as two parabolas over a level motion of constant speed. SetData derives the
 * speeds and heights from the start, the goal and the times; Tick then goes from rise to fall to
 * end. The height comes from the time within the phase, not from the last height, so frame lengths
 * add no error to it.
 */
#include "world/behaviours/KZSkillJumpBehavior.h"

#include "world/behaviours/LocalGround.h"

using namespace OmbraEngine;

constinit TypeInfo KZSkillJumpBehavior::Type{
    describe<KZSkillJumpBehavior, KZBehavior>("KZSkillJumpBehavior")};

void KZSkillJumpBehavior::SetData(Vector3 dest, float last_time, float up_time_ratio, float height) {
    const bool takesTime = up_time_ratio > 0 && up_time_ratio < 1 && last_time > 0;
    if (!KZObj() || !takesTime || !isFinite(dest) || !std::isfinite(height)) return;
    const Vector3 start = KZObj()->transform()->localPosition();
    const float riseTime = last_time * up_time_ratio;
    const float fallTime = last_time * (1 - up_time_ratio);
    m_destination = dest;
    m_horiVelocity = (dest - start) / last_time;
    m_horiTime = last_time;
    m_startHeight = start.y;
    m_maxHeight = start.y + height;
    // A goal above the top is cut to the top: the fall then has no acceleration and ends in its
    // first frame.
    m_stopHeight = std::fmin(dest.y, m_maxHeight);
    // To rise by 2 in 0.5 seconds it starts at 8 and slows by 16 a second, so it comes to rest
    // just at the top.
    m_startYVelocity = 2 * height / riseTime;
    m_upAcceleration = m_startYVelocity / riseTime;
    m_downAcceleration = 2 * (m_maxHeight - m_stopHeight) / (fallTime * fallTime);
    m_phase = JP_UPWARD;
    m_phaseTime = 0;
}

void KZSkillJumpBehavior::ChangeTargetPos(Vector3 vDest) {
    if (KZObj() && isFinite(vDest)) m_destination = LocalGround::settled(*KZObj(), vDest);
}

bool KZSkillJumpBehavior::Tick(float dt) {
    if (!KZObj() || m_phase == JP_END) return true;
    Transform& body = *KZObj()->transform();
    // Each phase ends with a frame, so the whole jump may take longer than it should. It goes no farther.
    Vector3 position = body.localPosition() + m_horiVelocity * std::fmin(dt, m_horiTime);
    m_horiTime = std::fmax(m_horiTime - dt, 0.0f);
    const float time = m_phaseTime += dt;
    if (m_phase == JP_DOWNWARD) {
        position.y = m_maxHeight - m_downAcceleration * time * time / 2;
        if (!(position.y > m_stopHeight)) {
            // Whatever the arc has led to, it ends on the ground at the goal, which may have
            // changed on the way.
            position = LocalGround::settled(*KZObj(), m_destination);
            m_phase = JP_END;
        }
    } else if (m_startYVelocity - time * m_upAcceleration > 0) {
        position.y = m_startHeight + time * m_startYVelocity - m_upAcceleration * time * time / 2;
    } else {
        position.y = m_maxHeight;
        m_phase = JP_DOWNWARD;
        m_phaseTime = 0;
    }
    body.setLocalPosition(position);
    return m_phase == JP_END;
}
