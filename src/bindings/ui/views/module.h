#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& uiViewsModule(); // models in windows, and photos

} // namespace Bindings
