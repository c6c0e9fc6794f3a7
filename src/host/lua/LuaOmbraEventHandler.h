#pragma once

#include "engine/ScriptBehaviour.h"
#include "host/events/CustomOmbraEvent.h"
#include "host/lua/LuaEvent.h"

#include <memory>

namespace OmbraEngine {
class SceneNode;
}

// The functions of scripts that listen to events through one component: they go when it goes.
class LuaOmbraEventHandlerImpl {
public:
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
    ~LuaOmbraEventHandlerImpl() { RemoveAllHandlers(); }

private:
    struct Entry {
        Ref<Event> event;
        Event::Id listener = 0;
        Ref<LuaInterface::LuaEvent> functions; // shared with a call that may be running
    };
    std::vector<Entry> m_entries;
};

// A component through which scripts can listen to events.
struct ILuaOmbraEventHandler {
    static TypeInfo Type;
    virtual ~ILuaOmbraEventHandler() = default;
    virtual LuaOmbraEventHandlerImpl& GetLuaOmbraEventHandlerImpl() = 0;
};

// The base of components that exist for their events.
class LuaOmbraEventHandler : public OmbraEngine::ScriptBehaviour, public ILuaOmbraEventHandler {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    LuaOmbraEventHandlerImpl& GetLuaOmbraEventHandlerImpl() override { return m_impl; }

    // Before a state closes: no function of it is left with any component, whatever its class.
    static void ClearAllInstance();

protected:
    void sayFarewell() override;

private:
    NotCopied<LuaOmbraEventHandlerImpl> m_impl;
};
