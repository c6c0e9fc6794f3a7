#pragma once

#include "host/lua/LuaApi.h"

#include <cstdlib>

// For the functions that read their arguments themselves.
namespace LuaInterface {

// Raises an error with neither place nor traceback.
[[noreturn]] inline void raiseBare(lua_State* L, std::string_view message) {
    pushText(L, message);
    lua_error(L);
    std::abort(); // it doesn't return
}

// Calls `visit` with each key as text, while the key itself is at -2 and its value on top of the stack.
template <class Visit> void eachPair(lua_State* L, int table, Visit visit) {
    for (lua_pushnil(L); lua_next(L, table); lua_pop(L, 1)) {
        lua_pushvalue(L, -2); // a number that turned into text in its place would upset the walk
        std::string key(textAt(L, -1));
        lua_pop(L, 1);
        visit(std::move(key));
    }
}

} // namespace LuaInterface
