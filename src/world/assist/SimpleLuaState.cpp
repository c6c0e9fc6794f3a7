/*
 * Owns one Lua state from construction until Dispose closes it.
 */
#include "world/assist/SimpleLuaState.h"

#include "engine/Log.h"
#include "util/Exceptions.h"

#include <fmt/format.h>

namespace OmbraAssist {

SimpleLuaState::SimpleLuaState() : m_L(luaL_newstate()) {
    if (!m_L) throw std::bad_alloc();
    // Lua aborts the program if a panic handler returns, so this one leaves by throwing.
    lua_atpanic(m_L, [](lua_State* L) -> int {
        throw InvalidOperationException(
            fmt::format("unprotected error in call to Lua API ({})", LuaInterface::textAt(L, -1)));
    });
}

SimpleLuaState::~SimpleLuaState() {
    if (m_L) OmbraEngine::Log::error("LuaError: LuaStateWrapper not disposed");
    Dispose();
}

void SimpleLuaState::Dispose() {
    // The pointer is cleared first, so a second Dispose does nothing.
    if (m_L) lua_close(std::exchange(m_L, nullptr));
}

} // namespace OmbraAssist
