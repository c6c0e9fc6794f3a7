#include "world/behaviours/KZMoveBehavior.h"

#include "world/KZUtility.h"

using namespace OmbraEngine;

constinit TypeInfo KZMoveBehavior::Type{describe<KZMoveBehavior, KZBehavior>("KZMoveBehavior")};

void KZMoveBehavior::SetData(Vector3 vDest, float s, bool isOnGround, const SceneNode*) {
    if (!KZObj() || !isFinite(vDest) || std::isnan(s)) return;
    const Vector3 way = vDest - KZObj()->transform()->position();
    m_vDest = vDest;
    m_vDir = way.normalized();
    m_fDist = way.length();
    m_fSpeed = s;
    m_isOnGround = isOnGround;
}

bool KZMoveBehavior::Tick(float dt) {
    KZObjectComponent* owner = KZObj();
    if (!owner || !m_vDest) return true;
    Transform& body = *owner->transform();
    const float step = m_fSpeed * dt;
    if (!(m_fDist > step)) {
        body.setPosition(*m_vDest);
        return true;
    }
    m_fDist -= step;
    Vector3 position = body.position() + m_vDir * step;
    if (m_isOnGround) position.y = KZUtility::GetSupportPlaneGlobalHeight(position);
    body.setPosition(position);
    owner->AdjustDirectionBySupportPlane();
    return false;
}
