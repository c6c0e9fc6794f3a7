#include "util/object/Array.h"
#include "util/object/Field.h"

#include <algorithm>
#include <fmt/format.h>
#include <map>
#include <mutex>

constinit TypeInfo TypeInfo::Type{TypeRecord{.fullName = "System.Type", .base = &Object::Type}};

bool TypeInfo::derivesFrom(const TypeInfo& other) const {
    for (const TypeInfo* type = this; type; type = type->base) {
        if (type == &other) return true;
        for (const TypeInfo* offered : type->interfaces)
            if (offered == &other) return true;
    }
    return false;
}

const Message* TypeInfo::message(std::string_view name) const {
    for (const TypeInfo* type = this; type; type = type->base)
        for (const Message& message : type->messages)
            if (message.name == name) return &message;
    return nullptr;
}

const Message* TypeInfo::message(std::string_view name, std::span<TypeInfo* const> argumentTypes) const {
    for (const TypeInfo* type = this; type; type = type->base)
        for (const Message& message : type->messages)
            if (message.name == name && message.takes(argumentTypes)) return &message;
    return nullptr;
}

const Field* TypeInfo::field(std::string_view name) const {
    for (const TypeInfo* type = this; type; type = type->base)
        if (const Field* found = type->storedFields ? findField(type->storedFields(), name) : nullptr)
            return found;
    return nullptr;
}

bool Message::takes(std::span<TypeInfo* const> types) const {
    return std::ranges::equal(types, parameters, [](auto* type, auto taken) { return type->is(taken()); });
}

namespace {

// A type named after another one. It stays for good, as all types do.
TypeInfo& derivedType(TypeInfo& from, const std::string& suffix, TypeInfo* base, TypeInfo* element) {
    struct Derived {
        std::string name;
        TypeInfo type;
        Derived(std::string fullName, TypeInfo* base, TypeInfo* element)
            : name(std::move(fullName)), type({.fullName = name, .base = base, .element = element}) {}
    };
    static std::mutex lock;
    static auto& types = *new std::map<std::pair<TypeInfo*, std::string>, Derived>;
    const std::lock_guard guard(lock);
    const auto entry = types.try_emplace({&from, suffix}, std::string(from.fullName) + suffix, base, element);
    return entry.first->second.type;
}

} // namespace

TypeInfo& TypeInfo::MakeArrayType(int rank) {
    if (rank < 1) throw ArgumentOutOfRangeException("rank", "an array has at least one dimension");
    return derivedType(*this, fmt::format("[{:,>{}}]", "", rank - 1), &Array::Type, this);
}

TypeInfo& TypeInfo::MakeByRefType() { return derivedType(*this, "&", nullptr, this); }

TypeInfo& TypeInfo::MakeGenericType(std::span<TypeInfo* const> arguments) {
    if (fullName.find('`') == fullName.npos)
        throw InvalidOperationException(ToString() + " is not a generic type definition");
    std::string names;
    for (const TypeInfo* argument : arguments) {
        if (!argument) throw ArgumentNullException("arguments");
        names += fmt::format("{}{}", names.empty() ? "[" : ",", argument->fullName);
    }
    return derivedType(*this, names + "]", this, nullptr);
}
