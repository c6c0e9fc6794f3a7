#pragma once

#include "host/lua/ClassLookup.h"
#include "host/lua/LuaEnum.h"

// The scripts' state with all that the host gives them.
namespace Bindings {

// Every class that scripts can use. A new one is a line in this list.
const std::vector<LuaInterface::ClassTable>& allClasses();
std::span<const LuaInterface::EnumTable> allEnums(); // and every enumeration

void openLua();  // makes the state wLua::L, ready to load scripts
void closeLua(); // and ends it: nothing that it bound or kept reaches a later one

} // namespace Bindings
