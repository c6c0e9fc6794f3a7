#pragma once

#include "effects/EffectLife.h"
#include "util/math/ProjectileCurve.h"
#include "world/motors/Motor.h"

// Flies along the curve of a throw; started by Fly, in a straight line. At the end of a throw it calls the
// first callback, stops the effect, and calls the second.
class ProjectileMotor final : public Motor {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    void Projectile(FxOne& fxOne, Vector3 from, Vector3 forward, Vector3 destPos, float duration,
                    LuaRegistryRef onFinish, LuaRegistryRef onCleanup);

private:
    void OnParamReady() override { m_throw = Throw(); }
    void OnMove(float normalizedDeltaTime, float normalizedTime) override;
    void OnFinishMove() override;
    void letGo() override;

    struct Throw {
        std::optional<ProjectileCurve> curve;
        EffectLife effect;
        LuaRegistryRef onFinish, onCleanup;
    };
    NotCopied<Throw> m_throw;
};
