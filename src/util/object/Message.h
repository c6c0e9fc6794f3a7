#pragma once

#include "util/object/Convert.h"

// Makes a method callable by its name: by SendMessage, by the events of animations, by saved listeners.
//
//     constexpr Message doorMessages[]{message<&Door::Open>("Open"), message<&Door::SetAngle>("SetAngle")};
//     constinit TypeInfo Door::Type{describe<Door, ScriptBehaviour>("Door", doorMessages)};
//
// It may take pointers to objects, and values that have a box; an enumeration comes as its number.
namespace Messaging {

template <class V> struct Parameter {
    static TypeInfo& type() { return ValueType<V>::get(); }
    static V from(Object* argument) {
        const Ref<Object> fitted = fitInto(type(), argument);
        return fitted ? *unbox<V>(fitted.get()) : V{};
    }
};
template <class T> struct Parameter<T*> {
    static TypeInfo& type() { return T::Type; }
    static T* from(Object* argument) { return static_cast<T*>(fitInto(type(), argument).get()); }
};
template <> struct Parameter<std::string_view> : Parameter<std::string> {};
template <class E>
requires std::is_enum_v<E>
struct Parameter<E> : Parameter<std::int32_t> {
    static E from(Object* argument) { return static_cast<E>(Parameter<std::int32_t>::from(argument)); }
};

void checkCount(std::size_t taken, std::size_t given);

template <auto Method, class Signature = decltype(Method)> struct Call;
template <auto Method, class T, class R, class... A> struct Call<Method, R (T::*)(A...)> {
    static_assert(sizeof...(A) <= 4, "a message has at most four parameters");
    static constexpr std::array<TypeInfo& (*)(), sizeof...(A)> types{
        &Parameter<std::remove_cvref_t<A>>::type...};

    static void call(Object& receiver, std::span<Object* const> arguments) {
        checkCount(sizeof...(A), arguments.size());
        [&]<std::size_t... I>(std::index_sequence<I...>) {
            (static_cast<T&>(receiver).*Method)(Parameter<std::remove_cvref_t<A>>::from(arguments[I])...);
        }
        (std::index_sequence_for<A...>());
    }
};
template <auto Method, class T, class R, class... A>
struct Call<Method, R (T::*)(A...) const> : Call<Method, R (T::*)(A...)> {};

} // namespace Messaging

template <auto Method> constexpr Message message(std::string_view name) {
    return {name, Messaging::Call<Method>::types, &Messaging::Call<Method>::call};
}
