#pragma once

#include "world/behaviours/AnimatedModel.h"
#include "world/objects/KZBehavior.h"

// Moves its object straight to a local position on the ground, so that it is there at a given time.
class KZSkillMoveBehavior final : public KZBehavior {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    KZSkillMoveBehavior() : KZBehavior(BehaviorType::SkillMove) {}

    void SetData(Vector3 vDest, float time, bool bPlayRunAnimation);
    void ChangeTargetPos(Vector3 vDest); // just before the end it is put there at once
    bool Tick(float dt) override;
    void OnAdded(bool) override { showRun(m_speed); }
    void OnRemoved(bool) override { showRun(0); }

private:
    void onOwnerChange() override;
    void aimAt(Vector3 destination, float time);
    void showRun(float speed);

    AnimatedModel m_model;
    std::optional<Vector3> m_destination;
    float m_speed = 0;
    double m_finishedTime = 0;
    bool m_bPlayRunAnimation = false;
};
