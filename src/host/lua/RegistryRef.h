#pragma once

#include "host/lua/LuaApi.h"
#include "util/object/TypeInfo.h"

#include <map>

namespace LuaInterface {

// A Lua value that the host keeps, usually a callback. It belongs to the state it was made in and is released
// there, or not at all. It may be dropped on any thread: the thread that owns Lua releases it.
class LuaRegistryRef {
public:
    LuaRegistryRef() = default;
    static LuaRegistryRef CreateRef(lua_State* L); // takes the value on top of the stack

    LuaRegistryRef(LuaRegistryRef&& other) noexcept;
    LuaRegistryRef& operator=(LuaRegistryRef&& other) noexcept;
    ~LuaRegistryRef();

    bool hasRef() const { return m_key != LUA_NOREF; }
    bool hasNonNilRef() const { return hasRef() && m_key != LUA_REFNIL; }

    void PushValue(lua_State* L) const; // nil, with an error in the log, when there is none in this state
    void Unref();

    // The frame's part: releases what was dropped since.
    static void releaseDropped();

private:
    int m_key = LUA_NOREF;
    std::uint32_t m_generation = 0;
};

// Callbacks of the scripts that the host fires together, in the order of their handler numbers.
class LuaEvent final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    // What the text of a failure begins with.
    explicit LuaEvent(std::string failure = {}) : m_failure(std::move(failure)) {}
    LuaEvent(const LuaEvent&) = delete;
    LuaEvent& operator=(const LuaEvent&) = delete;

    int AddListener(LuaRegistryRef listener); // its handler number
    void RemoveListener(int handler);
    bool RemoveListener(const LuaRegistryRef& listener); // the first with that very value, if there is one
    void RemoveAllListeners() { m_listeners.clear(); }

    // Calls each with the values on top of the stack, then pops them. A listener may add and remove
    // listeners: one that is added hears the next call.
    void Invoke(int nArgs);

private:
    std::string m_failure;
    std::map<int, LuaRegistryRef> m_listeners;
    int m_funcHandlerCounter = 0;
};

} // namespace LuaInterface
