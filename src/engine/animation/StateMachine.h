#pragma once

#include "engine/animation/AnimatorValues.h"

namespace OmbraEngine {

class Sampler;

// One layer of a controller, running: the state that it is in, and the one that it fades into.
class StateMachine {
public:
    // A stay in a state.
    struct Visit {
        const AnimatorState* state = nullptr;
        double time = 0, previousTime = 0; // in lengths
        bool hasMoved = false, isAnnounced = false;
    };
    struct Change {
        const AnimatorState* state;
        AnimatorStateInfo info;
        bool enters;
    };

    // Both must outlive it. The controller gives the clips.
    StateMachine(const AnimatorLayer& layer, const RuntimeAnimatorController& controller);

    const AnimatorLayer& layer() const { return *m_layer; }
    float weight;

    const Visit& current() const { return m_current; }
    const Visit& next() const { return m_next; } // it has a state during a transition only
    AnimatorStateInfo infoOf(const Visit& visit) const;
    std::vector<AnimatorClipInfo> clipsOf(const Visit& visit) const;
    AnimatorTransitionInfo transitionInfo() const;
    double secondsOf(const AnimatorState* state) const; // its length; 1 for one that has none

    // Both interrupt a transition. Without a time, a state that is playing goes on.
    void play(const AnimatorState& state, std::optional<double> time);
    void crossFade(const AnimatorState& state, double seconds, std::optional<double> time, float done);

    // Adds the events that it passes, and takes at most one transition.
    void advance(double seconds, AnimatorValues& values, AnimationClip::Events& passed);
    std::vector<Change> takeChanges() { return std::exchange(m_changes, {}); } // of states with behaviours
    void addPose(Sampler& sampler, const SceneNode& root) const;

private:
    AnimationClip* clipOf(const AnimatorState* state) const;
    double clipTime(const AnimatorState& state, double time) const;
    float progress() const;
    float weightOf(const Visit& visit) const { return &visit == &m_next ? progress() : 1 - progress(); }
    void move(Visit& visit, double seconds, AnimationClip::Events& passed) const;
    bool hasPassed(float exitTime) const;
    bool tryTransition(const AnimatorTransition& transition, AnimatorValues& values);
    void takeTransition(AnimatorValues& values);
    void announce();
    void leave(Visit& visit);
    void endTransition();

    const AnimatorLayer* m_layer;
    const RuntimeAnimatorController* m_controller;
    Visit m_current, m_next;
    double m_duration = 0, m_elapsed = 0; // of the transition, in seconds
    std::vector<Change> m_changes;
};

} // namespace OmbraEngine
