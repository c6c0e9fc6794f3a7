#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& engineAudioModule(); // sources, clips, the listener

} // namespace Bindings
