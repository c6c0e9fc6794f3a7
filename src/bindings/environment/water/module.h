#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& environmentWaterModule(); // the switches of clear water

} // namespace Bindings
