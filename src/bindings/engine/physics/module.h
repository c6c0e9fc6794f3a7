#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& physicsModule(); // casts, colliders, terrains

} // namespace Bindings
