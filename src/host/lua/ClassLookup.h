#pragma once

#include "host/lua/Module.h"

#include <span>

// Where scripts find the members of a class. `obj:Method()`, `obj:get_x()`, `obj.x` and `obj.x = v` all work,
// and on the class itself `SomeClass.Function()`, `SomeClass.x` and `SomeClass.x = v`. An unknown name reads
// as nil, since scripts probe for it; assigning one is an error.
namespace LuaInterface::LuaStatic {

// Defines cs_index, cs_newindex, csmt_index and csmt_newindex, which make a class's lookups. Before any
// class.
void registerClassLookup(lua_State* L);

// Makes the Lua side of all their classes: their tables, metatables, modules and globals.
void registerClasses(lua_State* L, std::span<const Module* const> modules);

// Among the classes registered last; null when there is none.
const ClassTable* tableOf(const TypeInfo& type);
TypeInfo* typeNamed(std::string_view fullName); // also one without a table, if a member takes or gives it

} // namespace LuaInterface::LuaStatic
