#pragma once

#include "world/behaviours/KZBufferedMoveController.h"
#include "world/objects/KZBehavior.h"

// Plays the moves that the server reports for its object, until the last one is a stop.
class KZAvatarMoveBehavior final : public KZBehavior {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    KZAvatarMoveBehavior() : KZBehavior(BehaviorType::AvatarMove) {}

    KZBufferedMoveController controller;

    bool Tick(float tickTime) override { return controller.Tick(tickTime); }
    void OnRemoved(bool) override { controller.Release(); }
    void OnAnimationModelChange() override { controller.OnAnimationModelChange(); }

private:
    void onOwnerChange() override { controller.SetAsKZObj(KZObj()); }
};
