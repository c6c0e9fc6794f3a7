#include "util/object/Array.h"
#include "util/object/Box.h"
#include "util/object/ReleaseLater.h"
#include "util/object/Weak.h"

#include <fmt/format.h>

#include <map>
#include <mutex>
#include <vector>

constinit TypeInfo Object::Type{TypeRecord{.fullName = "System.Object"}};
constinit TypeInfo TypeInfo::Type{TypeRecord{.fullName = "System.Type", .base = &Object::Type}};

// ---- Object

Object::~Object() { forgetObservers(); }

void Object::forgetObservers() const {
    if (!m_weak) return;
    m_weak->target = nullptr;
    if (m_weak->observers == 0) delete m_weak;
    m_weak = nullptr;
}

std::string Object::ToString() const { return std::string(type().fullName); }

std::int32_t Object::GetHashCode() const {
    const auto address = reinterpret_cast<std::uintptr_t>(this);
    return static_cast<std::int32_t>((address >> 4) ^ (address >> 36));
}

void Object::markDestroyed() {
    m_destroyed = true;
    forgetObservers();
}

WeakLink* weakLinkOf(Object& object) {
    if (!object.m_weak) object.m_weak = new WeakLink{&object, 0};
    return object.m_weak;
}

// ---- CloneScope

namespace {
thread_local CloneScope* innermostClone = nullptr;
}

CloneScope::CloneScope() : m_outer(innermostClone) { innermostClone = this; }
CloneScope::~CloneScope() { innermostClone = m_outer; }

Object* CloneScope::copyOf(Object* original) {
    if (!innermostClone || !original) return original;
    const auto found = innermostClone->m_copies.find(original);
    return found == innermostClone->m_copies.end() ? original : found->second;
}

// ---- TypeInfo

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

// ---- Box

std::string toText(bool value) { return value ? "True" : "False"; }
std::string toText(double value) { return fmt::format("{}", value); }
std::string toText(float value) { return fmt::format("{}", value); }

// ---- ReleaseLater

namespace {
std::mutex dyingLock;
auto& dying = *new std::vector<Ref<Object>>; // what is left when the program ends isn't worth freeing
} // namespace

void releaseLater(Ref<Object> object) {
    const std::lock_guard lock(dyingLock);
    dying.push_back(std::move(object));
}

void releaseNow() {
    std::vector<Ref<Object>> now;
    do {
        now.clear(); // outside the lock: what is freed may drop others
        const std::lock_guard lock(dyingLock);
        now.swap(dying);
    } while (!now.empty());
}
