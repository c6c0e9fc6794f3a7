#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& servicesStorageModule(); // the object store

} // namespace Bindings
