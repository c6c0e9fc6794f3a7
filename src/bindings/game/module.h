#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& gameModule(); // the running game, and the kinds of its objects

} // namespace Bindings
