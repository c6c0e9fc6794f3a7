#include "gameutil/GameUtil.h"

namespace GameUtil {

void Register(lua_State* L) {
    const LuaInterface::StackGuard stack(L);
    lua_getglobal(L, "GameUtil");
    if (lua_isnil(L, -1)) {
        lua_newtable(L);
        lua_pushvalue(L, -1);
        lua_setglobal(L, "GameUtil");
    }
    for (const auto& family : {gameDataFunctions()})
        for (const Function& function : family) {
            lua_pushcfunction(L, function.call);
            lua_setfield(L, -2, function.name);
        }
}

} // namespace GameUtil
