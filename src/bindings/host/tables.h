#pragma once

#include "host/lua/Class.h"

// The host's own classes: the types of all objects, what scripts reach by reflection, and their tools.
namespace Bindings {

using LuaInterface::ClassTable;

ClassTable systemObject();
ClassTable systemType();
ClassTable systemArray();
ClassTable waitHandle();
ClassTable timeSpan();
ClassTable directory();

ClassTable reflectionUtils();
ClassTable luaMethodInfo();
ClassTable luaConstructorInfo();
ClassTable luaValueInfo();
ClassTable list();
ClassTable dictionary();
ClassTable luaUInt64();

ClassTable luaStringToTypeMapper();
ClassTable luaCodeSampler();
ClassTable luaQProfiler();
ClassTable luaEvent();

} // namespace Bindings
