#pragma once

#include "host/lua/LuaApi.h"

namespace OmbraAssist {

// A bare Lua state beside the game's. An error outside of a protected call is an exception.
class SimpleLuaState {
public:
    SimpleLuaState();
    ~SimpleLuaState(); // complains unless it was disposed
    SimpleLuaState(const SimpleLuaState&) = delete;
    SimpleLuaState& operator=(const SimpleLuaState&) = delete;

    lua_State* L() const { return m_L; } // null once it is disposed
    void Dispose();

private:
    lua_State* m_L;
};

} // namespace OmbraAssist
