#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module&
engineGraphicsModule(); // what is drawn with: textures, sprites, materials, meshes

} // namespace Bindings
