#include "host/lua/RegistryRef.h"

#include "engine/Log.h"
#include "host/lua/LuaState.h"

#include <algorithm>
#include <mutex>
#include <utility>
#include <vector>

using OmbraEngine::Log;

namespace LuaInterface {

namespace {

struct Dropped {
    int key;
    std::uint32_t generation;
};
std::mutex droppedLock;
std::vector<Dropped> dropped;

std::uint32_t currentGeneration() { return wLua::L && wLua::L->L() ? wLua::L->generation() : 0; }
bool isAlive(std::uint32_t generation) { return generation && generation == currentGeneration(); }

} // namespace

// ---- LuaRegistryRef

LuaRegistryRef LuaRegistryRef::CreateRef(lua_State* L) {
    LuaRegistryRef ref;
    ref.m_key = luaL_ref(L, LUA_REGISTRYINDEX);
    ref.m_generation = currentGeneration();
    return ref;
}

LuaRegistryRef::LuaRegistryRef(LuaRegistryRef&& other) noexcept
    : m_key(std::exchange(other.m_key, LUA_NOREF)), m_generation(other.m_generation) {}

LuaRegistryRef& LuaRegistryRef::operator=(LuaRegistryRef&& other) noexcept {
    std::swap(m_key, other.m_key);
    std::swap(m_generation, other.m_generation);
    return *this;
}

LuaRegistryRef::~LuaRegistryRef() {
    if (!hasNonNilRef()) return;
    const std::lock_guard lock(droppedLock);
    dropped.push_back({m_key, m_generation});
}

void LuaRegistryRef::releaseDropped() {
    std::vector<Dropped> now;
    {
        const std::lock_guard lock(droppedLock);
        now.swap(dropped);
    }
    for (const Dropped& one : now)
        if (isAlive(one.generation)) luaL_unref(wLua::L->L(), LUA_REGISTRYINDEX, one.key);
}

void LuaRegistryRef::PushValue(lua_State* L) const {
    if (hasRef() && isAlive(m_generation)) {
        lua_rawgeti(L, LUA_REGISTRYINDEX, m_key);
        return;
    }
    Log::error("LuaError: try to pushValue when refValue is invalid");
    lua_pushnil(L);
}

void LuaRegistryRef::Unref() {
    const bool hasValue = hasNonNilRef();
    const int key = std::exchange(m_key, LUA_NOREF);
    if (!hasValue || !currentGeneration()) return;
    if (isAlive(m_generation))
        luaL_unref(wLua::L->L(), LUA_REGISTRYINDEX, key);
    else
        Log::error("LuaError: try to dispose after LuaState changed");
}

// ---- LuaEvent

constinit TypeInfo LuaEvent::Type{describe<LuaEvent, Object>("LuaInterface.LuaEvent")};

int LuaEvent::AddListener(LuaRegistryRef listener) {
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
        next = m_listeners.upper_bound(handler);
    }
    lua_settop(L, first - 1);
}

} // namespace LuaInterface
