#pragma once

#include "host/lua/LuaOmbraEventHandler.h"

namespace OmbraAssist {

// Passes the events of clips that name "Execute" on to listeners, with their text.
class AnimationEventTrigger final : public LuaOmbraEventHandler {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    using AnimationTriggeredEvent =
        OmbraEngineEx::Events::NamedEvent<"OmbraAssist.AnimationEventTrigger+AnimationTriggeredEvent",
                                          std::string>;

    AnimationTriggeredEvent* onTrigger(); // never null
    void Execute(std::string param) { onTrigger()->Invoke(std::move(param)); }

private:
    OmbraEngineEx::Events::OwnEvent<AnimationTriggeredEvent> m_event;
};

} // namespace OmbraAssist
