#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& worldTweenModule(); // things that glide

} // namespace Bindings
