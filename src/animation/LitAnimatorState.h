#pragma once

#include "animation/LitAnimatorStateTransition.h"
#include "animation/LitBlendTreeSerialization.h"

// A state of a LitAnimator. It plays its blend tree, else its clip, else nothing.
class LitAnimatorState final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    using Animation = OmbraEngine::Animation;
    using AnimationClip = OmbraEngine::AnimationClip;

    LitAnimatorState() = default;
    LitAnimatorState(Ref<AnimationClip> clip, std::string name);
    LitAnimatorState(Ref<LitBlendTreeSerialization> tree, std::string name);

    std::optional<std::string> name;

    AnimationClip* clip() const { return m_clip ? m_clip.get() : nullptr; }
    void setClip(AnimationClip* clip);
    float length() const { return m_clip ? m_clip->length() : 0; }

    bool isBlendTree() const { return blendTree(); }
    LitBlendTreeSerialization* blendTree() const { return m_tree.empty() ? nullptr : m_tree[0].get(); }
    void setBlendTree(LitBlendTreeSerialization* tree);

    // The first that holds is taken.
    const LitAnimatorTransitions& transitions() const { return m_transitions; }
    void setTransitions(LitAnimatorTransitions transitions);

    // Its position at the latest update and at the one before, in lengths: the whole part counts the loops.
    float normalizedTime() const { return m_run.time; }
    float lastNormalizeTime() const { return m_run.lastTime; }
    void Update(Animation* animation);
    void Enter(Animation* animation);
    bool IsCrossed(float threshold) const; // in the latest update, within the loop where that began
    void SetNormalizedTime(Animation* animation, float normalizedTime);
    void beginAt(Animation* animation, float normalizedTime, float secondsAgo);
    bool hasRunOut(Animation* animation); // what it played has stopped at its end

private:
    friend class LitAnimatorMachine;
    struct Run {
        float time = 0, lastTime = 0;
        bool isChecked = false, isBad = false;
        std::optional<ClipLink> clip;
    };

    LitBlendTreeSerialization* playedTree() const { return m_run.isBad ? nullptr : blendTree(); }
    std::span<ClipLink> playedClips(); // those of its tree, or its one
    float readTime(Animation* animation);

    NotCopied<Run> m_run;
    LitAnimatorTransitions m_transitions;
    std::vector<OwnRef<LitBlendTreeSerialization>> m_tree; // none or one
    Ref<AnimationClip> m_clip;
};
