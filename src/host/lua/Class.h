#pragma once

#include "host/lua/BaseFunctions.h"
#include "host/lua/Values.h"

#include <functional>
#include <tuple>

// The table of a class that scripts use: one line a member. Everything else follows from the member's C++
// types.
//
//     ClassTable lineRenderer() {
//         return Class<LineRenderer>()
//             .field<&LineRenderer::loop>("loop")                                  // get_loop, set_loop
//             .property<&LineRenderer::color, &LineRenderer::setColor>("color")    // and expand_get_color
//             ... .method<&LineRenderer::Simplify>("Simplify") .extension<[](LineRenderer& line, int count) {
//             ... }>("SetCount")    // written here, receiver first
//             .function<&LineRenderer::Shared>("Shared");                          // no receiver:
//             SomeClass.Shared()
//     }
//
// A parameter V& is read and given back after the result; Out<V>& is only given back. T* may be null, T& not.
// A lua_State* is the caller's, for the member that looks at its arguments itself.
namespace LuaInterface {

template <class V> struct Out { V value{}; };

// One function of a class as Lua knows it.
struct Row {
    enum Kind { Method, Getter, Setter, Constructor, Metamethod };
    std::string name; // get_loop, expand_set_color, Simplify
    Kind kind;
    bool isStatic;
    lua_CFunction function;
};

struct ClassTable {
    TypeInfo& type;
    std::vector<Row> rows;
};

// ---- From a member to the C function that Lua calls

namespace Wrapping {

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

// An object or an interface that must be there.
template <bool Expanded, class T>
requires(std::is_base_of_v<Object, T> || std::is_abstract_v<T>) struct Argument<Expanded, T&> {
    T* object;
    Argument(lua_State* L, int& index) : object(LuaStatic::OptObj<std::remove_const_t<T>>(L, index++)) {}
    T& pass() { return object ? *object : throw NullReferenceException(); }
    int giveBack(lua_State*) { return 0; }
};

// The state of the caller: it takes no argument.
template <bool Expanded> struct Argument<Expanded, lua_State*> {
    lua_State* L;
    Argument(lua_State* state, int&) : L(state) {}
    lua_State* pass() { return L; }
    int giveBack(lua_State*) { return 0; }
};

template <class A> struct Expands : std::bool_constant<Expandable<std::remove_cvref_t<A>>> {};
template <class V> struct Expands<Out<V>&> : Expands<V> {};

template <class R, class... A> struct Signature {
    static constexpr bool hasTwin = (Expands<R>::value || ... || Expands<A>::value);

    template <bool Expanded, class F> static int call(lua_State* L, [[maybe_unused]] int index, F&& f) {
        std::tuple<Argument<Expanded, A>...> arguments{
            Argument<Expanded, A>(L, index)...}; // read in this order
        return std::apply(
            [&](auto&... argument) {
                int results = 0;
                if constexpr (std::is_void_v<R>)
                    f(argument.pass()...);
                else if constexpr (std::is_base_of_v<Object, std::remove_cvref_t<R>>)
                    results = LuaStatic::AddSceneNode2Lua(L, &f(argument.pass()...));
                else
                    results = FormOf<Expanded, std::remove_cvref_t<R>>::type::push(L, f(argument.pass()...));
                ((results += argument.giveBack(L)), ...);
                return results;
            },
            arguments);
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

// The receiver at index 1. A structure is copied, and what became of the copy is put back behind the same
// userdata.
template <class T, bool PutBack> struct Receiver {
    T* object;
    explicit Receiver(lua_State* L) : object(LuaStatic::CheckObj<T>(L, 1)) {}
    T& get() { return *object; }
    void done(lua_State*) {}
};
template <class T, bool PutBack>
requires(!std::is_class_v<T> || requires { requires std::same_as<decltype(T::Type), TypeInfo>; }) &&
    (!std::is_base_of_v<Object, T> && !std::is_polymorphic_v<T>)struct Receiver<T, PutBack> {
    T value;
    explicit Receiver(lua_State* L) : value(LuaStatic::CheckValue<T>(L, 1)) {}
    T& get() { return value; }
    void done(lua_State* L) {
        if (PutBack) LuaStatic::ModifyValue(L, 1, new Box<T>(value));
    }
};

template <auto F, class T, bool PutBack, bool Expanded> int callMember(lua_State* L) {
    Receiver<T, PutBack> receiver(L);
    const auto call = [&](auto&&... arguments) -> decltype(auto) {
        return std::invoke(F, receiver.get(), std::forward<decltype(arguments)>(arguments)...);
    };
    using Of = SignatureOf<std::remove_const_t<decltype(F)>>;
    using Own = std::conditional_t<std::is_member_pointer_v<decltype(F)>, typename Of::type,
                                   typename Of::withoutFirst>;
    const int results = Own::template call<Expanded>(L, 2, call);
    receiver.done(L);
    return results;
}

template <auto F, bool Expanded> int callFunction(lua_State* L) {
    return SignatureOf<std::remove_const_t<decltype(F)>>::type::template call<Expanded>(L, 1, F);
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

template <class F> struct GetterResult;
template <class R, class... A> struct GetterResult<Signature<R, A...>> {
    using type = std::remove_cvref_t<R>;
};
template <class F> struct SetterValue;
template <class R, class A> struct SetterValue<Signature<R, A>> { using type = std::remove_cvref_t<A>; };
// Text may come as a string or as a view of one.
template <class V> struct Plain { using type = V; };
template <> struct Plain<std::string_view> { using type = std::string; };
template <> struct Plain<std::optional<std::string_view>> { using type = std::optional<std::string>; };

} // namespace Wrapping

// ---- The table

template <class T> class Class : public ClassTable {
public:
    Class() : ClassTable{typeOf(), {}} {}

    // Members of the object.
    template <auto Field> Class& field(std::string_view name) {
        return property<&Wrapping::FieldOf<Field>::get, &Wrapping::FieldOf<Field>::set>(name);
    }
    template <auto Field> Class& readOnlyField(std::string_view name) {
        return property<&Wrapping::FieldOf<Field>::get>(name);
    }
    template <auto Get, auto Set> Class& property(std::string_view name) {
        checkSameType<Get, Set, std::is_member_pointer_v<decltype(Get)>,
                      std::is_member_pointer_v<decltype(Set)>>();
        return member<Get>(Row::Getter, name).template member<Set>(Row::Setter, name);
    }
    template <auto Get> Class& property(std::string_view name) { return member<Get>(Row::Getter, name); }
    template <auto Set> Class& setter(std::string_view name) { return member<Set>(Row::Setter, name); }
    template <auto Function> Class& method(std::string_view name) {
        return member<Function>(Row::Method, name);
    }
    template <auto Function>
    Class& extension(std::string_view name) { // a function that takes the object as T& first
        return member<Function>(Row::Method, name);
    }

    // Members of the class itself.
    template <auto Function> Class& function(std::string_view name) {
        return free<Function>(Row::Method, name);
    }
    template <auto Function>
    Class& destroyer(std::string_view name) { // forgets the userdata of what it destroys
        rows.push_back(
            {std::string(name), Row::Method, true,
             LuaStatic::guarded<Wrapping::callAndForget<Wrapping::callFunction<Function, false>>>});
        return *this;
    }
    template <auto Get, auto... Set> Class& staticProperty(std::string_view name) {
        free<Get>(Row::Getter, name);
        (free<Set>(Row::Setter, name), ...);
        return *this;
    }
    template <auto Field> Class& staticField(std::string_view name) {
        return staticProperty<&Wrapping::FieldOf<Field>::get, &Wrapping::FieldOf<Field>::set>(name);
    }

    // Called by the class's short name unless another one is given.
    template <class... A> Class& constructor(std::string_view name = {}) {
        return free<&construct<A...>>(Row::Constructor, name.empty() ? type.shortName() : name);
    }

    template <auto Function> Class& metamethod(std::string_view name) { // "__eq", "__mul"
        rows.push_back({std::string(name), Row::Metamethod, true,
                        LuaStatic::guarded<Wrapping::callFunction<Function, false>>});
        return *this;
    }

    // Written by hand, for the rare member whose arguments or results no C++ type describes.
    template <lua_CFunction Function> Class& raw(std::string_view name, bool isStatic = false) {
        rows.push_back({std::string(name), Row::Method, isStatic, LuaStatic::guarded<Function>});
        return *this;
    }

private:
    static TypeInfo& typeOf() {
        if constexpr (std::is_base_of_v<Object, T>)
            return T::Type;
        else
            return ValueType<T>::get();
    }

    template <class... A> static auto construct(A... arguments) {
        if constexpr (std::is_base_of_v<Object, T>)
            return Ref<T>(new T(std::move(arguments)...));
        else
            return T{std::move(arguments)...};
    }

    static std::string prefixed(Row::Kind kind, std::string_view name) {
        return (kind == Row::Getter ? "get_" : kind == Row::Setter ? "set_" : "") + std::string(name);
    }

    template <auto F> Class& member(Row::Kind kind, std::string_view name) {
        using Of = Wrapping::SignatureOf<std::remove_const_t<decltype(F)>>;
        using Own = std::conditional_t<std::is_member_pointer_v<decltype(F)>, typename Of::type,
                                       typename Of::withoutFirst>;
        const std::string full = prefixed(kind, name);
        if (kind == Row::Getter)
            add<F, false, Own::hasTwin>(kind, full);
        else
            add<F, true, Own::hasTwin>(kind, full);
        return *this;
    }
    template <auto F, bool PutBack, bool Twin> void add(Row::Kind kind, const std::string& name) {
        rows.push_back({name, kind, false, LuaStatic::guarded<Wrapping::callMember<F, T, PutBack, false>>});
        if constexpr (Twin)
            rows.push_back({"expand_" + name, Row::Method, false,
                            LuaStatic::guarded<Wrapping::callMember<F, T, PutBack, true>>});
    }

    template <auto F> Class& free(Row::Kind kind, std::string_view name) {
        const std::string full = prefixed(kind, name);
        rows.push_back({full, kind, true, LuaStatic::guarded<Wrapping::callFunction<F, false>>});
        if constexpr (Wrapping::SignatureOf<std::remove_const_t<decltype(F)>>::type::hasTwin)
            rows.push_back(
                {"expand_" + full, Row::Method, true, LuaStatic::guarded<Wrapping::callFunction<F, true>>});
        return *this;
    }

    template <auto Get, auto Set, bool GetIsMember, bool SetIsMember> static void checkSameType() {
        using G = Wrapping::SignatureOf<std::remove_const_t<decltype(Get)>>;
        using S = Wrapping::SignatureOf<std::remove_const_t<decltype(Set)>>;
        using Read = typename Wrapping::GetterResult<typename G::type>::type;
        using Written = typename Wrapping::SetterValue<
            std::conditional_t<SetIsMember, typename S::type, typename S::withoutFirst>>::type;
        static_assert(
            std::same_as<typename Wrapping::Plain<Read>::type, typename Wrapping::Plain<Written>::type>,
            "the getter and the setter of a property have the same type");
    }
};

} // namespace LuaInterface
