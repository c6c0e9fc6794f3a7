#pragma once

#include "host/lua/Class.h"

// The tables of the game's own classes.
namespace Bindings {

LuaInterface::ClassTable octets();
LuaInterface::ClassTable octetsStream();
LuaInterface::ClassTable byteArray();
LuaInterface::ClassTable binaryReader();
LuaInterface::ClassTable binaryWriter();
LuaInterface::ClassTable gameSession();

LuaInterface::ClassTable luaStringToTypeMapper();
LuaInterface::ClassTable luaCodeSampler();
LuaInterface::ClassTable luaQProfiler();
LuaInterface::ClassTable luaEvent();

LuaInterface::ClassTable reflectionUtils();
LuaInterface::ClassTable luaMethodInfo();
LuaInterface::ClassTable luaConstructorInfo();
LuaInterface::ClassTable luaValueInfo();
LuaInterface::ClassTable luaUInt64();
LuaInterface::ClassTable list();
LuaInterface::ClassTable dictionary();

} // namespace Bindings
