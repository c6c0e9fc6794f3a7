#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& worldDramaModule(); // cut-scenes and their events

} // namespace Bindings
