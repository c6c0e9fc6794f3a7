#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& filesModule(); // shipped files, package variants, and the jobs on files

} // namespace Bindings
