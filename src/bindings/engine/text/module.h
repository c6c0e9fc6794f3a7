#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& engineTextModule(); // fonts, and texts in the scene

} // namespace Bindings
