#pragma once

#include "host/lua/Module.h"

namespace Bindings {

// What moves and turns a character.
const LuaInterface::Module& worldBehavioursModule();

} // namespace Bindings
