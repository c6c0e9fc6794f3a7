/*
 * Makes Execute callable as a message by its name, and creates the event for listeners on first
 * use.
 */
#include "animation/AnimationEventTrigger.h"

#include "util/object/Field.h"
#include "util/object/Message.h"

namespace OmbraAssist {

constexpr Message eventTriggerMessages[]{message<&AnimationEventTrigger::Execute>("Execute")};
constinit TypeInfo AnimationEventTrigger::Type{describe<AnimationEventTrigger, LuaOmbraEventHandler>(
    "OmbraAssist.AnimationEventTrigger", eventTriggerMessages)};

std::span<const Field> AnimationEventTrigger::fields() {
    static constexpr Field all[]{stored<&AnimationEventTrigger::m_event>("m_event")};
    return all;
}

AnimationEventTrigger::AnimationTriggeredEvent* AnimationEventTrigger::onTrigger() {
    // Execute comes through here as well, so it works before anyone has listened.
    if (!m_event) m_event = make<AnimationTriggeredEvent>();
    return m_event.get();
}

} // namespace OmbraAssist
