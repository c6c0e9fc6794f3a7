/*
 * Reads and replaces the clips that a controller plays instead of its base clips. The functions
 * that take a name first look up the base clip, since overrides are keyed by clip and not by name.
 */
#include "host/scene/AnimatorOverrideControllerExtension.h"

#include "host/scene/Alive.h"

namespace OmbraExtensions::AnimatorOverrideControllerExtension {

AnimationClip* getOverridedClip(AnimatorOverrideController& self, std::string_view key) {
    AnimationClip* base = alive(self).baseClipNamed(key);
    return base ? self.clipFor(base) : nullptr;
}

void setOverridedClip(AnimatorOverrideController& self, AnimationClip* oldClip, AnimationClip* newClip) {
    alive(self).ApplyOverrides({{oldClip, newClip}});
}

void setOverridedClipByName(AnimatorOverrideController& self, std::string_view key, AnimationClip* clip) {
    setOverridedClip(self, alive(self).baseClipNamed(key), clip);
}

void assignOverrideClips(AnimatorOverrideController& self, AnimatorOverrideController* other) {
    // Called only for its throw, so a destroyed self is reported before a null other.
    alive(self);
    if (isNull(other)) throw ArgumentNullException("other");
    self.ApplyOverrides(other->clipPairs());
}

void resetOverrideClips(AnimatorOverrideController& self) { alive(self).setClipPairs({}); }

} // namespace OmbraExtensions::AnimatorOverrideControllerExtension
