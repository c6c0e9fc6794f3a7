#pragma once

#include "util/object/TypeInfo.h"

// The type of a value: its own static Type, or for a built-in one the entry below.
template <class V> struct ValueType {
    static TypeInfo& get() { return V::Type; }
};
template <> struct ValueType<bool> { static TypeInfo& get(); };
template <> struct ValueType<std::int32_t> { static TypeInfo& get(); };
template <> struct ValueType<std::int64_t> { static TypeInfo& get(); };
template <> struct ValueType<float> { static TypeInfo& get(); };
template <> struct ValueType<double> { static TypeInfo& get(); };
template <> struct ValueType<std::string> { static TypeInfo& get(); };

template <class V> constexpr TypeRecord describeValue(std::string_view fullName) {
    return {.fullName = fullName, .base = &Object::Type, .isValue = true};
}

std::string toText(bool value);
std::string toText(std::int64_t value);
std::string toText(double value);
std::string toText(float value);
inline std::string toText(std::int32_t value) { return toText(std::int64_t{value}); }
inline std::string toText(const std::string& value) { return value; }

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
};

// The value in a box, or null when the object is no box of that very type.
template <class V> V* unbox(Object* object) {
    return object && &object->type() == &ValueType<V>::get() ? &static_cast<Box<V>*>(object)->value : nullptr;
}
