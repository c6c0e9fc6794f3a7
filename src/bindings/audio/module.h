#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& audioModule(); // sounds from banks

} // namespace Bindings
