/*
 * Plays other clips in the states of a base controller, which itself stays as it is. The base may
 * be an override controller too, so questions go down a chain: machines() hands back what the
 * lowest level has, while clipFor() takes the first override it meets from the top.
 * ApplyOverrides() drops pairs whose base clip no state has, so the base must be set before the
 * pairs.
 */
#include "engine/animation/AnimatorOverrideController.h"

#include "util/object/Box.h"
#include "util/object/Field.h"

#include <algorithm>

namespace OmbraEngine {

constinit TypeInfo AnimationClipPair::Type{describeValue<AnimationClipPair>("OmbraEngine.AnimationClipPair")};
constinit TypeInfo AnimatorOverrideController::Type{
    describe<AnimatorOverrideController, RuntimeAnimatorController>(
        "OmbraEngine.AnimatorOverrideController")};

std::span<const Field> AnimationClipPair::fields() {
    static constexpr Field all[]{
        stored<&AnimationClipPair::baseClip>("baseClip"),
        stored<&AnimationClipPair::overrideClip>("overrideClip"),
    };
    return all;
}

std::span<const Field> AnimatorOverrideController::fields() {
    static constexpr Field all[]{
        // The setter checks a loaded base for a circle; loaded pairs go straight into the member,
        // past the filter of ApplyOverrides().
        stored<&AnimatorOverrideController::setBaseController>("baseController"),
        stored<&AnimatorOverrideController::m_overrides>("clipPairs"),
    };
    return all;
}

void AnimatorOverrideController::setBaseController(Ref<RuntimeAnimatorController> base) {
    // Walks down the chain until a level is no override controller. With a circle, machines() and
    // clipFor() would call themselves without end.
    for (auto* below = as<AnimatorOverrideController>(base.get()); below;
         below = as<AnimatorOverrideController>(below->m_base.get()))
        if (below == this) throw ArgumentException("an override controller can't build on itself");
    m_base = std::move(base);
}

std::vector<AnimationClip*> AnimatorOverrideController::baseClips() {
    const AnimatorController* controller = machines();
    return controller ? controller->clips() : std::vector<AnimationClip*>();
}

AnimationClip* AnimatorOverrideController::baseClipNamed(std::string_view name) {
    for (AnimationClip* clip : baseClips())
        if (!clip->destroyed() && clip->name() == name) return clip;
    return nullptr;
}

AnimationClip* AnimatorOverrideController::overrideOf(const AnimationClip* clip) const {
    for (const AnimationClipPair& pair : m_overrides)
        if (pair.baseClip == clip && pair.overrideClip) return pair.overrideClip.get();
    return nullptr;
}

// An override found here is final: if this maps A to B and the base maps B to C, A plays as B.
AnimationClip* AnimatorOverrideController::clipFor(AnimationClip* clip) const {
    if (AnimationClip* other = overrideOf(clip)) return other;
    return m_base ? m_base->clipFor(clip) : clip;
}

AnimatorOverrideController::Pairs AnimatorOverrideController::clipPairs() {
    Pairs pairs;
    for (AnimationClip* clip : baseClips()) pairs.push_back({clip, overrideOf(clip)});
    return pairs;
}

void AnimatorOverrideController::setClipPairs(const Pairs& pairs) {
    m_overrides.clear();
    ApplyOverrides(pairs);
}

void AnimatorOverrideController::ApplyOverrides(const Pairs& pairs) {
    const std::vector<AnimationClip*> known = baseClips();
    for (const AnimationClipPair& pair : pairs) {
        if (std::ranges::find(known, pair.baseClip.get()) == known.end()) continue;
        // The old pair goes first, so a base clip has at most one and the last of several wins. A
        // pair without an override thus only removes.
        std::erase_if(m_overrides,
                      [&](const AnimationClipPair& old) { return old.baseClip == pair.baseClip; });
        if (pair.overrideClip) m_overrides.push_back(pair);
    }
}

} // namespace OmbraEngine
