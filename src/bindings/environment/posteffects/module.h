#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& postEffectsModule(); // bloom and colour correction

} // namespace Bindings
