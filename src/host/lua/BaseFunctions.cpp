/*
 * Gives a Lua state its basic functions and carries errors between C++ and Lua.
 * registerBaseFunctions installs the C functions, each wrapped in guard, which turns a C++
 * exception into a Lua error with a traceback. The loader behind require, loadfile and dofile all
 * get their chunks through loadScript, which uses the reader and reports a missing script as a
 * message on the stack.
 */
#include "host/lua/BaseFunctions.h"

#include "engine/Log.h"
#include "host/lua/HostObjects.h"
#include "host/lua/OptionalGlobal.h"
#include "util/StringUtility.h"

#include <algorithm>
#include <fmt/format.h>

using OmbraEngine::Log;

namespace LuaInterface {

void raiseAtCaller(lua_State* L, std::string_view message) {
    // Level 1 is the function that called the running one, so the message begins with the place of
    // that call.
    luaL_where(L, 1);
    pushText(L, message);
    lua_concat(L, 2);
    lua_error(L);
    std::abort(); // lua_error never returns
}

void raiseWithTraceback(lua_State* L, std::string_view message) {
    LuaStatic::traceback(L, message);
    lua_error(L);
    std::abort();
}

namespace LuaStatic {

namespace {

ScriptReader readScript;
std::string baseDir;

std::optional<std::string> readFile(const std::string& path) {
    return readScript ? readScript(patchLuaPathForJit(path)) : std::nullopt;
}

// Loads a script under its own path, so that errors and tracebacks name it. Leaves the chunk or a message.
int loadScript(lua_State* L, const std::string& path, std::string_view who) {
    const std::optional<std::string> script = readFile(path);
    if (script) return luaL_loadbuffer(L, script->data(), script->size(), ("@" + path).c_str());
    pushText(L, fmt::format("{} failed to read file with path: {}", who, path));
    // Nothing was parsed; callers only need a status other than 0, with the message on top.
    return LUA_ERRSYNTAX;
}

int loader(lua_State* L) {
    std::string path(textAt(L, 1));
    // With the base folder "Lua", require "Types.Vector" reads "Lua/Types/Vector.lua".
    std::replace(path.begin(), path.end(), '.', '/');
    loadScript(L, baseDir + "/" + path + ".lua", "loader"); // require takes a text as a note on why not
    return 1;
}

int loadfile(lua_State* L) {
    if (lua_gettop(L) == 0) lua_pushnil(L);
    if (loadScript(L, std::string(textAt(L, -1)), "loadfileFromAssetsPath") == 0) return 1;
    // The message is on top; nil goes beneath it, so the script gets nil and then the message.
    lua_pushnil(L);
    lua_insert(L, -2);
    return 2;
}

int dofile(lua_State* L) {
    if (lua_gettop(L) == 0) {
        pushText(L, "1 param expected, got 0");
        return lua_error(L);
    }
    const int status = loadScript(L, std::string(textAt(L, 1)), "loadfileFromAssetsPath");
    if (status != 0) return lua_error(L);
    // The chunk replaces the first argument and the rest are dropped, so that after the call the
    // stack holds nothing but its results and lua_gettop counts them.
    lua_replace(L, 1);
    lua_settop(L, 1);
    lua_call(L, 0, LUA_MULTRET);
    return lua_gettop(L);
}

std::string joinArguments(lua_State* L, const char* who) {
    std::string line = "LUA: ";
    const int count = lua_gettop(L);
    lua_getglobal(L, "tostring");
    // The arguments 1 and "a" give "LUA: 1", a tab and "a". The function tostring stays above the
    // arguments and is copied for each call.
    for (int i = 1; i <= count; ++i) {
        lua_pushvalue(L, -1);
        lua_pushvalue(L, i);
        lua_call(L, 1, 1);
        if (lua_isstring(L, -1))
            line += textAt(L, -1);
        else
            Log::error(fmt::format("LuaError: lua {} return null....  *******************************", who));
        if (i < count) line += '\t';
        lua_pop(L, 1);
    }
    return line;
}

int print(lua_State* L) {
    Log::info(joinArguments(L, "print"));
    return 0;
}

int warn(lua_State* L) {
    Log::warning(GetTraceBack(L, joinArguments(L, "warn")));
    return 0;
}

int Debug_GetObjectCount(lua_State* L) {
    lua_pushinteger(L, GetObjCount());
    return 1;
}

int Debug_LogError(lua_State* L) {
    // PexoLogPreprocess knows a script's error by this beginning, and cuts the text at the
    // traceback. A value that is neither text nor number is not logged.
    if (lua_isstring(L, 1)) Log::error(GetTraceBack(L, fmt::format("LuaError: {}", textAt(L, 1))));
    return 0;
}

int Debug_LogWarning(lua_State* L) {
    if (lua_isstring(L, 1)) Log::warning(fmt::format("LuaWarning: {}", textAt(L, 1)));
    return 0;
}

int Debug_LogInfo(lua_State* L) {
    // KZLogFile admits a plain log entry with this beginning at any level.
    if (lua_isstring(L, 1)) Log::info(fmt::format("[info] {}", textAt(L, 1)));
    return 0;
}

constexpr luaL_Reg baseFunctions[] = {{"print", guarded<print>},
                                      {"warn", guarded<warn>},
                                      {"loadfile", guarded<loadfile>},
                                      {"dofile", guarded<dofile>}};

constexpr luaL_Reg debugFunctions[] = {{"GetObjectCount", guarded<Debug_GetObjectCount>},
                                       {"LogError", guarded<Debug_LogError>},
                                       {"LogWarning", guarded<Debug_LogWarning>},
                                       {"LogInfo", guarded<Debug_LogInfo>}};

} // namespace

void setScriptReader(ScriptReader reader) { readScript = std::move(reader); }
const std::string& BaseDir() { return baseDir; }
void setBaseDir(std::string folder) { baseDir = std::move(folder); }

// With the base folder "Lua" on x64, "lua/Types/Vector.lua" becomes "Lua/jit64/Types/Vector.lua".
// Before there is a state, the path stays as it is.
std::string patchLuaPathForJit(const std::string& path) {
    const LuaState* state = wLua::L;
    const bool isJit64 =
        state && state->IsJit() && (state->JitArch() == "arm64" || state->JitArch() == "x64");
    const auto isInside = [&] { // whatever the letters' case
        return StringUtility::BetterToLower(path).starts_with(StringUtility::BetterToLower(baseDir));
    };
    if (!isJit64 || !isInside()) return path;
    return baseDir + "/jit64" + path.substr(baseDir.size());
}

void registerBaseFunctions(lua_State* L) {
    for (const luaL_Reg& entry : baseFunctions) lua_register(L, entry.name, entry.func);
    lua_newtable(L);
    for (const luaL_Reg& entry : debugFunctions) {
        lua_pushcfunction(L, entry.func);
        lua_setfield(L, -2, entry.name);
    }
    lua_setglobal(L, "Debug");

    // Scripts come from the host's files only: its loader stands first, and the others have nowhere to look.
    lua_getglobal(L, "package");
    for (const char* path : {"path", "cpath"}) {
        lua_pushliteral(L, "");
        lua_setfield(L, -2, path);
    }
    lua_getfield(L, -1, "loaders");
    // Runs from the back so that no loader is overwritten before it has moved: of four, the last
    // goes to 5 first, and slot 1 ends up free.
    for (int i = static_cast<int>(lua_objlen(L, -1)); i >= 1; --i) {
        lua_rawgeti(L, -1, i);
        lua_rawseti(L, -2, i + 1);
    }
    lua_pushcfunction(L, guarded<loader>);
    lua_rawseti(L, -2, 1);
    lua_pop(L, 2);
}

int traceback(lua_State* L, std::string_view message) {
    // At most four values are pushed: the debug table, its function, the message and the level.
    lua_checkstack(L, 4);
    const int top = lua_gettop(L);
    pushGlobal(L, "debug"); // scripts may have replaced it, or left nothing there
    if (lua_istable(L, -1)) lua_getfield(L, -1, "traceback");
    const bool canTrace = lua_isfunction(L, -1);
    pushText(L, message);
    if (canTrace) {
        lua_pushinteger(L, 1);
        lua_call(L, 2, 1);
    }
    // Either the trace or the bare message is on top now. It moves to the first slot above the old
    // top and the rest is dropped, so exactly one value is added.
    lua_replace(L, top + 1);
    lua_settop(L, top + 1);
    return 1;
}

std::string GetTraceBack(lua_State* L, std::string_view message) {
    const StackGuard stack(L);
    traceback(L, message);
    return std::string(textAt(L, -1));
}

int panic(lua_State* L) {
    // Lua ends the process when a panic function returns, so this one has to leave by throwing.
    throw LuaException(fmt::format("unprotected error in call to Lua API ({})", textAt(L, -1)));
}

int guard(lua_State* L, lua_CFunction body) {
    try {
        return body(L);
    } catch (const std::exception& failure) {
        // The text of what() goes away with the exception, so it is kept on the Lua stack until
        // the error is raised below.
        pushText(L, failure.what());
    }
    raiseWithTraceback(L, textAt(L, -1)); // outside the catch block, which Lua's error must not leave
}

} // namespace LuaStatic
} // namespace LuaInterface
