#pragma once

#include "host/lua/Module.h"

// What the whole host is made of, for those below that must know all of a kind.
namespace Lists {

std::span<const LuaInterface::Module* const> modules(); // one for each folder of bindings/
std::vector<TypeInfo*> storedClasses();                 // what bundles can hold

} // namespace Lists
