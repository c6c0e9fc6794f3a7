#pragma once

#include "animation/ClipLink.h"
#include "animation/LitAnimatorBlendTree.h"
#include "animation/LitAnimatorParameter.h"

// Clips that play together, weighted by parameters. The tree is stored flat: nodes and leaves name their
// parents by index, and node 0 is the root.
class LitBlendTreeSerialization final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    using Animation = OmbraEngine::Animation;
    using AnimationClip = OmbraEngine::AnimationClip;

    struct PosInTree {
        int treeIndex = 0, localIndex = 0;
    };

    struct ChildClip {
        static std::span<const Field> fields();
        ChildClip() = default;
        explicit ChildClip(AnimationClip& clip); // logs its name

        Ref<AnimationClip> clip;
        std::int32_t clipNameHash() const; // 0 without a clip
    };

    // A node shares its weight among its children, by where one parameter stands between their thresholds.
    class ChildTree {
    public:
        static std::span<const Field> fields();

        LitAnimatorBlendTree::BlendTreeType type{};
        std::string blendParameter, blendParameterY; // the second is only recorded
        std::vector<float> thresholds;               // one for each position, ascending

        void AddChild(ChildTree& child, std::size_t position);
        void AddClip(std::size_t clipIndex, std::size_t position); // among the tree's clip names

        static void Calculate1DWeight(float value, std::span<const float> thresholds,
                                      std::vector<float>& weights);
        void CalculateWeights(const LitAnimatorParameters& parameters, float pathWeight);
        // Of several leaves with one clip, the last counts.
        void CollectWeights(std::vector<float>& clipWeights) const;

    private:
        struct Links {
            std::vector<std::pair<ChildTree*, std::size_t>> nodes;
            std::vector<std::pair<std::size_t, std::size_t>> clips;
            std::vector<float> weights; // by position
        };
        NotCopied<Links> m_links;
    };

    // They stay as they are once the tree has been used.
    std::vector<ChildTree> childTrees;
    std::vector<int> parentTreeIDs, treeLocalIDs; // of each node: its parent or -1, and its position there
    std::vector<ChildClip> childClips;
    std::vector<int> clipParentID, clipLocalIDs; // likewise of each leaf
    std::vector<std::string> parametersNames;    // all that it blends on

    // Why it can't play; empty if it can.
    std::string_view fault(const LitAnimatorParameters& parameters) const;

    std::vector<AnimationClip*> GetClips() const; // each once
    std::vector<std::string> GetClipNames() const;
    std::span<ClipLink> clips(); // one for each name

    // These need a tree without a fault.
    bool IsAssembled() const { return m_run.isAssembled; }
    void AssembleTrees();
    void CalculateWeights(const LitAnimatorParameters& parameters);
    const std::vector<float>& clipWeights() const { return m_run.weights; } // one for each name

    // The clips keep step from when they are given their weights until the tree is left.
    void ApplyWeight(Animation* animation);
    void CrossFade(Animation* animation, float fadeLength);
    void leave(Animation* animation);
    void Stop(Animation* animation, float fadeLength);

    float GetNormalizedTime(Animation* animation); // 1 until it has played
    void SetNormalizedTime(Animation* animation, float time);

private:
    struct Run {
        std::vector<ClipLink> clips;
        std::vector<float> weights;
        bool isAssembled = false, hasPlayed = false;
    };

    std::string_view faultOfLinks() const;
    std::optional<std::size_t> topOf(std::size_t node) const;
    std::optional<float> playingTime(Animation* animation);
    void blend(Animation* animation, float fadeLength, std::optional<float> startTime);

    NotCopied<Run> m_run;
};
