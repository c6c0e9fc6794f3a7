#pragma once

#include "world/objects/AnimatorMovementEnhance.h"
#include "world/objects/KZModelConfig.h"

class KZObjectComponent;

// The parts of an object's model that show how it moves: its first animator, and what stands on that one's
// node. Any of them may be missing.
struct AnimatedModel {
    static AnimatedModel of(const KZObjectComponent* owner);

    void setBool(OmbraEngine::AnimatorKey name, bool value) const; // once the animator is initialised
    void showRun(bool isMoving, std::optional<float> speed);       // needs both animator and settings

    Weak<OmbraEngine::Animator> animator;
    Weak<KZModelConfig> config;
    Weak<AvatarControl::AnimatorMovementEnhance> enhance;
    std::optional<float> lastSpeed; // that showRun gave the settings
};
