#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& uiControlsModule(); // what the player presses, drags and chooses from

} // namespace Bindings
