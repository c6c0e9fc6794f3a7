#include "gameutil/GameUtil.h"

#include "host/lua/BaseFunctions.h"

namespace GameUtil {

namespace {

// Stands in the table because scripts expect each of its names. It has never done anything but fail.
int AvoidStripping(lua_State*) { throw ArgumentNullException("enumType"); }

void set(lua_State* L, const Function& function) {
    lua_pushcfunction(L, function.call);
    lua_setfield(L, -2, function.name);
}

} // namespace

void Register(lua_State* L) {
    const LuaInterface::StackGuard stack(L);
    lua_getglobal(L, "GameUtil");
    if (lua_isnil(L, -1)) {
        lua_newtable(L);
        lua_pushvalue(L, -1);
        lua_setglobal(L, "GameUtil");
    }
    for (const Family family : families())
        for (const Function& function : family) set(L, function);
    set(L, {"AvoidStripping", LuaInterface::LuaStatic::guarded<AvoidStripping>});
}

} // namespace GameUtil
