/*
 * Plays a tree of clips as one blend, with weights that follow the animator's parameters. The tree
 * is stored as flat lists with parent indices; AssembleTrees turns them into links once, on the
 * first CalculateWeights, which then weighs the nodes from the root down and gathers the result
 * into one weight for each clip name. ApplyWeight and CrossFade pass those weights to the
 * Animation, so CalculateWeights has to come before them. Clips are addressed by name throughout,
 * and m_run.clips and m_run.weights share their indices.
 */
#include "animation/LitBlendTreeSerialization.h"

#include "engine/Log.h"
#include "engine/animation/AnimatorName.h"
#include "util/object/Field.h"

#include <algorithm>
#include <cmath>

using namespace OmbraEngine;

namespace {

using Tree = LitBlendTreeSerialization;

constexpr float leastWeight = 0.01f; // a clip with less is stopped
constexpr int deepestTree = 100;

} // namespace

constinit TypeInfo Tree::Type{describe<Tree, Object>("LitBlendTreeSerialization")};

std::span<const Field> Tree::fields() {
    static constexpr Field all[]{
        stored<&Tree::childTrees>("childTrees"),           stored<&Tree::parentTreeIDs>("parentTreeIDs"),
        stored<&Tree::treeLocalIDs>("treeLocalIDs"),       stored<&Tree::childClips>("childClips"),
        stored<&Tree::clipParentID>("clipParentID"),       stored<&Tree::clipLocalIDs>("clipLocalIDs"),
        stored<&Tree::parametersNames>("parametersNames"),
    };
    return all;
}

// ---- Leaves and nodes

std::span<const Field> Tree::ChildClip::fields() {
    static constexpr Field all[]{stored<&ChildClip::clip>("clip")};
    return all;
}

Tree::ChildClip::ChildClip(AnimationClip& clip) : clip(&clip) { Log::info(clip.name().value_or("")); }

std::int32_t Tree::ChildClip::clipNameHash() const {
    return clip ? animatorHash(clip->name().value_or("")) : 0;
}

std::span<const Field> Tree::ChildTree::fields() {
    static constexpr Field all[]{
        stored<&ChildTree::type>("type"),
        stored<&ChildTree::blendParameter>("blendParameter"),
        stored<&ChildTree::blendParameterY>("blendParameterY"),
        stored<&ChildTree::thresholds>("thresholds"),
    };
    return all;
}

void Tree::ChildTree::AddChild(ChildTree& child, std::size_t position) {
    // It keeps the address of an element of childTrees, so that list must not grow or be reordered
    // after the assembly.
    m_links.nodes.emplace_back(&child, position);
}

void Tree::ChildTree::AddClip(std::size_t clipIndex, std::size_t position) {
    m_links.clips.emplace_back(clipIndex, position);
}

// The thresholds must ascend. At most two neighbours get a weight, and together they make 1:
// thresholds 0, 1, 3 with value 2 give 0, 0.5, 0.5. A value outside the range goes wholly to the
// nearest end.
void Tree::ChildTree::Calculate1DWeight(float value, std::span<const float> thresholds,
                                        std::vector<float>& weights) {
    weights.assign(thresholds.size(), 0);
    if (thresholds.empty()) return;
    if (thresholds.size() == 1 || value < thresholds.front()) {
        weights.front() = 1;
        return;
    }
    if (value > thresholds.back()) {
        weights.back() = 1;
        return;
    }
    for (std::size_t i = 0; i + 1 < thresholds.size(); ++i) {
        const float low = thresholds[i], high = thresholds[i + 1];
        if (!(low <= value && value <= high)) continue;
        // Two equal thresholds at the front, such as 1, 1, 2 with value 1, would divide 0 by 0;
        // the first then takes all.
        weights[i] = low == high ? 1 : 1 - (value - low) / (high - low);
        weights[i + 1] = 1 - weights[i];
        return;
    }
    // A value that is NaN ends here, since every comparison with it fails; all weights stay 0.
    Log::error("err, should not here");
}

void Tree::ChildTree::CalculateWeights(const LitAnimatorParameters& parameters, float pathWeight) {
    const LitAnimatorParameter* parameter = findParameter(parameters, blendParameter);
    if (!parameter) return;
    Calculate1DWeight(parameter->defaultFloat, thresholds, m_links.weights);
    // The path weight is this node's share of the whole, 1 at the root. A node with a share of 0.4
    // whose child weighs 0.5 passes 0.2 on. The scaling must precede the descent, because the
    // children receive these products.
    for (float& weight : m_links.weights) weight *= pathWeight;
    for (const auto& [node, position] : m_links.nodes)
        node->CalculateWeights(parameters, m_links.weights.at(position));
}

