#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& environmentGrassModule(); // what bends the grass

} // namespace Bindings
