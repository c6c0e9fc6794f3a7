#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& environmentPostEffectsModule(); // bloom and colour correction

} // namespace Bindings
