#pragma once

#include "util/object/StoredForm.h"

// What saved data can name of a class or a record: a table beside its Type, a line a field.
//
//     std::span<const Field> Lamp::fields() {
//         static constexpr Field all[]{
//             stored<&Lamp::m_range>("range"),
//             stored<&Lamp::color, &Lamp::setColor>("color"),
//             stored<&Lamp::decodeProfile>("profile"), // only written
//         };
//         return all;
//     }
//
// The class declares it as a public static member, and describe() finds it. The C++ type of a field decides
// how it is stored (StoredForm.h). Tables with vectors and the like include util/math/Stored.h.
struct Field {
    // `owner` is the address of the Object, or of the record that is none.
    std::string_view name;
    void (*read)(void* owner, StoredValue& from);
    StoredShape shape;

    // If it is made of floats, at most four: their names, and all of them at once. A lone one has no name.
    std::span<const std::string_view> floats;
    void (*getFloats)(void* owner, float* to) = nullptr;
    void (*setFloats)(void* owner, const float* from) = nullptr;
};

// One float of the objects of a class, "range" or "color.r": looked up once, and then written in every frame.
struct FloatField {
    static std::optional<FloatField> find(const TypeInfo& type, std::string_view path);
    float get(Object& owner) const;
    void set(Object& owner, float value) const;

    const Field* field;
    std::size_t index; // among its floats
};

// ---- From a member to its line

namespace Storing {

template <class T> T& ownerAt(void* owner) {
    if constexpr (std::is_base_of_v<Object, T>)
        return static_cast<T&>(*static_cast<Object*>(owner));
    else
        return *static_cast<T*>(owner);
}

template <auto... Members> struct Access;

template <class T, class V, V T::*Member>
requires(!std::is_function_v<V>) struct Access<Member> {
    using Value = V;
    static const V& get(void* owner) { return ownerAt<T>(owner).*Member; }
    template <class Change> static void change(void* owner, Change how) { how(ownerAt<T>(owner).*Member); }
};

template <class T, class R, class A, R (T::*Set)(A)> struct Access<Set> {
    using Value = std::conditional_t<std::same_as<A, std::string_view>, std::string, std::remove_cvref_t<A>>;
    template <class Change> static void change(void* owner, Change how, Value value = {}) {
        how(value);
        (ownerAt<T>(owner).*Set)(std::move(value));
    }
};

template <class T, class Getter, Getter T::*Get, auto Set> struct Access<Get, Set> {
    using Value = typename Access<Set>::Value;
    static Value get(void* owner) { return Value((ownerAt<T>(owner).*Get)()); }
    template <class Change> static void change(void* owner, Change how) {
        Access<Set>::change(owner, how, get(owner));
    }
};

} // namespace Storing

template <auto... Members> constexpr Field stored(std::string_view name) {
    using Access = Storing::Access<Members...>;
    using V = typename Access::Value;
    Field field{name, [](void* owner, StoredValue& from) {
                    Access::change(owner, [&](V& value) { StoredForm<V>::read(value, from); });
                }};
    field.shape = shapeOf<V>();
    if constexpr (requires { StoredForm<V>::floats, &Access::get; }) {
        field.floats = StoredForm<V>::floats;
        field.getFloats = [](void* owner, float* to) {
            const V value = Access::get(owner);
            std::memcpy(to, &value, sizeof value);
        };
        field.setFloats = [](void* owner, const float* from) {
            Access::change(owner,
                           [from](V& value) { std::memcpy(static_cast<void*>(&value), from, sizeof value); });
        };
    }
    return field;
}
