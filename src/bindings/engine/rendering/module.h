#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& engineRenderingModule(); // what draws: renderers, cameras, lights

} // namespace Bindings
