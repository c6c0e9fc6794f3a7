#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& updateVersionModule(); // the preview mode

} // namespace Bindings
