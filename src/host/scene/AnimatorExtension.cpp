/*
 * Guards the animator calls offered to scripts: each function passes its receiver through alive,
 * which throws for a destroyed one, and only then hands the arguments unchanged to the animator's
 * own method.
 */
#include "host/scene/AnimatorExtension.h"

#include "host/scene/Alive.h"

namespace OmbraExtensions::AnimatorExtension {

void SetBoolEx(Animator& ani, AnimatorKey name, bool value) { alive(ani, "ani").SetBool(name, value); }
void SetFloatEx(Animator& ani, AnimatorKey name, float value) { alive(ani, "ani").SetFloat(name, value); }

// Nothing here reads a clock, so the caller has to supply deltaTime along with dampTime.
void SetFloatEx(Animator& ani, AnimatorKey name, float value, float dampTime, float deltaTime) {
    alive(ani, "ani").SetFloat(name, value, dampTime, deltaTime);
}

AnimatorStateInfo ExpandGetCurrentAnimatorStateInfo(Animator& ani, int layerIndex) {
    return alive(ani, "ani").GetCurrentAnimatorStateInfo(layerIndex);
}

AnimatorStateInfo ExpandGetNextAnimatorStateInfo(Animator& ani, int layerIndex) {
    return alive(ani, "ani").GetNextAnimatorStateInfo(layerIndex);
}

} // namespace OmbraExtensions::AnimatorExtension
