/*
 * Lists the clips of a tree's own leaves in their order, without descending into child trees, and
 * derives the names from that list.
 */
#include "animation/LitAnimatorBlendTree.h"

#include <algorithm>

using namespace OmbraEngine;

void addDistinctClip(std::vector<AnimationClip*>& clips, AnimationClip* clip) {
    if (!isNull(clip) && std::ranges::find(clips, clip) == clips.end()) clips.push_back(clip);
}

std::vector<AnimationClip*> LitAnimatorBlendTree::GetClips() const {
    std::vector<AnimationClip*> clips;
    for (const ChildClip& leaf : childClips) addDistinctClip(clips, leaf.clip.get());
    return clips;
}

std::vector<std::string> LitAnimatorBlendTree::GetClipNames() const {
    std::vector<std::string> names;
    // A nameless clip gives an empty string, keeping both lists aligned.
    for (const AnimationClip* clip : GetClips()) names.push_back(clip->name().value_or(""));
    return names;
}
