#pragma once

#include "util/object/Ref.h"

#include <array>
#include <span>
#include <string_view>
#include <type_traits>

struct Field; // Field.h

// A method that can be called by its name on any object of a class that has it. Message.h makes them.
struct Message {
    std::string_view name;
    std::span<TypeInfo& (*const)()> parameters;                         // none to four
    void (*call)(Object& receiver, std::span<Object* const> arguments); // one for each, values in boxes

    bool takes(std::span<TypeInfo* const> types) const; // arguments of these types, as they are
};

// The name of a class without its namespace, or without the class it belongs to.
constexpr std::string_view shortNameOf(std::string_view fullName) {
    return fullName.substr(fullName.find_last_of(".+") + 1);
}

struct TypeRecord {
    std::string_view fullName; // "Namespace.Outer", and a class inside of it "Namespace.Outer+Inner"
    TypeInfo* base = nullptr;
    std::span<TypeInfo* const> interfaces;
    Ref<Object> (*create)() = nullptr;                      // null: it cannot be made from nothing
    void (*copy)(Object& to, const Object& from) = nullptr; // null: it cannot be cloned
    std::uint32_t traits = 0;                               // what its family wants to know of each class
    std::span<const Message> messages;
    std::span<const Field> (*storedFields)() = nullptr;
    bool isValue = false; // lives in a Box, and there is no null of it
    bool isInterface = false;
    TypeInfo* element = nullptr; // what an array holds, and what a reference leads to
};

// What the host knows of a class. There is one for each, its address is the class's key, and it is never
// freed.
class TypeInfo final : public Object, public TypeRecord {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    std::string ToString() const override { return std::string(fullName); }

    constexpr explicit TypeInfo(const TypeRecord& record) : Object(1), TypeRecord(record) {}
    TypeInfo(const TypeInfo&) = delete;

    std::string_view shortName() const { return shortNameOf(fullName); }
    // It is that class, derives from it or offers that interface.
    bool is(const TypeInfo& other) const { return this == &other || derivesFrom(other); }

    // Its own first, then those of its bases; null when there is none.
    const Message* message(std::string_view name) const;
    const Message* message(std::string_view name, std::span<TypeInfo* const> argumentTypes) const;
    const Field* field(std::string_view name) const;

    // The type of its arrays, that of references to it, and what it becomes for these arguments
    // ("List`1[Int32]"). They are made when first asked for.
    TypeInfo& MakeArrayType(int rank = 1);
    TypeInfo& MakeByRefType();
    TypeInfo& MakeGenericType(std::span<TypeInfo* const> arguments);

private:
    bool derivesFrom(const TypeInfo& other) const;
};

// A class without objects: all that it has is static.
constexpr TypeRecord describeStatic(std::string_view fullName) {
    return {.fullName = fullName, .base = &Object::Type};
}

// An interface is an abstract class beside Object, with a Type of its own.
template <class T> constexpr TypeRecord describeInterface(std::string_view fullName) {
    return {.fullName = fullName, .isInterface = true};
}

template <class... Interfaces>
inline constexpr std::array<TypeInfo*, sizeof...(Interfaces)> interfaceTypes{&Interfaces::Type...};

template <class T, class Base, class... Interfaces>
constexpr TypeRecord describe(std::string_view fullName, std::span<const Message> messages = {}) {
    static_assert(std::is_base_of_v<Base, T> && std::is_base_of_v<Object, Base>);
    TypeRecord record{.fullName = fullName,
                      .base = &Base::Type,
                      .interfaces = interfaceTypes<Interfaces...>,
                      .messages = messages};
    if constexpr (std::is_default_constructible_v<T>) record.create = [] { return Ref<Object>(new T); };
    if constexpr (std::is_copy_assignable_v<T>)
        record.copy = [](Object& to, const Object& from) {
            static_cast<T&>(to) = static_cast<const T&>(from);
        };
    if constexpr (requires { T::template traitsOf<T>(); }) record.traits = T::template traitsOf<T>();
    if constexpr (requires { &T::fields; }) record.storedFields = &T::fields;
    return record;
}

// An object as a T: null when it is something else.
template <class T> T* as(Object* object) {
    if constexpr (std::is_base_of_v<Object, T>)
        return object && object->type().is(T::Type) ? static_cast<T*>(object) : nullptr;
    else
        return dynamic_cast<T*>(object);
}
