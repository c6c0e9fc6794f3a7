#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& uiGraphicsModule(); // images, masks, sprite lists, videos, and what a finger hits

} // namespace Bindings
