#pragma once

#include "host/lua/LuaState.h"
#include "host/lua/Values.h"

namespace LuaInterface {

// Pushes a global of the scripts. One that is missing is nil, even where they refuse undeclared names.
void pushGlobal(lua_State* L, const char* name);

// Calls a global function that the scripts may leave out, with arguments that cross as those of members do.
// Its error is logged. Without the function, or without a state, nothing happens.
template <class... A> void callIfDefined(const char* function, const A&... arguments) {
    const auto push = [&](lua_State* L) { return pushAll(L, arguments...); };
    if (wLua::L) wLua::L->CallGlobal(function, std::cref(push)); // by reference, it needs no memory
}

} // namespace LuaInterface
