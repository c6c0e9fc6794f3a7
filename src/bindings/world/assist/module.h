#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& worldAssistModule(); // small components of models and panels

} // namespace Bindings
