#pragma once

#include "engine/animation/AnimationClip.h"

#include <memory>

// A blend tree as an authoring tool describes it. What plays is its flat form, LitBlendTreeSerialization.
class LitAnimatorBlendTree {
public:
    using AnimationClip = OmbraEngine::AnimationClip;
    enum class BlendTreeType { Simple1D };

    struct ChildClip {
        Ref<AnimationClip> clip;
        float threshold = 0;
    };
    struct ChildTree {
        std::shared_ptr<LitAnimatorBlendTree> tree;
        float threshold = 0;
    };

    std::string blendParameter, blendParameterY;
    BlendTreeType blendType = BlendTreeType::Simple1D;
    std::vector<ChildClip> childClips;
    std::vector<ChildTree> childTrees;
    std::vector<int> clipParentID, parentTreeID;
    float normalizedTime = 0;
    bool isTopBlendTree = false;
    std::vector<std::string> clipNames;
    std::vector<float> clipWeights;

    std::vector<AnimationClip*> GetClips() const; // of its own leaves, each once
    std::vector<std::string> GetClipNames() const;
};

// Appends a clip, unless it is null or listed already.
void addDistinctClip(std::vector<OmbraEngine::AnimationClip*>& clips, OmbraEngine::AnimationClip* clip);
