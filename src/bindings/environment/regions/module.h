#pragma once

#include "host/lua/Module.h"

namespace Bindings {

// The borders of areas on the ground.
const LuaInterface::Module& environmentRegionsModule();

} // namespace Bindings
