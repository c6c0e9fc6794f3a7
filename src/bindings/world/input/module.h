#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& worldInputModule(); // gestures in the world, and simulated fingers

} // namespace Bindings
