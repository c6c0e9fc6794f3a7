#pragma once

#include "host/lua/ClassTable.h"
#include "host/lua/LuaEnum.h"

namespace LuaInterface {

// What one folder of bindings/ gives the scripts. It must last as long as the process: types are known by the
// addresses of their tables.
struct Module {
    std::vector<ClassTable> classes;
    std::vector<EnumTable> enums;
    std::vector<TypeInfo*> storedOnly; // what bundles can hold, and has no table
};

} // namespace LuaInterface
