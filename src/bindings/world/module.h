#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& worldModule(); // what moves in the game's world

} // namespace Bindings
