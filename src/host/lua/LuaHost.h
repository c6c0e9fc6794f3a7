#pragma once

#include "host/lua/Module.h"

// The life of the scripts' state.
namespace LuaInterface {

void openLua(std::span<const Module* const> modules); // makes the state wLua::L, ready to load scripts
void closeLua(); // and ends it: nothing that it bound or kept reaches a later one

} // namespace LuaInterface
