#pragma once

#include "world/objects/KZBehavior.h"

// Throws its object along an arc to a local position, in a given time.
class KZSkillJumpBehavior final : public KZBehavior {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    KZSkillJumpBehavior() : KZBehavior(BehaviorType::SkillJump) {}

    // It rises by `height` in that share of the time. Ignored unless both it and the fall take some time.
    void SetData(Vector3 dest, float last_time, float up_time_ratio, float height);
    void ChangeTargetPos(Vector3 vDest); // it keeps its course, and is put there in the end
    bool Tick(float dt) override;

private:
    enum JUMP_PHASE { JP_UPWARD, JP_DOWNWARD, JP_END };
    JUMP_PHASE m_phase = JP_END;
    float m_phaseTime = 0;

    Vector3 m_destination, m_horiVelocity;
    float m_horiTime = 0; // that it still moves so
    float m_startHeight = 0, m_maxHeight = 0, m_stopHeight = 0;
    float m_startYVelocity = 0, m_upAcceleration = 0, m_downAcceleration = 0;
};
