#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& effectsMaterialsModule(); // clips that tint a model

} // namespace Bindings
