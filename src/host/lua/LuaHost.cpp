/*
 * Opens and closes the one Lua state that the host reaches through wLua::L. Closing goes in
 * stages: what the host keeps of the scripts is let go first, then the state closes, and the maps
 * that its collector hooks use are cleared last.
 */
#include "host/lua/LuaHost.h"

#include "host/lua/ClassLookup.h"
#include "host/lua/HostObjects.h"
#include "host/lua/LuaOmbraEventHandler.h"
#include "host/lua/LuaState.h"
#include "host/lua/LuaStringToTypeMapper.h"
#include "host/lua/StuckScript.h"

namespace LuaInterface {

void openLua(std::span<const Module* const> modules) {
    // Set before anything else, as host code such as LuaRegistryRef finds the state through this
    // pointer. An earlier state must have been closed, since its pointer is overwritten.
    wLua::L = new LuaState;
    lua_State* L = wLua::L->L();
    LuaStatic::MakeObjectReferenceTable(L);
    LuaStatic::registerClasses(L, modules);
    for (const Module* module : modules) LuaEnum::Register(L, module->enums);
    StuckScript::watch(L);
}

void closeLua() {
    if (!wLua::L) return;
    ThreadJobForLua::ClearRequest();
    LuaOmbraEventHandler::ClearAllInstance();
    StuckScript::forget();
    wLua::L->Close(); // runs the collector hooks, which still need the object map
    LuaStringToTypeMapper::Clear();
    LuaStatic::Clear();
    // The pointer is null before the destructor runs, so references that are dropped from then on
    // see no state. A second closeLua returns at once.
    delete std::exchange(wLua::L, nullptr);
}

} // namespace LuaInterface
