/*
 * Owns the machine that runs the scripts and leads the host's calls into it. The constructor
 * builds a state and runs the prelude in it; Close ends it. Call, PCall and protect all come down
 * to pcallWithTraceback, which puts a traceback handler under the function and counts the calls in
 * progress for isCalling. pushGlobal and pushRequired leave exactly one value whatever they find,
 * so their callers can rely on the stack's height.
 */
#include "host/lua/LuaState.h"

#include "engine/Log.h"
#include "host/lua/BaseFunctions.h"
#include "host/lua/ClassLookup.h"
#include "host/lua/OptionalGlobal.h"

#include <fmt/format.h>

using OmbraEngine::Log;

namespace LuaInterface {

LuaState* wLua::L = nullptr;

namespace {

// Goes up before it is used: the first state gets 1, and the 0 of an empty LuaRegistryRef is not
// its number.
std::uint32_t lastGeneration = 0;
int runningCalls = 0; // like all of Lua, of the thread that has it

constexpr std::string_view prelude = R"(
function createcstable(mt,cst,csmt)
	cst.__index  =   cs_index(mt, cst)
	cst.__newindex = cs_newindex(mt, cst)
	csmt.__index = csmt_index(mt, cst)
	csmt.__newindex = csmt_newindex(mt, cst);
end
)";

// Scripts may raise any value. One that is no text tells what it is; a table, its first fields.
std::string textOfError(lua_State* L, int index) {
    const auto brief = [L](int at) -> std::string {
        if (lua_isboolean(L, at)) return lua_toboolean(L, at) ? "true" : "false";
        if (!lua_isstring(L, at)) return luaL_typename(L, at);
        const StackGuard stack(L);
        lua_pushvalue(L, at); // reading a number as a text changes it
        return std::string(textAt(L, -1));
    };
    if (lua_isstring(L, index)) return brief(index);
    // The stack grows from here on, so index has to be absolute; addTraceback passes 1. When
    // __tostring fails, the value is described by the lines below.
    if (luaL_getmetafield(L, index, "__tostring")) {
        lua_pushvalue(L, index);
        if (lua_pcall(L, 1, 1, 0) == 0 && lua_isstring(L, -1)) return brief(-1);
    }
    if (!lua_istable(L, index)) return "the error is no text, but " + brief(index);
    std::vector<std::string> fields;
    // lua_next goes on from the key that is left on the stack, so the pop takes just the value.
    // brief reads a copy, because a number key turned into text in place would derail the walk.
    // After eight fields a key stays behind, which does no harm: addTraceback returns the top
    // value alone.
    for (lua_pushnil(L); fields.size() < 8 && lua_next(L, index); lua_pop(L, 1))
        fields.push_back(brief(-2) + " = " + brief(-1));
    return fmt::format("the error is no text, but the table {{{}}}", fmt::join(fields, ", "));
}

int addTraceback(lua_State* L) {
    // As the message handler this runs before the failed frames are unwound; once lua_pcall has
    // returned, there would be no traceback to take.
    LuaStatic::traceback(L, textOfError(L, 1));
    return 1;
}

int runBody(lua_State* L) {
    const auto& body = *static_cast<const std::function<void(lua_State*)>*>(lua_touserdata(L, 1));
    lua_settop(L, 0);
    body(L);
    return 0;
}

} // namespace

// Each vector that is pushed asks for its constructor here, so what is there needs no protected call.
void pushGlobal(lua_State* L, const char* name) {
    lua_pushstring(L, name);
    lua_rawget(L, LUA_GLOBALSINDEX);
    // Without a metatable the nil from the raw read is the answer. With one, its __index may raise
    // an error for an undeclared name, so the second read runs in a protected call and an error
    // becomes nil.
    if (!lua_isnil(L, -1) || !lua_getmetatable(L, LUA_GLOBALSINDEX)) return;
    lua_pop(L, 2);
    const auto askMetatable = [](lua_State* L) {
        lua_gettable(L, LUA_GLOBALSINDEX);
        return 1;
    };
    lua_pushcfunction(L, askMetatable);
    lua_pushstring(L, name);
    if (lua_pcall(L, 1, 1, 0) == 0) return;
    lua_pop(L, 1);
    lua_pushnil(L);
}

LuaState::LuaState() : m_L(luaL_newstate()), m_generation(++lastGeneration) {
    if (!m_L) throw LuaException("there is no memory for a Lua state");
    codeHook = nullptr;
    luaL_openlibs(m_L);

    lua_pushboolean(m_L, true);
    lua_setfield(m_L, LUA_REGISTRYINDEX, "LUAINTERFACE LOADED");

    lua_getglobal(m_L, "jit");
    m_isJit = lua_istable(m_L, -1);
    if (m_isJit) {
        lua_getfield(m_L, -1, "arch");
        m_jitArch = textAt(m_L, -1);
    }
    lua_settop(m_L, 0);

    lua_atpanic(m_L, LuaStatic::panic);
    LuaStatic::registerClassLookup(m_L);
    LuaStatic::registerBaseFunctions(m_L);
    if (!DoString(prelude, "mtindex2")) Log::info("Init mtindex error");
}

