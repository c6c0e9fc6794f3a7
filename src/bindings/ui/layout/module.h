#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& uiLayoutModule(); // groups, fitters, and what follows the screen

} // namespace Bindings
