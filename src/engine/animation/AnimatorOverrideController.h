#pragma once

#include "engine/animation/AnimatorController.h"

namespace OmbraEngine {

struct AnimationClipPair {
    static TypeInfo Type;
    static std::span<const Field> fields();
    Ref<AnimationClip> baseClip, overrideClip; // without an override the base clip plays
};

// Runs the state machines of another controller with other clips. An animator that runs it takes up a new
// override at once, and keeps its state.
class AnimatorOverrideController final : public RuntimeAnimatorController {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    using Pairs = std::vector<AnimationClipPair>;

    const Ref<RuntimeAnimatorController>& baseController() const { return m_base; }
    void setBaseController(Ref<RuntimeAnimatorController> base); // never one that builds on this

    // A pair for each clip of the states. Pairs with any other base clip change nothing.
    Pairs clipPairs();
    void setClipPairs(const Pairs& pairs); // the clips that it doesn't name lose their overrides
    void ApplyOverrides(const Pairs& pairs);
    int overrideCount() { return int(baseClips().size()); }
    AnimationClip* baseClipNamed(std::string_view name); // null when there is none

    AnimatorController* machines() override { return m_base ? m_base->machines() : nullptr; }
    AnimationClip* clipFor(AnimationClip* clip) const override;

private:
    std::vector<AnimationClip*> baseClips();
    AnimationClip* overrideOf(const AnimationClip* clip) const;

    Ref<RuntimeAnimatorController> m_base;
    Pairs m_overrides;
};

} // namespace OmbraEngine
