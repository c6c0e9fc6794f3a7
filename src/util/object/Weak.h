#pragma once

#include "util/object/Ref.h"

#include <unordered_map>

struct WeakLink {
    Object* target;
    std::int32_t observers;
};
WeakLink* weakLinkOf(Object&);

// While a branch of objects is being cloned: which copy stands for which original. A Weak that is copied in
// the meantime points itself at the copy, so that references inside the branch stay inside the clone.
class CloneScope {
public:
    CloneScope();
    ~CloneScope();
    CloneScope(const CloneScope&) = delete;
    CloneScope& operator=(const CloneScope&) = delete;

    void add(const Object& original, Object& copy) { m_copies[&original] = &copy; }
    void addWithoutCopy(const Object& original) { m_copies[&original] = nullptr; }
    static Object* copyOf(Object* original); // the original itself when it isn't part of the branch

private:
    std::unordered_map<const Object*, Object*> m_copies;
    CloneScope* m_outer;
};

// Observes an object without keeping it: null once the object was destroyed or freed.
// Only the thread that owns the engine uses it.
template <class T> class Weak {
public:
    Weak() = default;
    Weak(std::nullptr_t) {}
    Weak(T* object) : m_link(isNull(object) ? nullptr : weakLinkOf(*object)) {
        if (m_link) ++m_link->observers;
    }
    Weak(const Ref<T>& object) : Weak(object.get()) {}
    Weak(const Weak& other) : Weak(static_cast<T*>(CloneScope::copyOf(other.get()))) {}
    Weak(Weak&& other) noexcept : m_link(std::exchange(other.m_link, nullptr)) {}
    Weak& operator=(Weak other) noexcept {
        std::swap(m_link, other.m_link);
        return *this;
    }
    ~Weak() {
        if (m_link && --m_link->observers == 0 && !m_link->target) delete m_link;
    }

    T* get() const { return m_link ? static_cast<T*>(m_link->target) : nullptr; }
    T* operator->() const { return get() ? get() : throw NullReferenceException(); }
    T& operator*() const { return *operator->(); }
    explicit operator bool() const { return get() != nullptr; }

    friend bool operator==(const Weak& a, const Weak& b) { return a.get() == b.get(); }
    friend bool operator==(const Weak& a, const T* b) { return a.get() == b; }

private:
    WeakLink* m_link = nullptr;
};

// A member that a clone starts without, such as the callbacks of a script.
template <class T> struct NotCopied : T {
    using T::T;
    using T::operator=;
    NotCopied() = default;
    NotCopied(const NotCopied&) : T() {}
    NotCopied& operator=(const NotCopied&) { return *this; }
};

// One that an object also loses when it is made like another one, as a part of an effect is between two
// plays.
template <class T> struct BeginsAnew : T {
    using T::T;
    using T::operator=;
    BeginsAnew() = default;
    BeginsAnew(const BeginsAnew&) : T() {}
    BeginsAnew& operator=(const BeginsAnew&) {
        static_cast<T&>(*this) = T();
        return *this;
    }
};
