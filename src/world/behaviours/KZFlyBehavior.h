#pragma once

#include "world/behaviours/AnimatedModel.h"
#include "world/objects/KZBehavior.h"

// Flies its object to a place in the world, or until something is in the way. The host's flight is reported.
class KZFlyBehavior final : public KZBehavior {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    KZFlyBehavior() : KZBehavior(BehaviorType::Fly) {}

    void SetData(Vector3 dest, float speed);
    bool Tick(float dt) override;
    void OnRemoved(bool replace) override;

private:
    void onOwnerChange() override { m_ModelConfig = AnimatedModel::of(KZObj()).config; }
    void report(bool isMoving);

    Weak<KZModelConfig> m_ModelConfig;
    Vector3 m_dest;
    float m_speed = 0;
};
