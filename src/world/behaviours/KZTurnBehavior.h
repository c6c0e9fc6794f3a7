#pragma once

#include "world/objects/KZBehavior.h"

// Turns its object evenly to a level direction in its parent's space.
class KZTurnBehavior final : public KZBehavior {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    KZTurnBehavior() : KZBehavior(BehaviorType::Turn) {}

    static constexpr bool versionFlag_supportLocalDir = true;

    void SetData(Vector3 vDest, float speed); // degrees a second
    bool Tick(float dt) override;

private:
    Vector3 m_startDir, m_destDir;
    float m_totalTime = 0, m_timePassed = 0;
};
