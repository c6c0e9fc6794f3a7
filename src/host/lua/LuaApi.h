#pragma once

#include "util/Exceptions.h"

#include <lua.hpp>

#include <string>
#include <string_view>

// The Lua machine's own interface, and the few operations that its macros lack. The machine is built as C++:
// its errors unwind, so destructors run; catch (...) around code that can call Lua would swallow them.
namespace LuaInterface {

// A failure around Lua: a bad callback, an error outside any protected call.
struct LuaException : HostException {
    explicit LuaException(std::string_view message) : HostException("LuaInterface.LuaException", message) {}
};

inline void pushText(lua_State* L, std::string_view text) { lua_pushlstring(L, text.data(), text.size()); }

// The text of a string or a number. Anything else is empty. Lasts as long as the value is on the stack.
inline std::string_view textAt(lua_State* L, int index) {
    std::size_t length = 0;
    const char* text = lua_tolstring(L, index, &length);
    return text ? std::string_view(text, length) : std::string_view();
}

inline int absoluteIndex(lua_State* L, int index) {
    return index < 0 && index > LUA_REGISTRYINDEX ? lua_gettop(L) + index + 1 : index;
}

// Puts the stack back to its height when the scope ends. Not for a scope that an error of Lua may leave: the
// error's message lies on that stack.
class StackGuard {
public:
    explicit StackGuard(lua_State* L) : m_L(L), m_top(lua_gettop(L)) {}
    ~StackGuard() { lua_settop(m_L, m_top); }
    StackGuard(const StackGuard&) = delete;
    StackGuard& operator=(const StackGuard&) = delete;

private:
    lua_State* m_L;
    int m_top;
};

// Raises an error that begins with the place of the calling script line.
[[noreturn]] void raiseAtCaller(lua_State* L, std::string_view message);

// Raises an error that ends with the Lua traceback.
[[noreturn]] void raiseWithTraceback(lua_State* L, std::string_view message);

} // namespace LuaInterface
