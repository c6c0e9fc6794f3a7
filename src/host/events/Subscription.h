#pragma once

#include "host/events/CustomOmbraEvent.h"

namespace OmbraEngineEx::Events {

// A component's listener at one event, for as long as it wants to hear it. A clone starts without.
class Subscription {
public:
    // In place of the one before. An event that a script has set to nil is not heard.
    template <class Event>
    void begin(const Ref<Event>& event, Object* owner, typename Event::Listener listener) {
        end();
        if (!event) return;
        m_id = event->AddListener(owner, std::move(listener));
        m_event = event.get();
    }
    void end() {
        if (const Ref<OmbraEventEx> event = std::exchange(m_event, nullptr)) event->RemoveListener(m_id);
    }

    Subscription() = default;
    Subscription(const Subscription&) {}
    Subscription& operator=(const Subscription&) { return *this; }
    ~Subscription() { end(); }

private:
    Ref<OmbraEventEx> m_event;
    OmbraEventEx::Id m_id = 0;
};

} // namespace OmbraEngineEx::Events
