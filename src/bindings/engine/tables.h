/*
 * Declares builder functions that each return one class table by value, so that a module can list
 * the tables without seeing how they are made.
 */
#pragma once

#include "host/lua/Class.h"

namespace Bindings {

using LuaInterface::ClassTable;

ClassTable engineObject();
ClassTable component();
ClassTable behaviour();
ClassTable scriptBehaviour();
ClassTable luaOmbraEventHandler();
ClassTable sceneNode();
ClassTable transform();
ClassTable scene();
ClassTable sceneManager();

ClassTable textAsset();
ClassTable resources();
ClassTable sortingLayer();
ClassTable staticBatchingUtility();
ClassTable time();
ClassTable systemInfo();

} // namespace Bindings
