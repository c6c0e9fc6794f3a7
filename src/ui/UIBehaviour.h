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
};

} // namespace OmbraEngine::EventSystems
