#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& servicesModule(); // the publisher's facades

} // namespace Bindings
