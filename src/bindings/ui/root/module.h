#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& uiRootModule(); // the root of all screens, lists, and the windows' helpers

} // namespace Bindings
