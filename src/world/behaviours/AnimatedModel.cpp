/*
 * Looks up the parts of a model once, so that movement code can drive them without searching each
 * frame. The references are weak and are tested at each use.
 */
#include "world/behaviours/AnimatedModel.h"

#include "world/objects/KZObjectComponent.h"

using namespace OmbraEngine;

AnimatedModel AnimatedModel::of(const KZObjectComponent* owner) {
    const SceneNode* model = owner ? owner->GetAnimationObj() : nullptr;
    Animator* animator = model ? model->GetComponentInChildren<Animator>() : nullptr;
    if (!animator) return {};
    const SceneNode& node = *animator->sceneNode();
    // The empty last member means that no speed was given yet, so the first one reaches a new
    // model.
    return {animator,
            node.GetComponent<KZModelConfig>(),
            node.GetComponent<AvatarControl::AnimatorMovementEnhance>(),
            {}};
}

void AnimatedModel::setBool(AnimatorKey name, bool value) const {
    if (animator && animator->isInitialized()) animator->SetBool(name, value);
}

void AnimatedModel::showRun(bool isMoving, std::optional<float> speed) {
    if (!animator || !config) return;
    setBool("isMoving", isMoving);
    // A speed equal to the last one isn't sent again, and a call without a speed leaves the
    // remembered one alone.
    if (speed && std::exchange(lastSpeed, speed) != speed && config) config->SetupAnimationSpeed(*speed);
}
