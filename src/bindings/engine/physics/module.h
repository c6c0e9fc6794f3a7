#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& enginePhysicsModule(); // casts, colliders, terrains

} // namespace Bindings
