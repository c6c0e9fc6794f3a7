#pragma once

#include "engine/animation/Sampler.h"

namespace OmbraEngine {

struct Time;

// What Animation and Animator have in common: a place in the animation pass, and a sampler. The pass first
// has all of them write their values, and then tells what has happened.
class AnimationPlayer : public Behaviour {
public:
    void OnEnable() override;
    void OnDisable() override;

protected:
    // Calls that wait until the values are written. Those of a player that has gone meanwhile, or whose node
    // is inactive, are dropped.
    class Notices {
    public:
        void add(AnimationPlayer& sender, std::function<void()> call);
        void addEvents(AnimationPlayer& sender, const AnimationClip::Events& events, AnimationState* from);
        void deliver();

    private:
        std::vector<std::pair<Weak<AnimationPlayer>, std::function<void()>>> m_calls;
    };

    virtual void advance(const Time& time, Notices& notices) = 0;

    NotCopied<Sampler> m_sampler;

private:
    struct Pass;
};

} // namespace OmbraEngine
