#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& environmentMapModule(); // a map's presets, lightmaps and culling

} // namespace Bindings
