#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& hostInputModule(); // the host's door to the input, and its touches

} // namespace Bindings
