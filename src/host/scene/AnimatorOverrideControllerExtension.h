#pragma once

#include "engine/animation/AnimatorOverrideController.h"

// The overrides of a controller, one by one or all at once. Where `self` was destroyed, each throws
// ArgumentNullException "self". A null override takes it away.
namespace OmbraExtensions::AnimatorOverrideControllerExtension {

using OmbraEngine::AnimationClip;
using OmbraEngine::AnimatorOverrideController;

// What plays for the base clip of that name: itself if it has no override, null if there is none.
AnimationClip* getOverridedClip(AnimatorOverrideController& self, std::string_view key);
void setOverridedClip(AnimatorOverrideController& self, AnimationClip* oldClip, AnimationClip* newClip);
void setOverridedClipByName(AnimatorOverrideController& self, std::string_view key, AnimationClip* clip);
void assignOverrideClips(AnimatorOverrideController& self, AnimatorOverrideController* other);
void resetOverrideClips(AnimatorOverrideController& self);

} // namespace OmbraExtensions::AnimatorOverrideControllerExtension
