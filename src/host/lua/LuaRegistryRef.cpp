/*
 * Owns places in the Lua registry on behalf of the host. Each reference pairs a place number with
 * the generation of its state, so one that outlives its state is recognized and frees nothing in a
 * later one. Destructors only queue the number, under a lock; releaseDropped frees the queue
 * later, while Unref frees at once. The state's hostReferences set tells the host's places from
 * those that scripts made.
 */
#include "host/lua/LuaRegistryRef.h"

#include "engine/Log.h"
#include "host/log/KZDebug.h"
#include "host/lua/BaseFunctions.h"
#include "host/lua/LuaState.h"
#include "util/StackTrace.h"

#include <mutex>
#include <unordered_set>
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
// Generation 0 stands for no state, so it is ruled out first: otherwise a reference with 0 would
// pass as alive while no state is open.
bool isAlive(std::uint32_t generation) { return generation && generation == currentGeneration(); }

// The registry's free places form a chain from place 0: each holds the number of the next one.
bool isFreePlace(lua_State* L, int number) {
    std::unordered_set<int> passed; // a script can bend the chain into a circle
    // With the chain 0, 7, 4, 0, a search for 4 reads 7 and then 4 and succeeds. A search for 5
    // comes back to 0, which is already in the set, and fails.
    for (int place = 0; passed.insert(place).second;) {
        lua_rawgeti(L, LUA_REGISTRYINDEX, place);
        place = int(lua_tointeger(L, -1));
        lua_pop(L, 1);
        if (place == number) return true;
    }
    return false;
}

void release(int number) {
    // A script may get this number next, and takeOver must not mistake it for one of the host's.
    wLua::L->hostReferences.erase(number);
    luaL_unref(wLua::L->L(), LUA_REGISTRYINDEX, number);
}

} // namespace

int LuaRegistryRef::keepForGood(lua_State* L) {
    // Pops the value. A nil takes up no place and gives LUA_REFNIL.
    const int number = luaL_ref(L, LUA_REGISTRYINDEX);
    wLua::L->hostReferences.insert(number);
    return number;
}

LuaRegistryRef LuaRegistryRef::CreateRef(lua_State* L) {
    LuaRegistryRef ref;
    ref.m_key = keepForGood(L);
    ref.m_generation = currentGeneration();
    if (debugSwitches.LuaRegistryRefTrace)
        ref.m_stackTrace = std::make_unique<std::string>("Traceback: \n" + hostStackTrace() +
                                                         LuaStatic::GetTraceBack(L, "Lua traceback:"));
    return ref;
}

LuaRegistryRef LuaRegistryRef::takeOver(lua_State* L, int number) {
    if (number == LUA_NOREF) return {};
    lua_rawgeti(L, LUA_REGISTRYINDEX, number);
    // The host already owns this place, so the value, still on top of the stack, gets a second
    // one. Two owners of one number would free it twice.
    if (wLua::L->hostReferences.contains(number)) return CreateRef(L);
    const int kind = lua_type(L, -1);
    lua_pop(L, 1);
    // A place that is free again must not be freed twice.
    const bool namesValue =
        number > 0 && kind != LUA_TNIL && !(kind == LUA_TNUMBER && isFreePlace(L, number));
    LuaRegistryRef ref;
    ref.m_key = namesValue ? number : LUA_REFNIL;
    ref.m_generation = currentGeneration();
    wLua::L->hostReferences.insert(ref.m_key);
    return ref;
}

LuaRegistryRef::LuaRegistryRef(LuaRegistryRef&& other) noexcept
    : m_key(std::exchange(other.m_key, LUA_NOREF)),
      m_generation(other.m_generation),
      m_stackTrace(std::move(other.m_stackTrace)) {}

LuaRegistryRef& LuaRegistryRef::operator=(LuaRegistryRef&& other) noexcept {
    // The old reference moves into other, whose destructor queues it.
    std::swap(m_key, other.m_key);
    std::swap(m_generation, other.m_generation);
    std::swap(m_stackTrace, other.m_stackTrace);
    return *this;
}

LuaRegistryRef::~LuaRegistryRef() {
    if (!hasNonNilRef()) return;
    if (m_stackTrace && wLua::L) Log::warning("lua registry ref released by gc: " + *m_stackTrace);
    // No Lua call here: a destructor may run on a thread, or at a moment, where the state is in
    // use.
    const std::lock_guard lock(droppedLock);
    dropped.push_back({m_key, m_generation});
}

void LuaRegistryRef::releaseDropped() {
    std::vector<Dropped> now;
    {
        // The lock covers only the swap, so destructors elsewhere need not wait while Lua frees
        // the places.
        const std::lock_guard lock(droppedLock);
        now.swap(dropped);
    }
    for (const Dropped& one : now)
        if (isAlive(one.generation)) release(one.key);
}

bool LuaRegistryRef::hasValue() const { return hasNonNilRef() && isAlive(m_generation); }

// Pushes exactly one value in every case, nil for a dead reference, so that callers can count on
// the height of the stack.
void LuaRegistryRef::PushValue(lua_State* L) const {
    setServed();
    if (hasRef() && isAlive(m_generation)) {
        lua_rawgeti(L, LUA_REGISTRYINDEX, m_key);
        return;
    }
    Log::error("LuaError: try to pushValue when refValue is invalid");
    lua_pushnil(L);
}

void LuaRegistryRef::Unref() {
    const bool isReal = hasNonNilRef();
    // Cleared first, so neither a second Unref nor the destructor frees the place again. If the
    // state has changed from generation 1 to 2, the number may belong to something else there and
    // is left alone.
    const int key = std::exchange(m_key, LUA_NOREF);
    if (!isReal || !currentGeneration()) return;
    if (isAlive(m_generation))
        release(key);
    else
        Log::error("LuaError: try to dispose after LuaState changed");
}

} // namespace LuaInterface
