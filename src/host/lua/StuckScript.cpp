#include "host/lua/StuckScript.h"

#include "engine/Log.h"
#include "host/DeadLockDetector.h"
#include "host/lua/BaseFunctions.h"
#include "host/lua/LuaState.h"

namespace LuaInterface::StuckScript {

namespace {

lua_State* running = nullptr; // the innermost coroutine, or the state itself; null once it is forgotten

void logTracebackOnce(lua_State* L, lua_Debug*) {
    lua_sethook(L, nullptr, 0, 0);
    OmbraEngine::Log::error(LuaStatic::GetTraceBack(L, "The frame doesn't end while this script runs"));
}

// The watchdog asks from its own thread, so all it may do is to set a hook, which the script then runs into.
// Lua keeps hooks by coroutine.
void setRunning(lua_State* L) {
    running = L;
    if (!L) return DeadLockDetector::setHook({});
    DeadLockDetector::setHook(
        [L] { lua_sethook(L, logTracebackOnce, LUA_MASKCALL | LUA_MASKRET | LUA_MASKCOUNT, 1); });
}

class Inside {
public:
    explicit Inside(lua_State* coroutine) {
        if (coroutine) setRunning(coroutine);
    }
    ~Inside() { setRunning(m_outer); }

private:
    lua_State* m_outer = running;
};

// Lua's own functions, which do the work of those below.
lua_CFunction luaResume, luaWrap, luaCallWrapped;

int resume(lua_State* L) {
    const Inside coroutine(lua_tothread(L, 1));
    return luaResume(L);
}

int callWrapped(lua_State* L) {
    const Inside coroutine(lua_tothread(L, lua_upvalueindex(1)));
    return luaCallWrapped(L);
}

int wrap(lua_State* L) {
    luaWrap(L);
    luaCallWrapped = lua_tocfunction(L, -1);
    lua_getupvalue(L, -1, 1);
    lua_pushcclosure(L, callWrapped, 1);
    return 1;
}

lua_CFunction replace(lua_State* L, const char* name, lua_CFunction function) {
    lua_getfield(L, -1, name);
    const lua_CFunction original = lua_tocfunction(L, -1);
    lua_pop(L, 1);
    lua_pushcfunction(L, function);
    lua_setfield(L, -2, name);
    return original;
}

} // namespace

void watch(lua_State* L) {
    setRunning(L);
    if (wLua::L->IsJit()) return; // one hook for all coroutines
    const StackGuard stack(L);
    lua_getglobal(L, "coroutine");
    luaResume = replace(L, "resume", resume);
    luaWrap = replace(L, "wrap", wrap);
}

void forget() { setRunning(nullptr); }

} // namespace LuaInterface::StuckScript
