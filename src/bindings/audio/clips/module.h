#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& audioClipsModule(); // the cache of short clips, and its players

} // namespace Bindings
