#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& assetsModule(); // how the resource manager is set, and what it holds

} // namespace Bindings
