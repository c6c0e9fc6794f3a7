#pragma once

#include "engine/UIListener.h"
#include "host/lua/LuaOmbraEventHandler.h"

namespace OmbraEngine::EventSystems {

// The base of every widget. It hears of its surroundings (UIListener), and scripts listen to events through
// it: their functions go when it goes.
class UIBehaviour : public ScriptBehaviour, public UIListener, public ILuaOmbraEventHandler {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    virtual bool IsActive() const { return isActiveAndEnabled(); }
    bool IsDestroyed() const { return destroyed(); }

protected:
    UIBehaviour() = default;
    void sayFarewell() override;

    // Raises an event of its own, unless a script has set that to nil or has just destroyed the widget.
    template <class Event, class... Args> void raise(const Event& event, Args... args) const {
        if (event && !destroyed()) event->Invoke(args...);
    }
};

} // namespace OmbraEngine::EventSystems
