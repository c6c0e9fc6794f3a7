#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& uiTextModule(); // texts on a canvas, and the effects on them

} // namespace Bindings
