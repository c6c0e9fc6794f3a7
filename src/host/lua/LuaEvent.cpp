/*
 * Holds script functions in a map ordered by handler number and calls them one after another with
 * the same arguments. The numbers only go up and are not used again after a removal, and Invoke
 * relies on this to cope with listeners that change the map while it runs.
 */
#include "host/lua/LuaEvent.h"

#include "engine/Log.h"
#include "host/lua/LuaState.h"

#include <algorithm>

using OmbraEngine::Log;

namespace LuaInterface {

constinit TypeInfo LuaEvent::Type{describe<LuaEvent, Object>("LuaInterface.LuaEvent")};

int LuaEvent::AddListener(LuaRegistryRef listener) {
    listener.setServed(); // it may be removed before it hears anything
    m_listeners.emplace(++m_funcHandlerCounter, std::move(listener));
    return m_funcHandlerCounter;
}

void LuaEvent::RemoveListener(int handler) { m_listeners.erase(handler); }

bool LuaEvent::RemoveListener(const LuaRegistryRef& listener) {
    lua_State* L = wLua::L->L();
    const StackGuard guard(L);
    listener.PushValue(L);
    const int wanted = lua_gettop(L);
    const auto found = std::find_if(m_listeners.begin(), m_listeners.end(), [&](const auto& entry) {
        // Cuts the stack back to the wanted value, so that the search needs one more slot however
        // many listeners there are. The raw comparison runs no metamethod of a script.
        lua_settop(L, wanted);
        entry.second.PushValue(L);
        return lua_rawequal(L, wanted, -1);
    });
    if (found == m_listeners.end()) return false;
    m_listeners.erase(found);
    return true;
}

void LuaEvent::Invoke(int nArgs) {
    if (!wLua::L) return;
    lua_State* L = wLua::L->L();
    // With 5 values on the stack and nArgs = 2, the arguments are at 4 and 5. Each call consumes
    // its arguments, so every listener gets fresh copies of these.
    const int first = lua_gettop(L) - nArgs + 1;
    const int last = m_funcHandlerCounter;
    for (auto next = m_listeners.begin(); next != m_listeners.end() && next->first <= last;) {
        const int handler = next->first;
        if (next->second.hasNonNilRef()) {
            next->second.PushValue(L);
            for (int i = 0; i < nArgs; ++i) lua_pushvalue(L, first + i);
            if (!wLua::L->PCall(nArgs, 0)) {
                Log::error("LuaError: " + m_failure + std::string(textAt(L, -1)));
                lua_pop(L, 1);
            }
        }
        // The entry just called may have removed itself, so the next is looked up by number: if
        // listener 1 removes 2, the search from 1 finds 3.
        next = m_listeners.upper_bound(handler);
    }
    lua_settop(L, first - 1);
}

} // namespace LuaInterface
