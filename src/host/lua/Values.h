#pragma once

#include "host/lua/HostObjects.h"
#include "host/lua/LuaEnum.h"
#include "host/lua/LuaRegistryRef.h"
#include "util/Numbers.h"
#include "util/math/Math.h"
#include "util/object/ByteArray.h"
#include "util/object/Weak.h"

#include <algorithm>
#include <bit>
#include <memory>
#include <optional>
#include <span>
#include <vector>

// How each kind of value crosses between the host and Lua: one LuaValue for each, with `read` and `push`,
// which returns the number of values it put on the stack. A class's table picks them by its members' C++
// types. Reflection knows a value by the `type` of its LuaValue, which each must have.
namespace LuaInterface {

using OmbraEngine::Color;
using OmbraEngine::Quaternion;
using OmbraEngine::Rect;
using OmbraEngine::Vector2;
using OmbraEngine::Vector3;
using OmbraEngine::Vector4;

template <class V> struct LuaValue;

// For a function that is written by hand: one of its arguments, and all of its results, which it counts.
template <class V> V argument(lua_State* L, int index) { return LuaValue<V>::read(L, index); }
template <class... V> int pushAll(lua_State* L, const V&... values) {
    int count = 0;
    ((count += LuaValue<V>::push(L, values)), ...);
    return count;
}

// Sets a key of the table on top of the stack.
template <class V> void setKey(lua_State* L, const char* key, const V& value) {
    LuaValue<V>::push(L, value);
    lua_setfield(L, -2, key);
}

// ---- Plain values

// Missing or no number: an argument error. A number too large for the type keeps its low bits; only an
// unsigned one first stops at the ends of 32 bits. One of 64 bits may also come in its box.
template <class V>
requires std::integral<V> || std::is_enum_v<V>
struct LuaValue<V> {
    static V read(lua_State* L, int index) {
        if constexpr (std::integral<V> && sizeof(V) == 8)
            if (const V* boxed = unbox<V>(LuaStatic::objectAt(L, index))) return *boxed;
        const double number = luaL_checknumber(L, index);
        if constexpr (std::is_enum_v<V>)
            return static_cast<V>(toInteger<std::int32_t>(number));
        else if constexpr (std::same_as<V, std::uint32_t>)
            return toInteger<V>(std::clamp(number, 0.0, 4294967295.0));
        else if constexpr (std::same_as<V, std::uint16_t>)
            return toInteger<V>(std::clamp(number, -2147483648.0, 2147483647.0));
        else
            return toInteger<V>(number);
    }
    static int push(lua_State* L, V value) {
        lua_pushnumber(L, static_cast<lua_Number>(value));
        return 1;
    }
    static TypeInfo& type() {
        if constexpr (std::is_enum_v<V>)
            return LuaEnum::typeOf(typeid(V));
        else
            return ValueType<V>::get();
    }
};

template <std::floating_point V> struct LuaValue<V> {
    static V read(lua_State* L, int index) { return static_cast<V>(luaL_checknumber(L, index)); }
    static int push(lua_State* L, V value) {
        lua_pushnumber(L, value);
        return 1;
    }
    static TypeInfo& type() { return ValueType<V>::get(); }
};

// A number that is read without a check: whatever is none gives 0.
template <class V> struct Unchecked {
    V value;
    operator V() const { return value; }
};
template <class V> struct LuaValue<Unchecked<V>> {
    static Unchecked<V> read(lua_State* L, int index) {
        if constexpr (std::floating_point<V>)
            return {static_cast<V>(lua_tonumber(L, index))};
        else
            return {toInteger<V>(lua_tonumber(L, index))};
    }
    static TypeInfo& type() { return LuaValue<V>::type(); }
};

template <> struct LuaValue<bool> { // Lua's truth: never an error
    static bool read(lua_State* L, int index) { return lua_toboolean(L, index); }
    static int push(lua_State* L, bool value) {
        lua_pushboolean(L, value);
        return 1;
    }
    static TypeInfo& type() { return ValueType<bool>::get(); }
};

// Text: a string or a number; a missing one is an error. nil is null, where the member knows one.
std::string_view checkText(lua_State* L, int index);

template <> struct LuaValue<std::string_view> { // lasts as long as the call
    static std::string_view read(lua_State* L, int index) {
        return lua_isnil(L, index) ? std::string_view() : checkText(L, index);
    }
    static int push(lua_State* L, std::string_view text) {
        pushText(L, text);
        return 1;
    }
    static TypeInfo& type() { return ValueType<std::string>::get(); }
};

template <> struct LuaValue<std::string> : LuaValue<std::string_view> {
    static std::string read(lua_State* L, int index) {
        return std::string(LuaValue<std::string_view>::read(L, index));
    }
};

template <class Text>
requires std::same_as<Text, std::string> || std::same_as<Text, std::string_view>
struct LuaValue<std::optional<Text>> {
    static std::optional<Text> read(lua_State* L, int index) {
        if (lua_isnil(L, index)) return std::nullopt;
        return Text(checkText(L, index));
    }
    static int push(lua_State* L, const std::optional<Text>& text) {
        if (text) return LuaValue<Text>::push(L, *text);
        lua_pushnil(L);
        return 1;
    }
    static TypeInfo& type() { return LuaValue<Text>::type(); }
};

// ---- Objects

template <class T> struct LuaValue<T*> { // nil is null
    static T* read(lua_State* L, int index) { return LuaStatic::OptObj<std::remove_const_t<T>>(L, index); }
    static int push(lua_State* L, T* object) {
        if constexpr (std::is_base_of_v<Object, T>)
            return LuaStatic::AddSceneNode2Lua(L, const_cast<std::remove_const_t<T>*>(object));
        else
            return LuaStatic::AddSceneNode2Lua(L, dynamic_cast<Object*>(object)); // an interface
    }
    static TypeInfo& type() { return T::Type; }
};

template <class Holder>
requires requires(const Holder& holder) {
    { *holder.get() } -> std::convertible_to<const Object&>;
}
struct LuaValue<Holder> { // Ref and Weak
    using Pointer = decltype(std::declval<Holder>().get());
    static Holder read(lua_State* L, int index) { return LuaValue<Pointer>::read(L, index); }
    static int push(lua_State* L, const Holder& object) { return LuaValue<Pointer>::push(L, object.get()); }
    static TypeInfo& type() { return LuaValue<Pointer>::type(); }
};

// The object that a hand-written member works on. Whatever else is there is a "nullobj call".
template <class T> struct Required {
    T* object;
    T* operator->() const { return object; }
};
template <class T> struct LuaValue<Required<T>> {
    static Required<T> read(lua_State* L, int index) {
        if (T* object = as<T>(LuaStatic::objectAt(L, index))) return {object};
        raiseWithTraceback(L, "nullobj call");
    }
    static TypeInfo& type() { return T::Type; }
};

// An object that a member of the class itself must be given: anything else is the argument error that a wrong
// receiver gets.
template <class T> struct Checked {
    T& object;
    T* operator->() const { return &object; }
    operator T&() const { return object; }
};
template <class T> struct LuaValue<Checked<T>> {
    static Checked<T> read(lua_State* L, int index) { return {*LuaStatic::CheckObj<T>(L, index)}; }
    static TypeInfo& type() { return T::Type; }
};

// Structures, characters and native pointers: a box of its own for each push. There is no null of them.
template <class V> struct BoxedValue {
    static V read(lua_State* L, int index) { return LuaStatic::CheckValue<V>(L, index); }
    static int push(lua_State* L, const V& value) {
        return LuaStatic::AddSceneNode2Lua(L, new Box<V>(value));
    }
    static TypeInfo& type() { return ValueType<V>::get(); }
};
template <class V>
requires(requires {
    { V::Type } -> std::same_as<TypeInfo&>;
} && !std::is_base_of_v<Object, V>) struct LuaValue<V> : BoxedValue<V> {
};
template <> struct LuaValue<char16_t> : BoxedValue<char16_t> {};

// A result that stays in its box, since a number of Lua's would lose digits.
template <class V> struct Boxed { V value; };
template <class V> struct LuaValue<Boxed<V>> : BoxedValue<V> {
    static int push(lua_State* L, const Boxed<V>& boxed) { return BoxedValue<V>::push(L, boxed.value); }
};

// ---- Vectors and rectangles: objects of the scripts, which also make them

struct ScriptClass {
    const char* constructor; // a global function
    const char* fields[4];
    bool nilIsZero;
};
inline constexpr ScriptClass vector2Class{"_Vector2Ctor_", {"x", "y"}, true};
inline constexpr ScriptClass vector3Class{"_Vector3Ctor_", {"x", "y", "z"}, true};
inline constexpr ScriptClass vector4Class{"_Vector4Ctor_", {"x", "y", "z", "w"}, true};
inline constexpr ScriptClass rectClass{"_RectCtor_", {"x", "y", "width", "height"}, false};

void readFields(lua_State* L, int index, const ScriptClass& from, std::span<float> values);
int pushNew(lua_State* L, const ScriptClass& of, std::span<const float> values);

template <class V, const ScriptClass& Class> struct ScriptValue {
    using Components = std::array<float, sizeof(V) / sizeof(float)>;
    static V read(lua_State* L, int index) {
        Components components{};
        readFields(L, index, Class, components);
        return std::bit_cast<V>(components);
    }
    static int push(lua_State* L, const V& value) {
        return pushNew(L, Class, std::bit_cast<Components>(value));
    }
    static TypeInfo& type() { return V::Type; }
};
template <> struct LuaValue<Vector2> : ScriptValue<Vector2, vector2Class> {};
template <> struct LuaValue<Vector3> : ScriptValue<Vector3, vector3Class> {};
template <> struct LuaValue<Vector4> : ScriptValue<Vector4, vector4Class> {};
template <> struct LuaValue<Rect> : ScriptValue<Rect, rectClass> {};

// These also cross as plain numbers, in the member's twin with "expand_" before its name. Missing ones are 0.
template <class V>
concept Expandable = std::same_as<V, Vector2> || std::same_as<V, Vector3> || std::same_as<V, Vector4> ||
    std::same_as<V, Rect> || std::same_as<V, Quaternion> || std::same_as<V, Color>;

template <Expandable V> struct ExpandedValue {
    static constexpr int size = sizeof(V) / sizeof(float);
    using Components = std::array<float, size>;
    static V read(lua_State* L, int index) {
        Components components;
        for (int i = 0; i < size; ++i)
            components[static_cast<std::size_t>(i)] = static_cast<float>(lua_tonumber(L, index + i));
        return std::bit_cast<V>(components);
    }
    static int push(lua_State* L, const V& value) {
        luaL_checkstack(L, size, nullptr);
        for (const float component : std::bit_cast<Components>(value)) lua_pushnumber(L, component);
        return size;
    }
};

// ---- Collections

int listLength(lua_State* L,
               int index); // raises an error for an absurd one: a table with holes can claim any

// The elements from 1 to the table's length. An element's error names stack index -1, where it lies then.
template <class Element> struct LuaValue<std::vector<Element>> {
    static std::vector<Element> read(lua_State* L, int index) {
        static_assert(!std::same_as<Element, std::string_view> &&
                          !std::same_as<Element, std::optional<std::string_view>>,
                      "an element leaves the stack once it is read: take it as a std::string");
        index = absoluteIndex(L, index);
        const int count = listLength(L, index);
        std::vector<Element> elements;
        luaL_checkstack(L, 3, nullptr);
        for (int i = 1; i <= count; ++i) {
            lua_pushinteger(L, i);
            lua_gettable(L, index);
            elements.push_back(LuaValue<Element>::read(L, -1));
            lua_pop(L, 1);
        }
        return elements;
    }
    // Of a copy: scripts run while the elements are made, and may change or destroy the list's owner.
    static int push(lua_State* L, std::vector<Element> elements) {
        luaL_checkstack(L, 3, nullptr);
        lua_createtable(L, static_cast<int>(elements.size()), 0);
        int i = 0;
        for (const auto& element : elements) {
            LuaValue<Element>::push(L, element);
            lua_rawseti(L, -2, ++i);
        }
        return 1;
    }
    static TypeInfo& type() { return LuaValue<Element>::type().MakeArrayType(); }
};

// Any value at all, as an object: a number is a Box<double>, nil is null.
struct AnyValue {
    Ref<Object> object;
};
AnyValue GetValue(lua_State* L, int index);
int AddValue(lua_State* L, Object* value);

template <> struct LuaValue<AnyValue> {
    static AnyValue read(lua_State* L, int index) {
        return lua_isnil(L, index) ? AnyValue() : GetValue(L, index);
    }
    static int push(lua_State* L, const AnyValue& value) { return AddValue(L, value.object.get()); }
    static TypeInfo& type() { return Object::Type; }
};

// A table of any keys and values; nil is an empty one. A value that is nil on the way out is left out.
using Hashtable = std::vector<std::pair<AnyValue, AnyValue>>;

template <> struct LuaValue<Hashtable> {
    static Hashtable read(lua_State* L, int index);
    static int push(lua_State* L, const Hashtable& entries);
    static TypeInfo& type() { return Object::Type; }
};

// Bytes: a ByteArray or a string; anything else is null.
using Bytes = std::shared_ptr<std::vector<std::uint8_t>>;

template <> struct LuaValue<Bytes> {
    static Bytes read(lua_State* L, int index);
    static int push(lua_State* L, const Bytes& bytes); // as a ByteArray
    static TypeInfo& type() { return ByteArray::Type; }
};

// ---- Callbacks: any value, kept until the reference is dropped

template <> struct LuaValue<LuaRegistryRef> {
    static LuaRegistryRef read(lua_State* L, int index) {
        lua_pushvalue(L, index);
        return LuaRegistryRef::CreateRef(L);
    }
    static int push(lua_State* L, const LuaRegistryRef& ref); // nil, or an object that only stands for it
    static TypeInfo& type();
};

void CheckFunction(lua_State* L, int index);

struct LuaFunction : LuaRegistryRef { // one that must be a function
    LuaFunction(LuaRegistryRef function) : LuaRegistryRef(std::move(function)) {}
};
template <> struct LuaValue<LuaFunction> {
    static LuaFunction read(lua_State* L, int index) {
        CheckFunction(L, index);
        return LuaValue<LuaRegistryRef>::read(L, index);
    }
    static TypeInfo& type() { return LuaValue<LuaRegistryRef>::type(); }
};

} // namespace LuaInterface
