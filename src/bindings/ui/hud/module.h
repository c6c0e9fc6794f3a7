#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& uiHudModule(); // texts and plates over heads

} // namespace Bindings
