#pragma once

#include "host/lua/LuaApi.h"

#include <cstdint>
#include <memory>

namespace LuaInterface {

// A Lua value that the host keeps, usually a callback. It belongs to the state it was made in and is released
// there, or not at all. It may be dropped on any thread: the thread that owns Lua releases it.
class LuaRegistryRef {
public:
    LuaRegistryRef() = default;
    static LuaRegistryRef CreateRef(lua_State* L); // takes the value on top of the stack
    // Takes over a reference that a script has made, by its number; of one that is the host's it makes
    // another. LUA_NOREF gives none, and a number that names nothing gives nil.
    static LuaRegistryRef takeOver(lua_State* L, int number);
    static int keepForGood(lua_State* L); // takes that value too, until the state closes; gives its number

    LuaRegistryRef(LuaRegistryRef&& other) noexcept;
    LuaRegistryRef& operator=(LuaRegistryRef&& other) noexcept;
    ~LuaRegistryRef();

    int number() const { return m_key; } // its place in the registry of its state
    bool hasRef() const { return m_key != LUA_NOREF; }
    bool hasNonNilRef() const { return hasRef() && m_key != LUA_REFNIL; }
    bool hasValue() const; // it is not nil, and its state is still there

    void PushValue(lua_State* L) const; // nil, with an error in the log, when there is none in this state
    void Unref();

    // One that is dropped before it has served was lost: while the debug switch is on, it tells where it was
    // made. PushValue says that it has served; so does a holder who always ends what it holds.
    void setServed() const { m_stackTrace.reset(); }

    // The frame's part: releases what was dropped since.
    static void releaseDropped();

private:
    int m_key = LUA_NOREF;
    std::uint32_t m_generation = 0;
    mutable std::unique_ptr<std::string> m_stackTrace; // where it was made, while that is of interest
};

} // namespace LuaInterface
