#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& renderingModule(); // what draws: renderers, cameras, lights

} // namespace Bindings
