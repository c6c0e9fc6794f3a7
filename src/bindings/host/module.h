#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& hostModule(); // the root of all classes, and the tools of the host; always there

} // namespace Bindings
