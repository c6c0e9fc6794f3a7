/*
 * Times one engine step, and counts its allocations, with 10,000 copies of one template alive. The
 * template gets its Animation, and in the second run a LitAnimator too, before it is copied, so
 * that every copy starts out with the same components. A global counter is read before and after
 * each step, and the growth is summed over the timed loop.
 */
#include "tests/support/Allocations.h"

#include "animation/LitAnimator.h"
#include "engine/Engine.h"

#include <benchmark/benchmark.h>

using namespace OmbraEngine;

namespace {

// It rests in a state with two transitions, which wait for a trigger and for a speed.
void giveLitAnimator(SceneNode& model, Ref<AnimationClip> clip) {
    LitAnimatorParameters parameters;
    LitAnimatorTransitions transitions;
    for (const bool isTrigger : {true, false}) {
        // The reference is to the parameter itself, not to its slot in the list, so it stays valid
        // when the list grows in the next round.
        LitAnimatorParameter& parameter = *parameters.emplace_back(make<LitAnimatorParameter>());
        parameter.name = LitParameterName(isTrigger ? "attack" : "speed");
        parameter.kind = isTrigger ? LitAnimatorParameterType::Trigger : LitAnimatorParameterType::Float;
        transitions.emplace_back(make<LitAnimatorStateTransition>())->conditions = {
            {LitAnimatorConditionMode::Greater, 1, parameter.name}};
    }
    LitAnimator::Layers layers;
    // The machine belongs to the layer, so it has to be filled before the layers are moved into
    // the animator.
    LitAnimatorMachine& machine = layers.emplace_back(make<LitAnimatorLayer>())->stateMachine;
    machine.states.emplace_back(make<LitAnimatorState>(clip, "Idle"))->setTransitions(std::move(transitions));
    machine.defaultState = machine.states[0];
    LitAnimator* animator = model.AddComponent<LitAnimator>();
    animator->setLayers(std::move(layers));
    animator->setParameters(std::move(parameters));
}

// A frame of 10,000 characters that play a clip of three curves: 0 by itself, 1 under a LitAnimator.
void restingCharacters(benchmark::State& state) {
    Engine engine;
    const auto clip = make<AnimationClip>();
    clip->setName("idle");
    clip->wrapMode = WrapMode::Loop;
    for (const char* property : {"localPosition.x", "localPosition.y", "localPosition.z"})
        clip->SetCurve("", &Transform::Type, property, AnimationCurve::EaseInOut(0, 0, 1, 1).get());
    const Ref<SceneNode> model = SceneNode::CreateTemplate();
    Animation* animation = model->AddComponent<Animation>();
    animation->AddClip((animation->clip = clip).get(), "idle");
    if (state.range(0)) giveLitAnimator(*model, clip);
    for (int i = 0; i < 10'000; ++i) EngineObject::Instantiate(model.get());
    // Untimed steps, which keep the work of the copies' first frames out of the figures.
    for (int i = 0; i < 3; ++i) engine.Step(1.0f / 60);

    std::size_t allocated = 0;
    for (auto _ : state) {
        const std::size_t before = allocations;
        engine.Step(1.0f / 60);
        allocated += allocations - before;
    }
    // The library divides by the iterations: 600 allocations in 200 steps show as 3.
    state.counters["allocations"] = benchmark::Counter(double(allocated), benchmark::Counter::kAvgIterations);
}
BENCHMARK(restingCharacters)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

} // namespace
