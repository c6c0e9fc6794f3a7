#pragma once

#include "engine/Engine.h"

#include <functional>

// For members that a class takes over from something it leads to. The step says how to get there:
//
//     .method<via<&transformOf, &Transform::Translate>>("Translate")          // node:Translate(...)
//     .function<ofEngine<&Engine::scenes, &SceneManager::GetActiveScene>>("GetActiveScene")
//     .function<ofPart<Physics, &Physics::Raycast>>("Raycast")
//     .staticProperty<getterOf<&RenderSettings::fog>, setterOf<&RenderSettings::fog>>("fog")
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

// For classes without objects: a member of the running engine, one of its parts, and a plain field of a part
// or of what a step leads to.
template <auto Part> auto& engine() { return OmbraEngine::Engine::current().*Part; }
template <auto Part, auto Member> inline constexpr auto ofEngine = via<&engine<Part>, Member>;
template <class Part, auto Member> inline constexpr auto ofPart = via<&OmbraEngine::enginePart<Part>, Member>;

template <auto Field, auto Step> struct FieldVia;
template <class Owner, class V, V Owner::*Field, auto Step> struct FieldVia<Field, Step> {
    static const V& get() { return Step().*Field; }
    static void set(V value) { Step().*Field = std::move(value); }
};
template <class Part, class V> constexpr auto partWith(V Part::*) { return &OmbraEngine::enginePart<Part>; }
template <auto Field, auto Step = partWith(Field)>
inline constexpr auto getterOf = &FieldVia<Field, Step>::get;
template <auto Field, auto Step = partWith(Field)>
inline constexpr auto setterOf = &FieldVia<Field, Step>::set;

} // namespace Bindings
