#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& engineAnimationModule(); // clips, Animation, Animator and its controllers

} // namespace Bindings
