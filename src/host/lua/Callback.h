#pragma once

#include "host/lua/LuaState.h"
#include "host/lua/Values.h"

// Calls what a script has given the host, with arguments that cross as those of members do. An error is
// logged and gives false, or nothing; so does, without a word, a callback that is nil or whose game has been
// stopped.
//
//     callBack(m_onLoaded, asset, true);
//     const bool accepts = askBack<bool>(m_filter, position).value_or(false);
//
// The callback may drop its own reference, and destroy who holds it.
namespace LuaInterface {

template <class Read, class... A>
bool callBackAndRead(const LuaRegistryRef& callback, Read read, const A&... arguments) {
    return callback.hasValue() && wLua::L->protect([&](lua_State* L) {
        callback.PushValue(L);
        (LuaValue<A>::push(L, arguments), ...);
        lua_call(L, lua_gettop(L) - 1, 1);
        read(L);
    });
}

template <class... A> bool callBack(const LuaRegistryRef& callback, const A&... arguments) {
    return callBackAndRead(
        callback, [](lua_State*) {}, arguments...);
}

// For those that a script may leave out, but not give as nil: that is called too, and is an error in the log.
inline void callBackUnlessUnset(const LuaRegistryRef& callback) {
    if (callback.hasNonNilRef())
        callBack(callback);
    else if (callback.hasRef() && wLua::L)
        wLua::L->protect([](lua_State* L) {
            lua_pushnil(L);
            lua_call(L, 0, 0);
        });
}

template <class R, class... A>
std::optional<R> askBack(const LuaRegistryRef& callback, const A&... arguments) {
    std::optional<R> answer;
    callBackAndRead(
        callback, [&](lua_State* L) { answer = LuaValue<R>::read(L, 1); }, arguments...);
    return answer;
}

} // namespace LuaInterface
