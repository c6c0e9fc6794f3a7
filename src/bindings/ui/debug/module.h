#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& uiDebugModule(); // the debug GUI, and tools for pictures

} // namespace Bindings
