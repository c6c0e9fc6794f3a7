#pragma once

#include "host/events/PersistentCall.h"
#include "util/FixedText.h"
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
    static std::span<const Field> fields();
    std::string ToString() const override;

    using Id = std::uint32_t; // of a listener; never 0

    // For those who don't know what kind of event it is: the arguments come as objects, values in boxes.
    using Observer = std::function<void(std::span<const Ref<Object>> arguments)>;
    virtual Id AddObserver(Object* owner, Observer observer) = 0;

    virtual void RemoveListener(Id id) = 0;
    virtual void RemoveAllListeners() = 0; // but the persistent ones

    // The listeners that are saved with it. They run before all others, as they stand here at that time.
    PersistentCallGroup persistent;
    bool AddPersistentListener(PersistentCall call); // false, with a warning, when it finds no method
    void RemovePersistentListener(const OmbraEngine::EngineObject* target, std::string_view methodName);

protected:
    virtual std::vector<TypeInfo*> argumentTypes() const = 0;
    void invokePersistent(std::span<const Ref<Object>> arguments);

private:
    std::string m_TypeName; // saved data has it, nobody reads it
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
        if (!persistent.calls.empty()) invokePersistent(std::initializer_list<Ref<Object>>{boxed(args)...});
        m_listeners(args...);
    }

private:
    std::vector<TypeInfo*> argumentTypes() const override {
        return {&ValueType<std::remove_cvref_t<std::remove_pointer_t<Args>>>::get()...};
    }
    template <class T> static Ref<Object> boxed(T* object) { return object; }
    template <class V> static Ref<Object> boxed(V value) { return make<Box<V>>(std::move(value)); }

    Signal<Args...> m_listeners;
};

template <class... Args>
constinit TypeInfo CustomOmbraEvent<Args...>::Type{
    describe<CustomOmbraEvent<Args...>, OmbraEventEx>("OmbraEngineEx.Events.CustomOmbraEvent")};

// An event class of its own, which no other with the same arguments can stand in for:
//
//     using OpenedEvent = NamedEvent<"Door+OpenedEvent", float>;
//     OwnEvent<OpenedEvent> onOpened;
template <FixedText Name, class... Args> class NamedEvent final : public CustomOmbraEvent<Args...> {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
};

template <FixedText Name, class... Args>
constinit TypeInfo NamedEvent<Name, Args...>::Type{
    describe<NamedEvent<Name, Args...>, CustomOmbraEvent<Args...>>(Name.view())};

// The event that a component has; a table and the stored fields take it like any other field. Each clone of
// the component has one of its own, with nothing but the persistent listeners. A script may set it to nil:
// reaching through it throws then.
template <class Event> struct OwnEvent : Ref<Event> {
    OwnEvent() : Ref<Event>(make<Event>()) {}
    OwnEvent(Ref<Event> event) : Ref<Event>(std::move(event)) {}
    OwnEvent(Event* event) : Ref<Event>(event) {}
    OwnEvent(const OwnEvent& other) : OwnEvent() { *this = other; }
    OwnEvent(OwnEvent&&) = default;
    OwnEvent& operator=(const OwnEvent& other) {
        if (*this && other) this->get()->persistent = other->persistent;
        return *this;
    }
    OwnEvent& operator=(OwnEvent&&) = default;
};

} // namespace OmbraEngineEx::Events
