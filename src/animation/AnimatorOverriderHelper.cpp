/*
 * Clones models and gives each clone an override controller of its own.
 */
#include "animation/AnimatorOverriderHelper.h"

#include "engine/animation/AnimatorOverrideController.h"

using namespace OmbraEngine;

SceneNode* AnimatorOverriderHelper::CloneModel(SceneNode* model) {
    auto* clone = static_cast<SceneNode*>(EngineObject::Instantiate(model));
    // A clone that is already destroyed is still returned, but its components aren't touched.
    if (Animator* animator = clone->destroyed() ? nullptr : clone->GetComponent<Animator>())
        PrepareClonedAnimator(*animator);
    return clone;
}

void AnimatorOverriderHelper::PrepareClonedAnimator(Animator& animator) {
    auto* shared = as<AnimatorOverrideController>(animator.controller.get());
    if (isNull(shared)) return;
    // Starts with the same base and clip pairs, so the clone looks unchanged until its own
    // overrides are edited.
    const auto own = make<AnimatorOverrideController>();
    own->setBaseController(shared->baseController());
    own->setClipPairs(shared->clipPairs());
    animator.controller = own;
}
