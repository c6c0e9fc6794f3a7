#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& effectsMotionModule(); // effects that a motor carries

} // namespace Bindings
