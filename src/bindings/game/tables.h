#pragma once

#include "host/lua/Class.h"

// What scripts say to the game server, and hear from it.
namespace Bindings {

using LuaInterface::ClassTable;

ClassTable octets();
ClassTable octetsStream();
ClassTable byteArray();
ClassTable binaryReader();
ClassTable binaryWriter();
ClassTable gameSession();

} // namespace Bindings
