#pragma once

#include "engine/ScriptBehaviour.h"
#include "host/events/CustomOmbraEvent.h"
#include "host/lua/LuaEvent.h"

namespace OmbraEngine {
class SceneNode;
}

// The functions of scripts that listen to events through one component: they go when it goes.
class LuaOmbraEventHandlerImpl final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    using Event = OmbraEngineEx::Events::OmbraEventEx;

    // The function gets the event's arguments; vectors and colours as plain numbers. Added twice, it is
    // called twice, and removed once it still is once.
    void AddHandler(Event& event, LuaInterface::LuaRegistryRef function);
    bool RemoveHandler(Event& event, const LuaInterface::LuaRegistryRef& function); // whether it was there
    void RemoveAllHandlers();

    // Of all components of a node, and of all below it, too.
    static void RemoveAllHandlersOf(OmbraEngine::SceneNode& gameObj);
    static void RemoveAllHandlersInChildren(OmbraEngine::SceneNode& gameObj);

    LuaOmbraEventHandlerImpl() = default;
    LuaOmbraEventHandlerImpl(const LuaOmbraEventHandlerImpl&) = delete;
    LuaOmbraEventHandlerImpl& operator=(const LuaOmbraEventHandlerImpl&) = delete;
    ~LuaOmbraEventHandlerImpl() override { RemoveAllHandlers(); }

private:
    struct Entry {
        Ref<Event> event;
        Event::Id listener = 0;
        Ref<LuaInterface::LuaEvent> functions; // shared with a call that may be running
    };
    std::vector<Entry> m_entries;
};

// A component through which scripts can listen to events. It removes their functions in its farewell.
class ILuaOmbraEventHandler {
public:
    static TypeInfo Type;
    virtual ~ILuaOmbraEventHandler() = 0;

    LuaOmbraEventHandlerImpl& GetLuaOmbraEventHandlerImpl(); // made when first asked for
    void removeLuaListeners();

private:
    NotCopied<Ref<LuaOmbraEventHandlerImpl>> m_impl;
};

// The base of components that exist for their events.
class LuaOmbraEventHandler : public OmbraEngine::ScriptBehaviour, public ILuaOmbraEventHandler {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    // Before a state closes: no function of it is left with any component, whatever its class.
    static void ClearAllInstance();

protected:
    void sayFarewell() override;
};
