#pragma once

#include "engine/animation/Animator.h"

// Clones share their template's override controller, and so each other's overrides. These give a clone its
// own.
namespace AnimatorOverriderHelper {

OmbraEngine::SceneNode* CloneModel(OmbraEngine::SceneNode* model);
void PrepareClonedAnimator(OmbraEngine::Animator& animator); // any other controller is left alone

} // namespace AnimatorOverriderHelper
