#pragma once

#include "util/Signal.h"
#include "util/object/Box.h"
#include "util/object/Weak.h"

#include <span>

namespace OmbraEngineEx::Events {

// An event of a widget or a component, whatever it tells.
class OmbraEventEx : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    std::string ToString() const override;

    using Id = std::uint32_t; // of a listener; never 0

    // For those who don't know what kind of event it is: the arguments come as objects, values in boxes.
    using Observer = std::function<void(std::span<const Ref<Object>> arguments)>;
    virtual Id AddObserver(Object* owner, Observer observer) = 0;

    virtual void RemoveListener(Id id) = 0;
    virtual void RemoveAllListeners() = 0;
};

// An event with these arguments. Its listeners are called in the order added:
//
//     m_close = button->onClick->AddListener(this, [this] { close(); });
//
// A listener is passed over once its owner is destroyed; null owns those that always hear it. One that is
// added during an Invoke hears the next one. An exception ends the Invoke and reaches the caller.
template <class... Args> class CustomOmbraEvent : public OmbraEventEx {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    using Listener = std::function<void(Args...)>;
    Id AddListener(Object* owner, Listener listener) {
        if (!owner) return m_listeners.add(std::move(listener));
        return m_listeners.add([alive = Weak<Object>(owner), listener = std::move(listener)](Args... args) {
            if (alive) listener(std::move(args)...);
        });
    }
    Id AddObserver(Object* owner, Observer observer) override {
        return AddListener(owner, [observer = std::move(observer)](Args... args) {
            observer(std::initializer_list<Ref<Object>>{boxed(std::move(args))...});
        });
    }
    void RemoveListener(Id id) override { m_listeners.remove(id); }
    void RemoveAllListeners() override { m_listeners.clear(); }

    void Invoke(Args... args) {
        const Ref<Object> held = this; // a listener may replace the event
        m_listeners(args...);
    }

private:
    template <class T> static Ref<Object> boxed(T* object) { return object; }
    template <class V> static Ref<Object> boxed(V value) { return make<Box<V>>(std::move(value)); }

    Signal<Args...> m_listeners;
};

template <class... Args>
constinit TypeInfo CustomOmbraEvent<Args...>::Type{
    describe<CustomOmbraEvent<Args...>, OmbraEventEx>("OmbraEngineEx.Events.CustomOmbraEvent")};

// The event that a component has. Each clone of the component has one of its own, which nobody listens to.
template <class Event> struct OwnEvent : Ref<Event> {
    OwnEvent() : Ref<Event>(make<Event>()) {}
    OwnEvent(Ref<Event> event) : Ref<Event>(std::move(event)) {}
    OwnEvent(const OwnEvent&) : OwnEvent() {}
    OwnEvent(OwnEvent&&) = default;
    OwnEvent& operator=(const OwnEvent&) { return *this; }
    OwnEvent& operator=(OwnEvent&&) = default;
};

} // namespace OmbraEngineEx::Events
