#pragma once

#include "host/lua/BaseFunctions.h"
#include "host/lua/ClassTable.h"
#include "host/lua/Values.h"

#include <tuple>

// The table of a class that scripts use: one line a member. Everything else follows from its C++ types.
//
//     ClassTable lineRenderer() {
//         return Class<LineRenderer>()
//             .field<&LineRenderer::loop>("loop")                                // get_loop, set_loop
//             .property<&LineRenderer::color, &LineRenderer::setColor>("color")  // and expand_get_color ...
//             .method<&LineRenderer::Simplify>("Simplify")
//             .method<&setCount>("SetCount")             // written beside the table, takes the object first
//             .function<&LineRenderer::Shared>("Shared") // takes none: LineRenderer.Shared()
//     }
//
// The engine's own types are an EngineClass instead: all their members refuse an object that was destroyed.
//
// A parameter V& is read and given back after the result; Out<V>& is only given back. T* may be null, T& not.
// A lua_State* is the caller's, for the member that looks at its arguments itself.
namespace LuaInterface {

template <class V> struct Out {
    using Given = V;
    V value{};
};

// Picks one of several members with the same name: overload<void (Light::*)(int)>(&Light::Set).
template <class Signature> constexpr Signature overload(Signature member) { return member; }

// ---- From a member to the C function that Lua calls

namespace Wrapping {

template <class V> constexpr bool isObject = std::is_base_of_v<Object, V> || std::is_abstract_v<V>;

template <bool Expanded, class V> struct FormOf { using type = LuaValue<V>; };
template <Expandable V> struct FormOf<true, V> { using type = ExpandedValue<V>; };
template <bool Expanded, class V>
constexpr int widthOf = Expanded&& Expandable<V> ? sizeof(V) / sizeof(float) : 1;

// One parameter A of a member on its way in, and back out if it goes by reference.
template <bool Expanded, class A> struct Argument {
    using V = std::remove_cvref_t<A>;
    using Form = typename FormOf<Expanded, V>::type;
    V value;
    Argument(lua_State* L, int& index) : value(Form::read(L, index)) { index += widthOf<Expanded, V>; }
    A&& pass() { return static_cast<A&&>(value); }
    int giveBack(lua_State* L) {
        if constexpr (std::is_same_v<A, V&>)
            return Form::push(L, value);
        else
            return 0;
    }
};

template <bool Expanded, class V> struct Argument<Expanded, Out<V>&> {
    Out<V> value;
    Argument(lua_State*, int&) {}
    Out<V>& pass() { return value; }
    int giveBack(lua_State* L) { return FormOf<Expanded, V>::type::push(L, value.value); }
};

NullReferenceException nilFor(const TypeInfo& type);

// An object or an interface that must be there.
template <bool Expanded, class T>
requires isObject<T>
struct Argument<Expanded, T&> {
    T* object;
    Argument(lua_State* L, int& index) : object(LuaStatic::OptObj<std::remove_const_t<T>>(L, index++)) {}
    void require() const {
        if (!object) throw nilFor(T::Type);
    }
    T& pass() { return *object; }
    int giveBack(lua_State*) { return 0; }
};

// The state of the caller: it takes no argument.
template <bool Expanded> struct Argument<Expanded, lua_State*> {
    lua_State* L;
    Argument(lua_State* state, int&) : L(state) {}
    lua_State* pass() { return L; }
    int giveBack(lua_State*) { return 0; }
};

template <class A> void require(const A& argument) {
    if constexpr (requires { argument.require(); }) argument.require();
}

template <class A> struct Expands : std::bool_constant<Expandable<std::remove_cvref_t<A>>> {};
template <class V> struct Expands<Out<V>&> : Expands<V> {};

template <class V> TypeInfo& typeOf() {
    if constexpr (isObject<V>)
        return V::Type;
    else
        return LuaValue<V>::type();
}

template <class A> constexpr Shape::Parameter describe() {
    using V = std::remove_cvref_t<A>;
    if constexpr (std::is_void_v<A> || std::same_as<V, lua_State*>)
        return {};
    else if constexpr (requires { typename V::Given; })
        return {&typeOf<typename V::Given>, Shape::Parameter::Out};
    else
        return {&typeOf<V>,
                std::same_as<A, V&> && !isObject<V> ? Shape::Parameter::Ref : Shape::Parameter::In};
}

// Everything that members with the same types have in common is compiled once for all of them.
template <class R, class... A> struct Signature {
    static constexpr bool hasTwin = (Expands<R>::value || ... || Expands<A>::value);
    static constexpr std::array<Shape::Parameter, sizeof...(A)> parameters{describe<A>()...};
    static constexpr Shape described{parameters, describe<R>().type};
    static constexpr bool looksItself = (std::same_as<A, lua_State*> || ...); // at more arguments than these
    static constexpr const Shape* shape = looksItself ? nullptr : &described;

    using Call = R (*)(void* object, A...);
    template <auto F, class T> static R onObject(void* object, A... arguments) {
        if constexpr (std::is_member_pointer_v<decltype(F)>)
            return (static_cast<T*>(object)->*F)(std::forward<A>(arguments)...);
        else
            return F(*static_cast<T*>(object), std::forward<A>(arguments)...);
    }
    template <auto F> static R onNothing(void*, A... arguments) { return F(std::forward<A>(arguments)...); }

    // Reads the arguments from `index` on, makes the call, and leaves its results.
    template <bool Expanded> static int run(lua_State* L, int index, void* object, Call call) {
        return run<Expanded>(L, index, object, call, std::index_sequence_for<A...>());
    }
    template <bool Expanded, std::size_t... I>
    static int run(lua_State* L, [[maybe_unused]] int index, void* object, Call call,
                   std::index_sequence<I...>) {
        std::tuple<Argument<Expanded, A>...> arguments{Argument<Expanded, A>(L, index)...}; // in this order
        (require(std::get<I>(arguments)), ...);
        int results = 0;
        if constexpr (std::is_void_v<R>)
            call(object, std::get<I>(arguments).pass()...);
        else if constexpr (isObject<std::remove_cvref_t<R>>)
            results = LuaValue<std::remove_reference_t<R>*>::push(
                L, &call(object, std::get<I>(arguments).pass()...));
        else
            results = FormOf<Expanded, std::remove_cvref_t<R>>::type::push(
                L, call(object, std::get<I>(arguments).pass()...));
        ((results += std::get<I>(arguments).giveBack(L)), ...);
        return results;
    }
};

// The parameters of anything callable, without its receiver.
template <class F> struct SignatureOf : SignatureOf<decltype(&F::operator())> {};
template <class R, class... A> struct SignatureOf<R (*)(A...)> {
    using type = Signature<R, A...>;
    using withoutFirst = type;
};
template <class R, class First, class... A> struct SignatureOf<R (*)(First, A...)> {
    using type = Signature<R, First, A...>;
    using withoutFirst = Signature<R, A...>;
};
template <class R, class C, class... A> struct SignatureOf<R (C::*)(A...)> : SignatureOf<R (*)(A...)> {};
template <class R, class C, class... A>
struct SignatureOf<R (C::*)(A...) const> : SignatureOf<R (*)(A...)> {};
template <class R, class... A> struct SignatureOf<R (*)(A...) noexcept> : SignatureOf<R (*)(A...)> {};
template <class R, class C, class... A>
struct SignatureOf<R (C::*)(A...) noexcept> : SignatureOf<R (*)(A...)> {};
template <class R, class C, class... A>
struct SignatureOf<R (C::*)(A...) const noexcept> : SignatureOf<R (*)(A...)> {};

// All parameters of a function, and those of a member without its receiver.
template <auto F> using Whole = typename SignatureOf<std::remove_const_t<decltype(F)>>::type;
template <auto F>
using Own = std::conditional_t<std::is_member_pointer_v<decltype(F)>, Whole<F>,
                               typename SignatureOf<std::remove_const_t<decltype(F)>>::withoutFirst>;

// The receiver at index 1. A structure is copied, and what became of the copy is put back behind the same
// userdata.
template <class T>
concept Structure = !std::is_base_of_v<Object, T> && !std::is_polymorphic_v<T>;

template <Structure T> const T& receivingValue(lua_State* L) { // nil is as wrong as anything else
    if (const T* value = unbox<T>(LuaStatic::objectAt(L, 1))) return *value;
    LuaStatic::wrongObject(L, 1, ValueType<T>::get());
}

template <class T, bool PutBack> struct Receiver {
    T* object;
    explicit Receiver(lua_State* L) : object(LuaStatic::CheckObj<T>(L, 1)) {}
    T& get() { return *object; }
    void done(lua_State*) {}
};
template <Structure T, bool PutBack> struct Receiver<T, PutBack> {
    T value;
    explicit Receiver(lua_State* L) : value(receivingValue<T>(L)) {}
    T& get() { return value; }
    void done(lua_State* L) {
        if (PutBack) LuaStatic::ModifyValue(L, 1, new Box<T>(value));
    }
};

[[noreturn]] void refuseDestroyed(const Object& object);

template <lua_CFunction F, class T> int callIfAlive(lua_State* L) {
    if (const T* object = LuaStatic::CheckObj<T>(L, 1); object->destroyed()) refuseDestroyed(*object);
    return F(L);
}

template <auto F, class T, bool AliveOnly, bool PutBack, bool Expanded> int callMember(lua_State* L) {
    Receiver<T, PutBack> receiver(L);
    if constexpr (AliveOnly)
        if (receiver.get().destroyed()) refuseDestroyed(receiver.get());
    const int results =
        Own<F>::template run<Expanded>(L, 2, &receiver.get(), &Own<F>::template onObject<F, T>);
    receiver.done(L);
    return results;
}

template <auto F, bool Expanded> int callFunction(lua_State* L) {
    return Whole<F>::template run<Expanded>(L, 1, nullptr, &Whole<F>::template onNothing<F>);
}

// Calls a function that destroys its first argument, and forgets that argument's userdata.
template <lua_CFunction F> int callAndForget(lua_State* L) {
    const int results = F(L);
    LuaStatic::RemoveSceneNode(lua_touserdata(L, 1));
    return results;
}

template <auto Field> struct FieldOf;
template <class T, class V, V T::*Field> struct FieldOf<Field> {
    static const V& get(const T& object) { return object.*Field; }
    static void set(T& object, V value) { object.*Field = std::move(value); }
};
template <class V, V* Field> struct FieldOf<Field> {
    static const V& get() { return *Field; }
    static void set(V value) { *Field = std::move(value); }
};

// A getter and a setter belong together when they have the same type. Text may come as a string or as a view.
template <class V> struct Plain { using type = V; };
template <> struct Plain<std::string_view> { using type = std::string; };
template <> struct Plain<std::optional<std::string_view>> { using type = std::optional<std::string>; };

template <class Get, class Set> constexpr bool haveSameType = false;
template <class R, class V>
constexpr bool haveSameType<Signature<R>, Signature<void, V>> =
    std::same_as<typename Plain<std::remove_cvref_t<R>>::type, typename Plain<std::remove_cvref_t<V>>::type>;

} // namespace Wrapping

// ---- The table

template <class T, bool AliveOnly = false> class Class : public ClassTable {
public:
    Class() : ClassTable{ValueType<T>::get(), {}} {}

    // Members of the object.
    template <auto Field> Class& field(std::string_view name) {
        return property<&Wrapping::FieldOf<Field>::get, &Wrapping::FieldOf<Field>::set>(name);
    }
    template <auto Field> Class& readOnlyField(std::string_view name) {
        return property<&Wrapping::FieldOf<Field>::get>(name);
    }
    template <auto Get> Class& property(std::string_view name) { return member<Row::Getter, Get>(name); }
    template <auto Get, auto Set> Class& property(std::string_view name) {
        static_assert(Wrapping::haveSameType<Wrapping::Own<Get>, Wrapping::Own<Set>>,
                      "the getter and the setter of a property have the same type");
        return property<Get>(name).template member<Row::Setter, Set>(name);
    }
    template <auto Set> Class& writeOnlyProperty(std::string_view name) {
        return member<Row::Setter, Set>(name);
    }
    template <auto Function> Class& method(std::string_view name) {
        return member<Row::Method, Function>(name);
    }

    // Members of the class itself.
    template <auto Function> Class& function(std::string_view name) {
        return free<Row::Method, Function>(name);
    }
    template <auto Function>
    Class& destroyer(std::string_view name) { // forgets the userdata of what it destroys
        add(Row::Method, name, true,
            LuaStatic::guarded<Wrapping::callAndForget<Wrapping::callFunction<Function, false>>>, nullptr,
            Wrapping::Whole<Function>::shape);
        return *this;
    }
    template <auto Field> Class& staticField(std::string_view name) {
        return staticProperty<&Wrapping::FieldOf<Field>::get, &Wrapping::FieldOf<Field>::set>(name);
    }
    template <auto Field> Class& readOnlyStaticField(std::string_view name) { // or a constant
        return staticProperty<&Wrapping::FieldOf<Field>::get>(name);
    }
    template <auto Get> Class& staticProperty(std::string_view name) { return free<Row::Getter, Get>(name); }
    template <auto Get, auto Set> Class& staticProperty(std::string_view name) {
        static_assert(Wrapping::haveSameType<Wrapping::Whole<Get>, Wrapping::Whole<Set>>,
                      "the getter and the setter of a property have the same type");
        return staticProperty<Get>(name).template free<Row::Setter, Set>(name);
    }

    // Called by the class's short name unless another one is given.
    template <class... A> Class& constructor(std::string_view name = {}) {
        return free<Row::Constructor, &construct<A...>>(name.empty() ? type.shortName() : name);
    }
    template <auto Function> Class& factory(std::string_view name = {}) { // a function that makes the object
        return free<Row::Constructor, Function>(name.empty() ? type.shortName() : name);
    }

    template <auto Function> Class& metamethod(std::string_view name) { // "__eq", "__mul"
        add(Row::Metamethod, name, true, LuaStatic::guarded<Wrapping::callFunction<Function, false>>);
        return *this;
    }

    // Written by hand, for the rare member whose arguments or results no C++ type describes.
    template <lua_CFunction Function> Class& raw(std::string_view name, bool isStatic = false) {
        lua_CFunction function = LuaStatic::guarded<Function>;
        if constexpr (AliveOnly)
            if (!isStatic) function = LuaStatic::guarded<Wrapping::callIfAlive<Function, T>>;
        add(Row::Method, name, isStatic, function);
        return *this;
    }

    // The members from here on are found by reflection only. A class that has no others is no module either.
    Class& reflectOnly() {
        addsReflectOnly = true;
        return *this;
    }

private:
    template <class... A> static auto construct(A... arguments) {
        if constexpr (std::is_base_of_v<Object, T>)
            return Ref<T>(new T(std::move(arguments)...));
        else
            return T{std::move(arguments)...};
    }

    template <Row::Kind Kind, auto F> Class& member(std::string_view name) {
        using Own = Wrapping::Own<F>;
        constexpr bool putBack = Kind != Row::Getter && Wrapping::Structure<T>;
        lua_CFunction twin = nullptr;
        if constexpr (Own::hasTwin)
            twin = LuaStatic::guarded<Wrapping::callMember<F, T, AliveOnly, putBack, true>>;
        add(Kind, name, false, LuaStatic::guarded<Wrapping::callMember<F, T, AliveOnly, putBack, false>>,
            twin, Own::shape);
        return *this;
    }
    template <Row::Kind Kind, auto F> Class& free(std::string_view name) {
        using Whole = Wrapping::Whole<F>;
        lua_CFunction twin = nullptr;
        if constexpr (Whole::hasTwin) twin = LuaStatic::guarded<Wrapping::callFunction<F, true>>;
        add(Kind, name, true, LuaStatic::guarded<Wrapping::callFunction<F, false>>, twin, Whole::shape);
        return *this;
    }
};

template <class T> using EngineClass = Class<T, true>;

} // namespace LuaInterface
