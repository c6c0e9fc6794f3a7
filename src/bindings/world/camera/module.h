#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module&
worldCameraModule(); // the game's camera, its rigs, and the paths that it flies along

} // namespace Bindings
