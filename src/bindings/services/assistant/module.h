#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& servicesAssistantModule(); // the desktop assistant

} // namespace Bindings
