#include "world/behaviours/KZAutoMoveBehavior.h"

#include "world/Facing.h"
#include "world/KZUtility.h"

using namespace OmbraEngine;

constinit TypeInfo KZAutoMoveBehavior::Type{describe<KZAutoMoveBehavior, KZBehavior>("KZAutoMoveBehavior")};

void KZAutoMoveBehavior::SetData(Vector3 vDest, float s) {
    if (!KZObj() || !isFinite(vDest) || std::isnan(s)) return;
    const Transform& body = *KZObj()->transform();
    m_vDest = vDest;
    m_fSpeed = s;
    m_vDir = Facing::level(vDest == body.position() ? body.forward() : vDest - body.position());
    m_model.lastSpeed.reset();
}

bool KZAutoMoveBehavior::Tick(float dt) {
    KZObjectComponent* owner = KZObj();
    if (!owner) return true;
    Transform& body = *owner->transform();
    const float left = KZUtility::DistH(body.position(), m_vDest).length(), stride = m_fSpeed * dt;
    const KZUtility::Step step =
        KZUtility::TryMove(body.position(), m_vDir * std::fmin(stride, left), owner->moveStyle(),
                           KZObjectMoveStyle::Jump, owner->SwimHeight);
    if (step.allowed) {
        if (step.resultState != KZObjectMoveStyle::InSky) body.setPosition(step.dest);
        if (left < stride) return true;
        owner->AdjustDirectionBySupportPlane();
        m_model.showRun(true, m_fSpeed);
    } else {
        SetData(m_vDest, m_fSpeed);
    }
    owner->setMoveStyle(step.resultState);
    return false;
}
