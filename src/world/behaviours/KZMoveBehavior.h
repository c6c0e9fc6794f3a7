#pragma once

#include "world/objects/KZBehavior.h"

// Moves its object straight to a place in the world, whatever is in the way.
class KZMoveBehavior final : public KZBehavior {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    KZMoveBehavior() : KZBehavior(BehaviorType::Move) {}

    // On the ground it takes the height of what is under it, until its last step.
    void SetData(Vector3 vDest, float s, bool isOnGround, const OmbraEngine::SceneNode* referenceObj);
    bool Tick(float dt) override;

private:
    std::optional<Vector3> m_vDest;
    float m_fSpeed = 0, m_fDist = 0;
    float m_fRise = 0; // of its whole way, for each unit of it
    bool m_isOnGround = false;
};
