#include "world/behaviours/KZFlyBehavior.h"

#include "world/KZUtility.h"

using namespace OmbraEngine;

constinit TypeInfo KZFlyBehavior::Type{describe<KZFlyBehavior, KZBehavior>("KZFlyBehavior")};

void KZFlyBehavior::SetData(Vector3 dest, float speed) {
    if (!KZObj() || !isFinite(dest) || std::isnan(speed)) return;
    m_dest = dest;
    m_speed = speed;
    if (const auto enhance = AnimatedModel::of(KZObj()).enhance) { // the body stays as it is turned
        enhance->Enable();
        enhance->SetDestFaceAngle(enhance->GetCurrentAngle(), false);
    }
    if (m_ModelConfig) m_ModelConfig->SetupAnimationSpeed(speed);
}

bool KZFlyBehavior::Tick(float dt) {
    KZObjectComponent* owner = KZObj();
    if (!owner) return false;
    const Vector3 position = owner->transform()->position();
    // A place just below the ground is reached on it, and one on a lake in the water.
    const Vector3 place =
        KZUtility::TryMove(m_dest, {}, KZObjectMoveStyle::InSky, KZObjectMoveStyle::InSky, owner->SwimHeight)
            .dest;
    const Vector3 way = place - position;
    const bool arrives = way.length() < m_speed * dt;
    const Vector3 move = way.normalized() * std::fmin(way.length(), m_speed * dt), end = position + move;
    KZUtility::Step step = KZUtility::TryMove(position, move, KZObjectMoveStyle::InSky,
                                              KZObjectMoveStyle::InSky, owner->SwimHeight);
    // Who rises out of the water doesn't land in it. A rounding is no rise.
    if (step.allowed && move.y > 0 && step.dest.y < end.y - KZUtility::FloatError)
        step = {true, end, KZObjectMoveStyle::InSky};
    owner->setMoveStyle(step.resultState);
    if (!IsValid() || KZObj() != owner) return false; // the script has ended it

    if (step.allowed) owner->transform()->setPosition(step.dest);
    report(true);
    if (step.allowed && !arrives) return false;
    report(false);
    return true;
}

void KZFlyBehavior::OnRemoved(bool replace) {
    if (const auto enhance = AnimatedModel::of(KZObj()).enhance) {
        enhance->Enable();
        enhance->SetDestFaceDir(Vector3::forward(), true);
    }
    if (!replace) report(false);
}

void KZFlyBehavior::report(bool isMoving) {
    if (KZObj() && KZObj()->IsHost) KZObj()->hostMoveSync().SyncMove(isMoving, m_speed);
}
