#pragma once

#include "util/object/TypeInfo.h"

#include <bit>
#include <concepts>

template <class V> class Box;

template <class V> constexpr TypeRecord describeValue(std::string_view fullName) {
    TypeRecord record{.fullName = fullName, .base = &Object::Type, .isValue = !std::same_as<V, std::string>};
    if constexpr (std::is_default_constructible_v<V>)
        record.create = [] { return Ref<Object>(new Box<V>(V{})); };
    return record;
}

// The type of a value: its own static Type, or for numbers and texts one that is made here.
template <class V> struct ValueType {
    static TypeInfo& get() { return V::Type; }
};

template <class V>
concept BuiltInValue = std::is_arithmetic_v<V> || std::same_as<V, std::string>;

template <BuiltInValue V> class ValueType<V> {
    static constexpr std::string_view name() {
        constexpr std::string_view integers[][2] = {{"System.Byte", "System.SByte"},
                                                    {"System.UInt16", "System.Int16"},
                                                    {"System.UInt32", "System.Int32"},
                                                    {"System.UInt64", "System.Int64"}};
        if (std::same_as<V, bool>) return "System.Boolean";
        if (std::same_as<V, char16_t>) return "System.Char";
        if (std::same_as<V, std::string>) return "System.String";
        if (std::floating_point<V>) return sizeof(V) == 4 ? "System.Single" : "System.Double";
        return integers[std::bit_width(sizeof(V)) - 1][std::is_signed_v<V>];
    }
    static constinit inline TypeInfo s_type{describeValue<V>(name())};

public:
    static TypeInfo& get() { return s_type; }
};

std::string toText(bool value);
std::string toText(char16_t value);
std::string toText(double value);
std::string toText(float value);
template <std::integral V> std::string toText(V value) { return std::to_string(value); }
inline std::string toText(const std::string& value) { return value; }

// An address that scripts only pass on. The host never follows one that comes from them.
struct IntPtr {
    static TypeInfo Type;
    void* address = nullptr;

    bool operator==(const IntPtr&) const = default;
    std::string ToString() const;
};

// A value on its way through Lua. Each push makes a new one.
template <class V> class Box final : public Object {
public:
    V value;

    explicit Box(V v) : value(std::move(v)) {}
    TypeInfo& type() const override { return ValueType<V>::get(); }

    std::string ToString() const override {
        if constexpr (requires { value.ToString(); })
            return value.ToString();
        else if constexpr (requires { toText(value); })
            return toText(value);
        else
            return Object::ToString();
    }
    bool Equals(const Object* other) const override {
        if constexpr (requires { value == value; })
            return other && &other->type() == &type() && static_cast<const Box*>(other)->value == value;
        else
            return other == this;
    }
    // Equal values have the same code. All structures of one type share theirs, since near ones may be equal.
    std::int32_t GetHashCode() const override {
        if constexpr (requires { std::hash<V>()(value); })
            return static_cast<std::int32_t>(std::hash<V>()(value));
        else
            return type().GetHashCode();
    }
};

// The value in a box, or null when the object is no box of that very type.
template <class V> V* unbox(Object* object) {
    return object && &object->type() == &ValueType<V>::get() ? &static_cast<Box<V>*>(object)->value : nullptr;
}
