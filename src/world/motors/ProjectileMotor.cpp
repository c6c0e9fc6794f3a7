/*
 * Carries an object along the curve of a throw and runs the end of that throw. Projectile stores
 * the throw, OnMove samples its curve, and OnFinishMove takes it out of m_throw before a callback
 * runs.
 */
#include "world/motors/ProjectileMotor.h"

#include "world/Facing.h"

constinit TypeInfo ProjectileMotor::Type{describe<ProjectileMotor, Motor>("ProjectileMotor")};

void ProjectileMotor::Projectile(FxOne& fxOne, Vector3 from, Vector3 forward, Vector3 destPos, float duration,
                                 LuaRegistryRef onFinish, LuaRegistryRef onCleanup) {
    aim(from, destPos, duration);
    // Stored last: OnParamReady empties m_throw, so a throw stored before aim could be lost.
    m_throw = Throw{ProjectileCurve(from, forward, destPos), EffectLife(fxOne), std::move(onFinish),
                    std::move(onCleanup)};
}

void ProjectileMotor::OnMove(float, float normalizedTime) {
    const ProjectileCurve curve = m_throw.curve ? *m_throw.curve : ProjectileCurve(from(), {}, GetDestPos());
    Vector3 position, direction;
    curve.GetCurvePositionDirection(normalizedTime, position, direction);
    transform()->setPosition(position);
    Facing::turn(*transform(), direction);
}

void ProjectileMotor::OnFinishMove() {
    // Taken out first, so a callback that starts another throw finds m_throw empty and its new
    // throw survives.
    Throw over = std::exchange<Throw>(m_throw, {});
    const Arrival arrival(*this);
    if (callOnce(over.onFinish)) over.effect.StopPlay();
    arrival.tell(over.onCleanup);
}

void ProjectileMotor::letGo() {
    Motor::letGo();
    m_throw = Throw();
}
