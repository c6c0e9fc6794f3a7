/*
 * Holds the data that an Animator runs on, and finds the state that a name hash means. Layers
 * contain states, these contain transitions, and a transition names its destination and the
 * parameters of its conditions by key rather than by pointer. OnLoaded() looks these names up
 * once, so that a controller with a wrong one fails there and not in the middle of a transition.
 * The field tables give the members their stored names.
 */
#include "engine/animation/AnimatorController.h"

#include "util/object/Box.h"
#include "util/object/Field.h"

#include <algorithm>
#include <fmt/format.h>

namespace OmbraEngine {

constinit TypeInfo RuntimeAnimatorController::Type{
    describe<RuntimeAnimatorController, EngineObject>("OmbraEngine.RuntimeAnimatorController")};
constinit TypeInfo AnimatorController::Type{
    describe<AnimatorController, RuntimeAnimatorController>("OmbraEngine.AnimatorController")};
constinit TypeInfo AnimatorStateBehaviour::Type{
    describe<AnimatorStateBehaviour, EngineObject>("OmbraEngine.AnimatorStateBehaviour")};
constinit TypeInfo AnimatorParameter::Type{describeValue<AnimatorParameter>("OmbraEngine.AnimatorParameter")};

// The array is static because the span that is returned only points at it; the other field tables
// here do the same.
std::span<const Field> AnimatorParameter::fields() {
    static constexpr Field all[]{
        stored<&AnimatorParameter::name>("name"),
        stored<&AnimatorParameter::kind>("kind"),
        stored<&AnimatorParameter::defaultValue>("defaultValue"),
    };
    return all;
}

std::span<const Field> AnimatorCondition::fields() {
    static constexpr Field all[]{
        stored<&AnimatorCondition::parameter>("parameter"),
        stored<&AnimatorCondition::mode>("mode"),
        stored<&AnimatorCondition::threshold>("threshold"),
    };
    return all;
}

std::span<const Field> AnimatorTransition::fields() {
    static constexpr Field all[]{
        stored<&AnimatorTransition::destination>("destination"),
        stored<&AnimatorTransition::conditions>("conditions"),
        stored<&AnimatorTransition::exitTime>("exitTime"),
        stored<&AnimatorTransition::duration>("duration"),
        stored<&AnimatorTransition::hasFixedDuration>("hasFixedDuration"),
        stored<&AnimatorTransition::offset>("offset"),
        stored<&AnimatorTransition::canTransitionToSelf>("canTransitionToSelf"),
    };
    return all;
}

std::span<const Field> AnimatorState::fields() {
    static constexpr Field all[]{
        stored<&AnimatorState::name>("name"),
        stored<&AnimatorState::clip>("clip"),
        stored<&AnimatorState::speed>("speed"),
        stored<&AnimatorState::tag>("tag"),
        stored<&AnimatorState::transitions>("transitions"),
        stored<&AnimatorState::behaviours>("behaviours"),
    };
    return all;
}

std::span<const Field> AnimatorLayer::fields() {
    static constexpr Field all[]{
        stored<&AnimatorLayer::name>("name"),
        stored<&AnimatorLayer::states>("states"),
        stored<&AnimatorLayer::defaultState>("defaultState"),
        stored<&AnimatorLayer::anyStateTransitions>("anyStateTransitions"),
        stored<&AnimatorLayer::weight>("weight"),
        stored<&AnimatorLayer::additive>("additive"),
    };
    return all;
}

std::span<const Field> AnimatorController::fields() {
    static constexpr Field all[]{
        stored<&AnimatorController::parameters>("parameters"),
        stored<&AnimatorController::layers>("layers"),
    };
    return all;
}

// Starts from the clips of the machines and exchanges each for what clipFor() gives. Doubles were
// taken out before that, so two clips with the same replacement put it in the list twice. Without
// machines the list is empty.
std::vector<AnimationClip*> RuntimeAnimatorController::animationClips() {
    std::vector<AnimationClip*> clips;
    if (const AnimatorController* controller = machines()) clips = controller->clips();
    for (AnimationClip*& clip : clips) clip = clipFor(clip);
    return clips;
}

// Hashes on from the layer's own hash, so layer Base and state Run go by "Base.Run" without that
// text being built.
std::int32_t AnimatorLayer::fullPathHash(const AnimatorState& state) const {
    return animatorHash(state.name.text(), animatorHash(".", name.hash()));
}

bool AnimatorLayer::goesBy(const AnimatorState& state, std::int32_t hash) const {
    return state.name.hash() == hash || fullPathHash(state) == hash;
}

// Of two states with the same name the first one wins. The pointer leads into states and holds
// only as long as that vector is unchanged.
const AnimatorState* AnimatorLayer::find(std::int32_t hash) const {
    for (const AnimatorState& state : states)
        if (goesBy(state, hash)) return &state;
    return nullptr;
}

// Gives each clip once, in the order of first use; states without a clip add nothing.
std::vector<AnimationClip*> AnimatorController::clips() const {
    std::vector<AnimationClip*> all;
    for (const AnimatorLayer& layer : layers)
        for (const AnimatorState& state : layer.states)
            if (AnimationClip* clip = state.clip.get(); clip && std::ranges::find(all, clip) == all.end())
                all.push_back(clip);
    return all;
}

void AnimatorController::OnLoaded() {
    // Destinations are looked up in the layer's own states, so a transition can't lead to another
    // layer. "Run" and "Base.Run" both pass in a layer Base, since find() takes either hash; a
    // parameter goes by its plain name only.
    const auto check = [&](const AnimatorLayer& layer, const std::vector<AnimatorTransition>& transitions) {
        for (const AnimatorTransition& transition : transitions) {
            if (!layer.find(transition.destination.hash()))
                throw ArgumentException(fmt::format("the layer \"{}\" has no state \"{}\"", layer.name.text(),
                                                    transition.destination.text()));
            for (const AnimatorCondition& condition : transition.conditions)
                if (std::ranges::none_of(
                        parameters, [&](auto& one) { return one.name.hash() == condition.parameter.hash(); }))
                    throw ArgumentException(
                        fmt::format("there is no parameter \"{}\"", condition.parameter.text()));
        }
    };
    for (const AnimatorLayer& layer : layers) {
        check(layer, layer.anyStateTransitions);
        for (const AnimatorState& state : layer.states) check(layer, state.transitions);
    }
}

// Clearing the layers drops the references to clips and behaviours, and ends the pointers that
// find() gave.
void AnimatorController::die() {
    RuntimeAnimatorController::die();
    parameters.clear();
    layers.clear();
}

} // namespace OmbraEngine
