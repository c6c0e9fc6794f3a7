#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& effectsMeshesModule(); // trails, lines and decals

} // namespace Bindings
