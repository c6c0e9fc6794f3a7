#pragma once

#include "util/Exceptions.h"
#include "util/object/Object.h"

#include <concepts>
#include <utility>

// Owns a share of an object. Reaching through an empty one throws NullReferenceException.
template <class T> class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : m_object(object) {
        if (m_object) m_object->retain();
    }
    Ref(const Ref& other) : Ref(other.m_object) {}
    Ref(Ref&& other) noexcept : m_object(std::exchange(other.m_object, nullptr)) {}
    template <class U>
    requires std::convertible_to<U*, T*> Ref(const Ref<U>& other) : Ref(static_cast<T*>(other.get())) {}
    Ref& operator=(Ref other) noexcept {
        std::swap(m_object, other.m_object);
        return *this;
    }
    ~Ref() {
        if (m_object) m_object->release();
    }

    T* get() const { return m_object; }
    T* operator->() const { return m_object ? m_object : throw NullReferenceException(); }
    T& operator*() const { return *operator->(); }
    explicit operator bool() const { return !isNull(m_object); }

    // A destroyed object equals null.
    friend bool operator==(const Ref& a, std::nullptr_t) { return isNull(a.m_object); }
    friend bool operator==(const Ref& a, const Ref& b) { return a.m_object == b.m_object; }
    friend bool operator==(const Ref& a, const T* b) { return a.m_object == b; }

private:
    T* m_object = nullptr;
};

template <class T, class... Args> Ref<T> make(Args&&... args) {
    return Ref<T>(new T(std::forward<Args>(args)...));
}
