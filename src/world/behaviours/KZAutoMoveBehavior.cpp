/*
 * Each Tick tries one level stride towards the goal through TryMove, and takes over the position
 * and move style that come back.
 */
#include "world/behaviours/KZAutoMoveBehavior.h"

#include "world/KZUtility.h"

using namespace OmbraEngine;

constinit TypeInfo KZAutoMoveBehavior::Type{describe<KZAutoMoveBehavior, KZBehavior>("KZAutoMoveBehavior")};

void KZAutoMoveBehavior::SetData(Vector3 vDest, float s) {
    // Bad input leaves the earlier goal and speed in force.
    if (!KZObj() || !isFinite(vDest) || std::isnan(s)) return;
    m_vDest = vDest;
    m_fSpeed = s;
    m_model.lastSpeed.reset();
}

bool KZAutoMoveBehavior::Tick(float dt) {
    KZObjectComponent* owner = KZObj();
    if (!owner) return true;
    Transform& body = *owner->transform();
    const Vector3 way = KZUtility::DistH(body.position(), m_vDest);
    const float left = way.length(), stride = m_fSpeed * dt;
    const KZUtility::Step step =
        KZUtility::TryMove(body.position(), way.normalized() * std::fmin(stride, left), owner->moveStyle(),
                           KZObjectMoveStyle::Jump, owner->SwimHeight);
    if (step.allowed) {
        if (step.resultState != KZObjectMoveStyle::InSky) body.setPosition(step.dest);
        // Only a stride longer than the rest ends the walk; an exact fit ends it one Tick later.
        if (left < stride) return true;
        owner->AdjustDirectionBySupportPlane();
        m_model.showRun(true, m_fSpeed);
    } else {
        m_model.lastSpeed.reset(); // its run is shown anew
    }
    owner->setMoveStyle(step.resultState);
    return false;
}