void LuaState::Close() {
    ThreadJobForLua::waitForLua();
    if (!m_L) return;
    ++runningCalls; // the scripts' collector hooks run once more
    lua_close(m_L);
    --runningCalls;
    // The collector hooks above could still get the state from L(). From now on it is null, and
    // the Close of the destructor returns early.
    m_L = nullptr;
}

bool LuaState::isCalling() {
    ThreadJobForLua::waitForLua();
    return runningCalls > 0;
}

bool LuaState::pcallWithTraceback(lua_State* L, int nArgs, int nResults) {
    // With two arguments and a top of 6 the function is at 4: the handler goes in there and the
    // function moves up to 5. Removing the handler afterwards brings the results, or the message,
    // down to 4.
    const int handler = lua_gettop(L) - nArgs;
    lua_pushcfunction(L, addTraceback);
    lua_insert(L, handler);
    const bool isOutermost = runningCalls++ == 0;
    if (isOutermost && codeHook) codeHook(true);
    const int status = lua_pcall(L, nArgs, nResults, handler);
    if (isOutermost && codeHook) codeHook(false);
    --runningCalls;
    lua_remove(L, handler);
    return status == 0;
}

bool LuaState::Call(lua_State* L, int nArgs, int nResults) {
    if (pcallWithTraceback(L, nArgs, nResults)) return true;
    Log::error(fmt::format("LuaError: {}", textAt(L, -1)));
    lua_pop(L, 1);
    return false;
}

void LuaState::pushRequired(lua_State* L, const char* function) {
    pushGlobal(L, function);
    if (lua_isfunction(L, -1)) return;
    if (luaL_getmetafield(L, -1, "__call")) return lua_pop(L, 1);
    // The type name becomes upvalue 1 and the function name upvalue 2. The closure then replaces
    // the unfit value, so the error comes when it is called, inside the caller's protected call.
    lua_pushstring(L, luaL_typename(L, -1));
    lua_pushstring(L, function);
    lua_pushcclosure(
        L,
        [](lua_State* L) {
            return luaL_error(
                L, "attempt to call global '%s' (a %s value): the scripts must define this function",
                lua_tostring(L, lua_upvalueindex(2)), lua_tostring(L, lua_upvalueindex(1)));
        },
        2);
    lua_remove(L, -2);
}

bool LuaState::protect(const std::function<void(lua_State*)>& body) {
    lua_pushcfunction(L(), LuaStatic::guarded<runBody>);
    // The pointer to body stays good because Call returns before the caller's function object can
    // go.
    lua_pushlightuserdata(L(), const_cast<void*>(static_cast<const void*>(&body)));
    return Call(1);
}

bool LuaState::CallGlobal(const char* name, const std::function<int(lua_State*)>& push) {
    bool exists = false;
    const auto call = [&](lua_State* L) {
        pushGlobal(L, name);
        // Set before the call, so the result tells that the function is there, not that it
        // succeeded. push does not run for a missing one.
        exists = lua_isfunction(L, -1);
        if (exists) lua_call(L, push ? push(L) : 0, 0);
    };
    protect(std::cref(call)); // a copy would be allocated, and some are called in every frame
    return exists;
}

bool LuaState::PCallWithFunctionInfo(int nArgs, int nResults) {
    if (PCall(nArgs, nResults)) return true;
    const std::string message(textAt(L(), -1));
    lua_pop(L(), 1);
    // GetFunctionInfo pops what it describes, so it gets a copy and the spare function stays below
    // the new message.
    lua_pushvalue(L(), -1);
    pushText(L(), fmt::format("{}\ncallback: {}", message, GetFunctionInfo()));
    return false;
}

std::string LuaState::GetFunctionInfo() {
    std::string info = "not function";
    if (lua_isfunction(L(), -1)) {
        const StackGuard guard(L());
        pushGlobal(L(), "FormatFunctionInfo");
        const bool canFormat = lua_isfunction(L(), -1);
        lua_pushvalue(L(), -2);
        if (canFormat) PCall(1, 1);
        // If the formatter fails, its error message serves as the description. It is copied into
        // info before the guard clears the stack.
        info = canFormat ? textAt(L(), -1) : "failed to call FormatFunctionInfo";
    }
    lua_pop(L(), 1);
    return info;
}

std::string LuaState::GetRegistryFunctionInfo(int key) {
    lua_rawgeti(L(), LUA_REGISTRYINDEX, key);
    return GetFunctionInfo();
}

bool LuaState::DoString(std::string_view chunk, const std::string& chunkName) {
    const StackGuard guard(L());
    // A chunk that does not compile gives false without reaching Call, which does the logging; the
    // guard drops its message.
    return luaL_loadbuffer(L(), chunk.data(), chunk.size(), chunkName.c_str()) == 0 && Call(0, LUA_MULTRET);
}

bool LuaState::Preload() { return DoString("\nrequire 'Types.Vector'\nrequire 'Types.Rect'\n"); }

} // namespace LuaInterface
