#include "util/object/TypeInfo.h"
#include "util/object/Weak.h"

constinit TypeInfo Object::Type{TypeRecord{.fullName = "System.Object"}};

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
