/*
 * Lets script functions listen to host events through a component. For each event there is one
 * entry, with a single observer on the event and a LuaEvent that holds the functions. When the
 * event fires, its arguments go onto the Lua stack and the LuaEvent calls each function. The
 * component's farewell, or ClearAllInstance before the state closes, takes the observers off
 * again.
 */
#include "host/lua/LuaOmbraEventHandler.h"

#include "engine/SceneNode.h"
#include "host/lua/LuaState.h"
#include "host/lua/Values.h"

#include <algorithm>

using namespace LuaInterface;
using OmbraEngine::SceneNode;

constinit TypeInfo LuaOmbraEventHandlerImpl::Type{
    describe<LuaOmbraEventHandlerImpl, Object>("LuaOmbraEventHandlerImpl")};
constinit TypeInfo ILuaOmbraEventHandler::Type{
    describeInterface<ILuaOmbraEventHandler>("ILuaOmbraEventHandler")};
constinit TypeInfo LuaOmbraEventHandler::Type{
    describe<LuaOmbraEventHandler, OmbraEngine::ScriptBehaviour, ILuaOmbraEventHandler>(
        "LuaOmbraEventHandler")};

namespace {

// Tries the argument as each of the Expanded types; the one that fits pushes its parts. If none
// fits, pushed is still 0 and the argument goes in as a single value through AddValue.
template <class... Expanded> int pushArgument(lua_State* L, Object* argument) {
    int pushed = 0;
    const auto pushIf = [&]<class V>(V* value) {
        if (value) pushed = ExpandedValue<V>::push(L, *value);
    };
    (pushIf(unbox<Expanded>(argument)), ...);
    return pushed ? pushed : AddValue(L, argument);
}

void fire(LuaEvent& functions, std::span<const Ref<Object>> arguments) {
    if (!wLua::L || !wLua::L->L()) return;
    wLua::L->protect([&](lua_State* L) {
        // Room for four slots for each argument, so three arguments reserve 12.
        luaL_checkstack(L, static_cast<int>(arguments.size()) * 4, nullptr);
        for (const Ref<Object>& argument : arguments)
            pushArgument<Vector2, Vector3, Color>(L, argument.get());
        // The whole height is taken as the number of arguments, which holds because protect's
        // function starts on an empty stack.
        functions.Invoke(lua_gettop(L));
    });
}

void removeAll(const auto& components) {
    for (auto* component : components) as<ILuaOmbraEventHandler>(component)->removeLuaListeners();
}

} // namespace

void LuaOmbraEventHandlerImpl::AddHandler(Event& event, LuaRegistryRef function) {
    auto entry = std::ranges::find(m_entries, &event, [](const Entry& e) { return e.event.get(); });
    if (entry == m_entries.end()) {
        // Only the first function for an event adds an observer; later ones join the same
        // LuaEvent. The lambda holds its own reference, so the LuaEvent outlives a removal of the
        // entry while it is firing.
        const auto functions = make<LuaEvent>("LuaOmbraEventHandler failed to call callback: ");
        const Event::Id listener =
            event.AddObserver(nullptr, [functions](auto arguments) { fire(*functions, arguments); });
        entry = m_entries.insert(entry, {&event, listener, functions});
    }
    entry->functions->AddListener(std::move(function));
}

bool LuaOmbraEventHandlerImpl::RemoveHandler(Event& event, const LuaRegistryRef& function) {
    const auto entry = std::ranges::find(m_entries, &event, [](const Entry& e) { return e.event.get(); });
    // The entry and its observer stay even when the last function goes, and a later AddHandler
    // uses them again.
    return entry != m_entries.end() && entry->functions->RemoveListener(function);
}

void LuaOmbraEventHandlerImpl::RemoveAllHandlers() {
    // The member is emptied first, so the loop walks a vector that nothing else can change.
    for (const Entry& entry : std::exchange(m_entries, {})) {
        entry.event->RemoveListener(entry.listener);
        // Taking off the observer does not end a call that is already running; emptying the
        // LuaEvent does, as its Invoke then finds no next listener.
        entry.functions->RemoveAllListeners();
    }
}

void LuaOmbraEventHandlerImpl::RemoveAllHandlersOf(SceneNode& gameObj) {
    removeAll(gameObj.GetComponents(ILuaOmbraEventHandler::Type));
}

void LuaOmbraEventHandlerImpl::RemoveAllHandlersInChildren(SceneNode& gameObj) {
    removeAll(gameObj.GetComponentsInChildren(ILuaOmbraEventHandler::Type, true));
}

// A pure virtual destructor still needs a body, because the destructors of derived classes call
// it.
ILuaOmbraEventHandler::~ILuaOmbraEventHandler() = default;

LuaOmbraEventHandlerImpl& ILuaOmbraEventHandler::GetLuaOmbraEventHandlerImpl() {
    if (!m_impl) m_impl = make<LuaOmbraEventHandlerImpl>();
    return *m_impl;
}

void ILuaOmbraEventHandler::removeLuaListeners() {
    if (m_impl) m_impl->RemoveAllHandlers();
}

void LuaOmbraEventHandler::ClearAllInstance() {
    removeAll(FindObjectsOfTypeAll(&ILuaOmbraEventHandler::Type));
}

void LuaOmbraEventHandler::sayFarewell() {
    // The functions are still attached during the base's farewell, so events fired in it reach the
    // scripts.
    ScriptBehaviour::sayFarewell();
    removeLuaListeners();
}
