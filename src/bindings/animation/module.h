#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& animationModule(); // the light animator, and what sits beside an Animator

} // namespace Bindings
