#pragma once

#include "host/lua/LuaApi.h"

#include <exception>
#include <functional>
#include <optional>

// The functions that every script has: print, warn, loadfile, dofile, the table Debug, and the loader behind
// require. And the way errors take between the host and Lua.
namespace LuaInterface::LuaStatic {

// Where scripts are read from, by their path: "Lua/Types/Vector.lua". Set once, before the first state.
using ScriptReader = std::function<std::optional<std::string>(const std::string& path)>;
void setScriptReader(ScriptReader reader);

// The folder that require looks in.
const std::string& BaseDir();
void setBaseDir(std::string folder);

// A just-in-time machine has its precompiled scripts in a folder beside the others.
std::string patchLuaPathForJit(const std::string& path);

void registerBaseFunctions(lua_State* L);

int traceback(lua_State* L, std::string_view message); // pushes the message with the Lua stack behind it
std::string GetTraceBack(lua_State* L, std::string_view message);
int panic(lua_State* L); // turns an error outside any protected call into a LuaException

// Every function that Lua calls runs in here: a host exception becomes a Lua error with its text and the Lua
// traceback. Lua's own errors pass.
int guard(lua_State* L, lua_CFunction body);
template <lua_CFunction Body> int guarded(lua_State* L) { return guard(L, Body); }

} // namespace LuaInterface::LuaStatic
