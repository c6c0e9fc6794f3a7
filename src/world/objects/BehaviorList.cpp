/*
 * Keeps the behaviours packed at the front of a fixed array and ticks them in that order. One that
 * is removed or has finished is only marked invalid by end; sweep takes it out once tick has
 * walked the list, so the slots don't shift under that walk. tick fetches each slot anew through
 * at, since a callback may have changed the list.
 */
#include "world/objects/BehaviorList.h"

#include "engine/Log.h"
#include "world/objects/KZBehavior.h"

#include <algorithm>

BehaviorList::BehaviorList() = default;
BehaviorList::~BehaviorList() = default;

void BehaviorList::add(const Ref<KZBehavior>& behavior) {
    // There are as many slots as kinds, so this finds the one of the same kind or an empty slot,
    // provided that behavior has one of these kinds.
    Ref<KZBehavior>& slot = *std::ranges::find_if(m_slots, [&](const Ref<KZBehavior>& other) {
        return !other || other->behaviorType() == behavior->behaviorType();
    });
    // The new one is in place before the old one's callbacks run, and these may already end it,
    // hence the check below.
    const Ref<KZBehavior> replaced = std::exchange(slot, behavior);
    if (replaced) {
        replaced->end(BehaviorFinishState::Cancel, true);
        replaced->retire();
    }
    if (behavior->IsValid()) behavior->OnAdded(bool(replaced));
}

KZBehavior* BehaviorList::find(BehaviorType type) const {
    for (const Ref<KZBehavior>& behavior : m_slots)
        if (behavior && behavior->IsValid() && behavior->behaviorType() == type) return behavior.get();
    return nullptr;
}

void BehaviorList::remove(BehaviorType type) {
    if (KZBehavior* behavior = find(type)) behavior->end(BehaviorFinishState::Cancel, false);
}

void BehaviorList::clear() {
    for (const Ref<KZBehavior>& behavior : std::exchange(m_slots, {})) {
        if (!behavior) break;
        behavior->end(BehaviorFinishState::Clear, false);
        behavior->retire();
    }
}

void BehaviorList::discard() {
    for (const Ref<KZBehavior>& behavior : std::exchange(m_slots, {}))
        if (behavior) behavior->retire();
}

void BehaviorList::tick(float dt) {
    for (std::size_t i = 0; KZBehavior* behavior = at(i); ++i)
        OmbraEngine::guarded("a behaviour of an object", [&] {
            // If Tick has itself ended or retired the behaviour, end finds it invalid and does
            // nothing.
            if (behavior->IsValid() && behavior->Tick(dt)) behavior->end(BehaviorFinishState::Success, false);
        });
    sweep();
}

void BehaviorList::sweep() {
    for (std::size_t i = 0; KZBehavior* behavior = at(i);) {
        if (behavior->IsValid()) {
            ++i;
            continue;
        }
        // The index stays: with A, B, C and B invalid, C moves to 1 and is looked at next.
        const Ref<KZBehavior> leaving = std::move(m_slots[i]);
        std::shift_left(m_slots.begin() + std::ptrdiff_t(i), m_slots.end(), 1);
        leaving->retire();
    }
}

void BehaviorList::tellOfNewModel() {
    for (std::size_t i = 0; KZBehavior* behavior = at(i); ++i)
        if (behavior->IsValid()) behavior->OnAnimationModelChange();
}
