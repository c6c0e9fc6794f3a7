#pragma once

#include "engine/ScriptBehaviour.h"
#include "host/events/CustomOmbraEvent.h"
#include "ui/EventHandlers.h"

namespace OmbraEngine::EventSystems {

// Takes every kind of UI event, so that none gets past its node, and invokes the entries of that kind.
class EventTrigger final : public ScriptBehaviour, public IEventRelay {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    using TriggerEvent =
        OmbraEngineEx::Events::NamedEvent<"OmbraEngine.EventSystems.EventTrigger+TriggerEvent",
                                          BaseEventData*>;
    struct Entry {
        static std::span<const Field> fields();

        EventKind eventID = EventKind::PointerClick;
        OmbraEngineEx::Events::OwnEvent<TriggerEvent> callback;
    };
    std::vector<Entry> triggers;

    bool relays(EventKind) const override { return true; }
    void relay(EventKind kind, BaseEventData* data) override;
};

} // namespace OmbraEngine::EventSystems
