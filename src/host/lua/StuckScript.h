#pragma once

struct lua_State;

// Lets the watchdog ask a script that doesn't come to an end where it is. The answer is an error in the log,
// with the script's traceback, also when it runs in a coroutine.
namespace LuaInterface::StuckScript {

void watch(lua_State* L); // from now on
void forget();            // before that state is closed

} // namespace LuaInterface::StuckScript
