#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& engineUiModule(); // canvases, and the way from the screen into rectangles

} // namespace Bindings
