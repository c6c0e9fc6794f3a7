#pragma once

#include "engine/animation/Animator.h"

// What scripts can ask of animators beyond the engine's own operations. Where `ani` was destroyed, each
// throws ArgumentNullException "ani".
namespace OmbraExtensions::AnimatorExtension {

using OmbraEngine::Animator;
using OmbraEngine::AnimatorKey;
using OmbraEngine::AnimatorStateInfo;

void SetBoolEx(Animator& ani, AnimatorKey name, bool value);
void SetFloatEx(Animator& ani, AnimatorKey name, float value);
void SetFloatEx(Animator& ani, AnimatorKey name, float value, float dampTime, float deltaTime);

// Scripts get the fields of these as plain values.
AnimatorStateInfo ExpandGetCurrentAnimatorStateInfo(Animator& ani, int layerIndex);
AnimatorStateInfo ExpandGetNextAnimatorStateInfo(Animator& ani, int layerIndex);

} // namespace OmbraExtensions::AnimatorExtension
