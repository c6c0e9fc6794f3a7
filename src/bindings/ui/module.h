#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& uiModule(); // the base of the widgets, the event system, its records and triggers

} // namespace Bindings
