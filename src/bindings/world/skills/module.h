#pragma once

#include "host/lua/Module.h"

namespace Bindings {

// The skill tables and their records.
const LuaInterface::Module& worldSkillsModule();

} // namespace Bindings
