#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& inputModule(); // the host's door to the input, and its touches

} // namespace Bindings