void Tree::ChildTree::CollectWeights(std::vector<float>& clipWeights) const {
    // The first index is a slot among the clips of the whole tree, the second a place among this
    // node's thresholds. It needs the weights of a preceding CalculateWeights; at() throws if
    // there are none.
    for (const auto& [clip, position] : m_links.clips) clipWeights.at(clip) = m_links.weights.at(position);
    for (const auto& [node, position] : m_links.nodes) node->CollectWeights(clipWeights);
}

// ---- What was authored

std::optional<std::size_t> Tree::topOf(std::size_t node) const {
    // The limit also ends the climb in a circle, where no node has the parent -1. A node with 99
    // ancestors still passes, one with 100 doesn't. Parent indices are used unchecked, so they
    // must be valid already.
    for (int depth = 0; depth < deepestTree; ++depth) {
        if (parentTreeIDs[node] == -1) return node;
        node = std::size_t(parentTreeIDs[node]);
    }
    return std::nullopt;
}

// The order of the checks matters: equal lengths let the loops index all lists alike, and only
// parents known to exist may be followed by topOf. An empty text means that nothing was found.
std::string_view Tree::faultOfLinks() const {
    if (childTrees.empty()) return "rootTree missing";
    if (parentTreeIDs.size() != childTrees.size() || treeLocalIDs.size() != childTrees.size() ||
        clipParentID.size() != childClips.size() || clipLocalIDs.size() != childClips.size())
        return "the lists of its tree differ in length";
    const auto exists = [&](int parent, int position) {
        // A negative index becomes a huge unsigned one and fails the same comparison, so -1 is no
        // place for a leaf.
        return std::size_t(parent) < childTrees.size() &&
               std::size_t(position) < childTrees[std::size_t(parent)].thresholds.size();
    };
    for (std::size_t i = 0; i < childTrees.size(); ++i)
        if (parentTreeIDs[i] != -1 && !exists(parentTreeIDs[i], treeLocalIDs[i]))
            return "a node of its tree hangs at a place that isn't there";
    for (std::size_t i = 0; i < childClips.size(); ++i) {
        if (!exists(clipParentID[i], clipLocalIDs[i]))
            return "a leaf of its tree hangs at a place that isn't there";
        if (!childClips[i].clip) return "a leaf of its tree has no clip";
    }
    for (std::size_t i = 0; i < childTrees.size(); ++i)
        if (!topOf(i)) return "its tree has a circle, or is too deep";
    return parentTreeIDs[0] == -1 ? "" : "the root of its tree has a parent";
}

std::string_view Tree::fault(const LitAnimatorParameters& parameters) const {
    // This comes first because topOf below relies on links that have been checked.
    if (const std::string_view found = faultOfLinks(); !found.empty()) return found;
    for (std::size_t i = 0; i < childTrees.size(); ++i) {
        if (topOf(i) != 0) continue; // it is never evaluated
        const ChildTree& node = childTrees[i];
        if (node.type != LitAnimatorBlendTree::BlendTreeType::Simple1D)
            return "a node of its tree is not Simple1D";
        // An infinite or NaN threshold would spoil the interpolation, and an empty list leaves no
        // place to hang anything on.
        if (node.thresholds.empty() ||
            !std::ranges::all_of(node.thresholds, [](float one) { return std::isfinite(one); }))
            return "a node of its tree has no thresholds, or one that is no number";
        if (!findParameter(parameters, node.blendParameter))
            return "its tree blends on a parameter that isn't there";
        if (std::ranges::count(parametersNames, node.blendParameter) != 1)
            return "its tree blends on a parameter that parametersNames doesn't list once";
    }
    return {};
}

std::vector<AnimationClip*> Tree::GetClips() const {
    std::vector<AnimationClip*> distinct;
    for (const ChildClip& leaf : childClips) addDistinctClip(distinct, leaf.clip.get());
    return distinct;
}

std::vector<std::string> Tree::GetClipNames() const {
    std::vector<std::string> names;
    // Different clips may share a name; they count once here, since the Animation is addressed by
    // name.
    for (const AnimationClip* clip : GetClips())
        if (std::string name = clip->name().value_or(""); std::ranges::find(names, name) == names.end())
            names.push_back(std::move(name));
    return names;
}

