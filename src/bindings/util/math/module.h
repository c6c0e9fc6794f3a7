#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& utilMathModule(); // matrices, rotations, colours, boxes, rays and curves

} // namespace Bindings
