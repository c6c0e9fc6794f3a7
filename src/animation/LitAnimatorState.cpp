/*
 * Keeps the position of a state while its clip or blend tree plays, and answers what happened
 * between two updates. Enter sets both positions to the present one; each Update moves the latest
 * into lastTime and reads a new one, and IsCrossed compares the two. Nearly everything else goes
 * through playedClips, which chooses the clips to act on.
 */
#include "animation/LitAnimatorState.h"

#include "util/object/Field.h"
#include "util/object/ReleaseLater.h"

#include <cmath>

using namespace OmbraEngine;

constinit TypeInfo LitAnimatorState::Type{describe<LitAnimatorState, Object>("LitAnimatorState")};

std::span<const Field> LitAnimatorState::fields() {
    static constexpr Field all[]{
        stored<&LitAnimatorState::m_tree>("m_tree"),
        stored<&LitAnimatorState::m_clip>("clip"),
        stored<&LitAnimatorState::name>("name"),
        stored<&LitAnimatorState::m_transitions>("transitions"),
    };
    return all;
}

LitAnimatorState::LitAnimatorState(Ref<AnimationClip> clip, std::string name)
    : name(std::move(name)), m_clip(std::move(clip)) {}

LitAnimatorState::LitAnimatorState(Ref<LitBlendTreeSerialization> tree, std::string name)
    : name(std::move(name)) {
    setBlendTree(tree.get());
}

void LitAnimatorState::setClip(AnimationClip* clip) {
    m_clip = clip;
    // The link goes by the name of the old clip; playedClips makes a new one when it is next
    // asked.
    m_run.clip.reset();
}

void LitAnimatorState::setBlendTree(LitBlendTreeSerialization* tree) {
    if (isBlendTree()) releaseLater(blendTree());
    m_tree.clear();
    if (tree) m_tree.emplace_back(tree);
    // A new tree has to be checked anew, and until then isBad must not keep it from playing.
    m_run.isChecked = m_run.isBad = false;
}

void LitAnimatorState::setTransitions(LitAnimatorTransitions transitions) {
    m_transitions = std::move(transitions);
    m_run.isChecked = false;
}

// The span points into the state or its tree, so setClip and setBlendTree invalidate it.
std::span<ClipLink> LitAnimatorState::playedClips() {
    if (m_run.isBad) return {};
    if (isBlendTree()) return blendTree()->clips();
    if (!m_clip) return {};
    if (!m_run.clip) m_run.clip.emplace(m_clip->name().value_or(""));
    return {&*m_run.clip, 1};
}

float LitAnimatorState::readTime(Animation* animation) {
    if (LitBlendTreeSerialization* tree = playedTree()) return tree->GetNormalizedTime(animation);
    for (ClipLink& clip : playedClips())
        if (const AnimationState* state = clip.stateIn(animation)) return state->normalizedTime();
    // With nothing to read from, the position stands still, and so the next Update crosses
    // nothing.
    return m_run.time;
}

void LitAnimatorState::Update(Animation* animation) {
    m_run.lastTime = std::exchange(m_run.time, readTime(animation));
}

void LitAnimatorState::Enter(Animation* animation) { m_run.lastTime = m_run.time = readTime(animation); }

bool LitAnimatorState::IsCrossed(float threshold) const {
    if (m_run.time - m_run.lastTime >= 1) return true;
    // From 1.8 to 2.1 with threshold 0.9 the mark is 1 + 0.9 = 1.9, which is crossed. A position
    // exactly on the mark counts in the update that reaches it and not again in the next, as the
    // left comparison is strict.
    const float mark = std::floor(m_run.lastTime) + threshold;
    return m_run.lastTime < mark && mark <= m_run.time;
}

void LitAnimatorState::SetNormalizedTime(Animation* animation, float normalizedTime) {
    for (ClipLink& clip : playedClips())
        if (AnimationState* state = clip.stateIn(animation)) state->setNormalizedTime(normalizedTime);
}

void LitAnimatorState::beginAt(Animation* animation, float normalizedTime, float secondsAgo) {
    for (ClipLink& clip : playedClips())
        if (AnimationState* state = clip.stateIn(animation)) state->beginAt(normalizedTime, secondsAgo);
}

bool LitAnimatorState::hasRunOut(Animation* animation) {
    bool hasRunOut = false;
    for (ClipLink& clip : playedClips()) {
        const AnimationState* state = clip.stateIn(animation);
        // One clip that still runs is enough for a no; without any clip state the answer is no as
        // well.
        if (state && state->enabled) return false;
        hasRunOut |= state && state->hasRunOut();
    }
    return hasRunOut;
}
