#pragma once

#include "host/lua/Module.h"

namespace Bindings {

// Characters, the sender of their moves, and what stands on their models.
const LuaInterface::Module& worldObjectsModule();

} // namespace Bindings
