#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& engineModule(); // nodes, components, scenes, and the services of the engine

} // namespace Bindings
