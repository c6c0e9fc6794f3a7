#pragma once

#include "engine/animation/AnimationClip.h"
#include "engine/animation/AnimatorName.h"

// What an animator answers about a layer. Where there is nothing to tell, all is 0.
namespace OmbraEngine {

struct AnimatorStateInfo {
    static TypeInfo Type;
    std::int32_t fullPathHash = 0, shortNameHash = 0, tagHash = 0; // of "Layer.State", of "State", of its tag
    float normalizedTime = 0;                                      // in lengths; it isn't wrapped
    float length = 0;                                              // of its clip, in seconds
    float speed = 0, speedMultiplier = 0;
    bool loop = false;

    bool IsName(std::string_view name) const {
        return animatorHash(name) == fullPathHash || animatorHash(name) == shortNameHash;
    }
    bool IsTag(std::string_view tag) const { return animatorHash(tag) == tagHash; }
};

struct AnimatorTransitionInfo {
    static TypeInfo Type;
    float duration = 0, normalizedTime = 0; // seconds, and how much of them is over
};

struct AnimatorClipInfo {
    static TypeInfo Type;
    Weak<AnimationClip> clip;
    float weight = 0; // within the layer
};

} // namespace OmbraEngine
