/*
 * Names the saved fields of an event trigger and its entries, and invokes the callbacks whose
 * eventID matches the event.
 */
#include "ui/EventTrigger.h"

#include "util/object/Field.h"

namespace OmbraEngine::EventSystems {

constinit TypeInfo EventTrigger::Type{
    describe<EventTrigger, ScriptBehaviour>("OmbraEngine.EventSystems.EventTrigger")};

std::span<const Field> EventTrigger::fields() {
    static constexpr Field all[]{stored<&EventTrigger::triggers>("m_Delegates")};
    return all;
}

std::span<const Field> EventTrigger::Entry::fields() {
    static constexpr Field all[]{stored<&Entry::eventID>("eventID"), stored<&Entry::callback>("callback")};
    return all;
}

void EventTrigger::relay(EventKind kind, BaseEventData* data) {
    // The count is taken beforehand, so entries that a callback adds wait for the next event. The
    // smaller of both sizes keeps the index in range if a callback removes some.
    for (std::size_t i = 0, count = triggers.size(); i < std::min(count, triggers.size()); ++i)
        if (triggers[i].eventID == kind && triggers[i].callback) triggers[i].callback->Invoke(data);
}

} // namespace OmbraEngine::EventSystems
