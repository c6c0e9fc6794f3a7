#pragma once

#include <atomic>
#include <cstdint>
#include <string>

class TypeInfo;
struct WeakLink;

// The root of everything that can cross into Lua. Counted: hold it through Ref, observe it through Weak.
//
// A class that derives from it says so in two lines, and once more in its source file:
//     static TypeInfo Type;
//     TypeInfo& type() const override { return Type; }
//     constinit TypeInfo Light::Type{describe<Light, Behaviour>("OmbraEngine.Light")};
class Object {
public:
    static TypeInfo Type;
    virtual TypeInfo& type() const { return Type; }

    virtual std::string ToString() const; // the full name of its type
    virtual bool Equals(const Object* other) const { return other == this; }
    virtual std::int32_t GetHashCode() const;

    // A destroyed object is a shell: it can still be held and asked, but it equals null.
    bool destroyed() const { return m_destroyed; }

    constexpr Object() = default;
    constexpr Object(const Object&) noexcept {} // a copy is an object of its own
    constexpr Object& operator=(const Object&) noexcept { return *this; }
    virtual ~Object();

    void retain() const { m_count.fetch_add(1, std::memory_order_relaxed); }
    void release() const {
        if (m_count.fetch_sub(1, std::memory_order_acq_rel) != 1) return;
        forgetObservers(); // before the destructors run: nobody may get hold of it again
        delete this;
    }
    std::int32_t references() const { return m_count.load(std::memory_order_relaxed); }

    // The userdata that stands for this object in Lua. Belongs to the bridge.
    void* luaAddress = nullptr;

protected:
    constexpr explicit Object(std::int32_t references) : m_count(references) {}
    void markDestroyed(); // every Weak to it reads null from now on

private:
    friend WeakLink* weakLinkOf(Object&);
    void forgetObservers() const;

    mutable std::atomic<std::int32_t> m_count{0};
    bool m_destroyed = false;
    mutable WeakLink* m_weak = nullptr;
};

// Whether scripts see this as nil.
inline bool isNull(const Object* object) { return !object || object->destroyed(); }
