/*
 * Fills the scripts' GameUtil table and holds the argument checks that its functions share.
 * Register fetches or makes the table, then sets each function of each family in it by name, so a
 * later entry replaces an earlier one of the same name.
 */
#include "gameutil/GameUtil.h"

#include "host/lua/BaseFunctions.h"
#include "host/lua/ByHand.h"

#include <fmt/format.h>

namespace GameUtil {

namespace {

// Stands in the table because scripts expect each of its names. It has never done anything but fail.
int AvoidStripping(lua_State*) { throw ArgumentNullException("enumType"); }

// Expects the table on top of the stack; the pushed function moves it to -2.
void set(lua_State* L, const Function& function) {
    lua_pushcfunction(L, function.call);
    lua_setfield(L, -2, function.name);
}

} // namespace

std::string_view testedText(lua_State* L, int index, std::string_view complaint) {
    if (!lua_isstring(L, index)) raiseBare(L, complaint);
    return LuaInterface::textAt(L, index);
}

std::string_view requiredBytes(lua_State* L, int index, std::string_view parameter) {
    return lua_isstring(L, index) ? LuaInterface::textAt(L, index) : throw ArgumentNullException(parameter);
}

Object& boundObject(lua_State* L, int index, const TypeInfo& type) {
    Object* const object = LuaInterface::LuaStatic::RawGetObj(lua_touserdata(L, index));
    if (!object) LuaInterface::raiseWithTraceback(L, "Lua traceback:");
    // boundArgument casts without a check of its own and relies on this test.
    if (object->type().is(type)) return *object;
    throw ArgumentException(fmt::format("{} expected, got {}", type.fullName, object->type().fullName));
}

void Register(lua_State* L) {
    const LuaInterface::StackGuard stack(L);
    lua_getglobal(L, "GameUtil");
    if (lua_isnil(L, -1)) {
        lua_newtable(L);
        // lua_setglobal pops one reference, and the other stays for set.
        lua_pushvalue(L, -1);
        lua_setglobal(L, "GameUtil");
    }
    for (const Family family : families())
        for (const Function& function : family) set(L, function);
    set(L, {"AvoidStripping", LuaInterface::LuaStatic::guarded<AvoidStripping>});
}

} // namespace GameUtil