std::span<ClipLink> Tree::clips() {
    // Built at the first call and then kept, so the links and their weights stay at the same
    // index; a later change to childClips isn't seen.
    if (m_run.clips.empty()) {
        for (std::string& name : GetClipNames()) m_run.clips.emplace_back(std::move(name));
        m_run.weights.resize(m_run.clips.size());
    }
    return m_run.clips;
}

// ---- Weights

void Tree::AssembleTrees() {
    // It throws before the first link is made, so a faulty tree is left without half of its links.
    if (const std::string_view found = faultOfLinks(); !found.empty()) throw InvalidOperationException(found);
    for (std::size_t i = 0; i < childTrees.size(); ++i)
        if (parentTreeIDs[i] != -1)
            childTrees[std::size_t(parentTreeIDs[i])].AddChild(childTrees[i], std::size_t(treeLocalIDs[i]));
    const std::span<ClipLink> named = clips();
    // Leaves whose clips have the same name lead to the same slot, so a leaf's index and its
    // clip's index can differ.
    for (std::size_t i = 0; i < childClips.size(); ++i) {
        const auto clip = std::ranges::find(named, childClips[i].clip->name().value_or(""), &ClipLink::name);
        if (clip != named.end())
            childTrees[std::size_t(clipParentID[i])].AddClip(std::size_t(clip - named.begin()),
                                                             std::size_t(clipLocalIDs[i]));
    }
    // A second assembly would add every link again.
    m_run.isAssembled = true;
}

void Tree::CalculateWeights(const LitAnimatorParameters& parameters) {
    if (!IsAssembled()) AssembleTrees();
    childTrees[0].CalculateWeights(parameters, 1);
    // Collecting is a pass of its own, because the weights of all nodes must be ready first.
    childTrees[0].CollectWeights(m_run.weights);
}

// ---- Playing

void Tree::blend(Animation* animation, float fadeLength, std::optional<float> startTime) {
    // Calling clips() here also fills m_run.clips and m_run.weights, which the body indexes
    // directly.
    for (std::size_t i = 0; i < clips().size(); ++i) {
        ClipLink& clip = m_run.clips[i];
        AnimationState* state = clip.stateToPlayIn(animation);
        if (!state) continue;
        state->blendMode = AnimationBlendMode::Blend;
        state->weight = m_run.weights[i];
        // Marks the clip's state as belonging to this tree until leave takes the mark off.
        state->stepGroup = this;
        if (state->weight >= leastWeight) {
            // Only a clip that isn't running yet is moved to the start time; one that runs would
            // jump.
            if (!state->enabled && startTime) state->setNormalizedTime(*startTime);
            animation->Blend(clip.name(), state->weight, fadeLength);
            m_run.hasPlayed = true;
        } else if (state->enabled) {
            // A weight of 0.005, for example, stops a running clip at once, without a fade.
            animation->Stop(clip.name());
        }
    }
}

// A clip that joins falls in with the others. From its own start it would pull them back, if it is heaviest.
void Tree::ApplyWeight(Animation* animation) { blend(animation, 0, playingTime(animation)); }

// Without a start time, a clip that joins begins at the position its state already has.
void Tree::CrossFade(Animation* animation, float fadeLength) { blend(animation, fadeLength, std::nullopt); }

void Tree::leave(Animation* animation) {
    // Another tree may have marked the same clip since, and its mark must stay.
    for (ClipLink& clip : clips())
        if (AnimationState* state = clip.stateIn(animation); state && state->stepGroup == this)
            state->stepGroup = nullptr;
}

void Tree::Stop(Animation* animation, float fadeLength) {
    for (ClipLink& clip : clips())
        if (AnimationState* state = clip.stateIn(animation)) state->fadeOut(fadeLength);
}

std::optional<float> Tree::playingTime(Animation* animation) {
    std::optional<float> time;
    // The last running clip in the list decides. A clip without length is passed over, as its
    // position says nothing in lengths. Nothing is returned when none runs.
    for (ClipLink& clip : clips())
        if (const AnimationState* state = clip.stateIn(animation);
            state && state->enabled && state->length() > 0)
            time = state->normalizedTime();
    return time;
}

float Tree::GetNormalizedTime(Animation* animation) {
    // Before anything has played it answers 1, a whole length; once something has, it answers 0
    // while no clip runs.
    return m_run.hasPlayed ? playingTime(animation).value_or(0) : 1;
}

void Tree::SetNormalizedTime(Animation* animation, float time) {
    // Stopped clips are moved too, so that all of them share one position.
    for (ClipLink& clip : clips())
        if (AnimationState* state = clip.stateIn(animation)) state->setNormalizedTime(time);
}
