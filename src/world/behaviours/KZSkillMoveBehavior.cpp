/*
 * Moves the owner through its parent's space towards a settled goal until a deadline on the frame
 * clock. SetData and ChangeTargetPos both go through aimAt, which derives the speed from the
 * distance and the time left. Tick moves at that speed, but the deadline and not the distance
 * decides when it ends.
 */
#include "world/behaviours/KZSkillMoveBehavior.h"

#include "host/FrameClock.h"
#include "world/behaviours/LocalGround.h"

using namespace OmbraEngine;

constinit TypeInfo KZSkillMoveBehavior::Type{
    describe<KZSkillMoveBehavior, KZBehavior>("KZSkillMoveBehavior")};

void KZSkillMoveBehavior::onOwnerChange() {
    m_model = AnimatedModel::of(KZObj());
    // With an animator, the config is looked for from the animator's node and replaces the one
    // found before.
    if (m_model.animator)
        m_model.config = m_model.animator->sceneNode()->GetComponentInChildren<KZModelConfig>();
}

void KZSkillMoveBehavior::SetData(Vector3 vDest, float time, bool bPlayRunAnimation) {
    if (!KZObj() || !isFinite(vDest) || std::isnan(time)) return;
    aimAt(vDest, time);
    m_finishedTime = FrameClock::CurTime + time;
    m_bPlayRunAnimation = bPlayRunAnimation;
    m_model.lastSpeed.reset();
}

void KZSkillMoveBehavior::ChangeTargetPos(Vector3 vDest) {
    if (!KZObj() || !m_destination || !isFinite(vDest)) return;
    const auto left = float(m_finishedTime - FrameClock::CurTime);
    aimAt(vDest, left);
    // So close to the end it is put on the goal at once, and the deadline of zero lets the next
    // Tick finish.
    if (left >= 0.05f) return;
    KZObj()->transform()->setLocalPosition(*m_destination);
    m_finishedTime = 0;
}

void KZSkillMoveBehavior::aimAt(Vector3 destination, float time) {
    m_destination = LocalGround::settled(*KZObj(), destination);
    // 6 units in 2 seconds give a speed of 3. Without time left there is nothing to divide by, and
    // Tick places it.
    m_speed = time > 0 ? (*m_destination - KZObj()->transform()->localPosition()).length() / time : 0;
}

bool KZSkillMoveBehavior::Tick(float dt) {
    if (!KZObj() || !m_destination) return true;
    Transform& body = *KZObj()->transform();
    const bool arrives = m_finishedTime <= FrameClock::CurTime;
    // What begins in a long frame is there before its time is up, and waits.
    body.setLocalPosition(arrives ? *m_destination
                                  : moveTowards(body.localPosition(), *m_destination, m_speed * dt));
    if (!arrives) showRun(m_speed);
    return arrives;
}

void KZSkillMoveBehavior::showRun(float speed) {
    if (m_bPlayRunAnimation)
        m_model.showRun(speed > 0, speed);
    else
        m_model.showRun(false, {});
}
