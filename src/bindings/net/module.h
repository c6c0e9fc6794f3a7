#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& netModule(); // what scripts say to the game server, and hear from it

} // namespace Bindings
