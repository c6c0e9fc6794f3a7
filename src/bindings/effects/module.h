#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& effectsModule(); // the pool, its players, and what templates carry

} // namespace Bindings
