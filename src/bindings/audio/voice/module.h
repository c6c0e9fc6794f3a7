#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& audioVoiceModule(); // voice rooms and messages

} // namespace Bindings
