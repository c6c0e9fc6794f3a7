#pragma once

#include "engine/Engine.h"

#include <functional>

// For members that a class takes over from something it leads to. The step says how to get there:
//
//     .method<via<&transformOf, &Transform::Translate>>("Translate")          // node:Translate(...)
//     .function<ofEngine<&Engine::scenes, &SceneManager::GetActiveScene>>("GetActiveScene")
namespace Bindings {

template <auto Step, auto Member, class StepType = decltype(Step), class MemberType = decltype(Member)>
struct Via;

template <auto Step, auto Member, class Next, class... From, class T, class R, class... A>
struct Via<Step, Member, Next& (*)(From...), R (T::*)(A...)> {
    static R call(From... from, A... a) { return std::invoke(Member, Step(from...), std::forward<A>(a)...); }
};
template <auto Step, auto Member, class Next, class... From, class T, class R, class... A>
struct Via<Step, Member, Next& (*)(From...), R (T::*)(A...) const>
    : Via<Step, Member, Next& (*)(From...), R (T::*)(A...)> {};
template <auto Step, auto Member, class Next, class... From, class T, class R, class... A>
struct Via<Step, Member, Next& (*)(From...), R (*)(T&, A...)> // a function that takes what the step leads to
    : Via<Step, Member, Next& (*)(From...), R (Next::*)(A...)> {};

template <auto Step, auto Member> inline constexpr auto via = &Via<Step, Member>::call;

// A part of the engine that is running, for classes without objects.
template <auto Part> auto& engine() { return OmbraEngine::Engine::current().*Part; }
template <auto Part, auto Member> inline constexpr auto ofEngine = via<&engine<Part>, Member>;

} // namespace Bindings
