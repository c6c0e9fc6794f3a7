#pragma once

#include "world/behaviours/AnimatedModel.h"
#include "world/objects/KZBehavior.h"

// Walks its object over ground and water to a place in the world. Where it is blocked it keeps trying. The
// animator's "isMoving" stays set: the script clears it.
class KZAutoMoveBehavior final : public KZBehavior {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    KZAutoMoveBehavior() : KZBehavior(BehaviorType::AutoMove) {}

    void SetData(Vector3 vDest, float s);
    bool Tick(float dt) override;
    void OnAnimationModelChange() override { m_model = AnimatedModel::of(KZObj()); }

private:
    void onOwnerChange() override { OnAnimationModelChange(); }

    AnimatedModel m_model;
    Vector3 m_vDest;
    float m_fSpeed = 0;
};
