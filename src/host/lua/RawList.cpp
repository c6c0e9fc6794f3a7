#include "host/lua/RawList.h"

#include <fmt/format.h>

namespace LuaInterface {

int rawLength(lua_State* L, int index) {
    if (!lua_toboolean(L, index)) return 0;
    luaL_checktype(L, index, LUA_TTABLE);
    constexpr std::size_t most = 1 << 24; // a table with holes can claim any length
    const std::size_t length = lua_objlen(L, index);
    if (length > most) luaL_argerror(L, index, fmt::format("{} elements are too many", length).c_str());
    return static_cast<int>(length);
}

} // namespace LuaInterface
