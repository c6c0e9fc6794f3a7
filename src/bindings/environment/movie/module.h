/*
 * Declares the accessor through which the movie module is reached.
 */
#pragma once

#include "host/lua/Module.h"

namespace Bindings {

const LuaInterface::Module& environmentMovieModule();

} // namespace Bindings
