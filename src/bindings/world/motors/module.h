#pragma once

#include "host/lua/Module.h"

namespace Bindings {

// What carries an effect through the air.
const LuaInterface::Module& worldMotorsModule();

} // namespace Bindings
