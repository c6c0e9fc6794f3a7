#pragma once

#include "util/object/Ref.h"

#include <array>

class KZBehavior;

enum class BehaviorType {
    Invalid = -1,
    Move,
    AvatarMove,
    Turn,
    SkillJump,
    SkillMove,
    Fly,
    AutoMove,
    NumType
};

// The behaviours of one object, at most one of each kind. Whatever a behaviour does may call a script, and
// that may change the list in any way.
class BehaviorList {
public:
    BehaviorList();
    ~BehaviorList();

    void add(const Ref<KZBehavior>& behavior); // in the place of the one of its kind, which is cancelled
    KZBehavior* find(BehaviorType type) const; // a valid one
    void remove(BehaviorType type);
    void clear();   // what the callbacks add stays
    void discard(); // without a word to anybody

    void tick(float dt);
    void tellOfNewModel();

private:
    using Slots = std::array<Ref<KZBehavior>, std::size_t(BehaviorType::NumType)>;
    KZBehavior* at(std::size_t index) const {
        return index < m_slots.size() ? m_slots[index].get() : nullptr;
    }
    void sweep();

    Slots m_slots; // in the order added; the empty ones come last
};
