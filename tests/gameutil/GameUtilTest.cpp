/*
 * Checks that GameUtil can be registered again in the same Lua state and that no two of its
 * functions share a name.
 */
#include "gameutil/GameUtil.h"
#include "tests/support/LuaTest.h"

#include <set>

using LuaInterface::wLua;

namespace {

using GameUtilTest = LuaTest<>;

TEST_F(GameUtilTest, ASecondRegistrationRestoresWhatScriptsReplaced) {
    GameUtil::Register(wLua::L->L());
    // This removes a built-in function and adds a field; the second registration must restore the
    // one and keep the other.
    run("before = GameUtil GameUtil.AvoidStripping, GameUtil.own = nil, 1");
    GameUtil::Register(wLua::L->L());
    check({
        {"return GameUtil == before, GameUtil.own", "true, 1"},
        {"GameUtil.AvoidStripping()", "ArgumentNullException: enumType\nstack traceback:", error},
    });
    EXPECT_EQ(lua_gettop(wLua::L->L()), 0);
}

TEST_F(GameUtilTest, NoFunctionHidesAnother) {
    std::set<std::string_view> names;
    for (const GameUtil::Family family : GameUtil::families())
        for (const GameUtil::Function& function : family)
            EXPECT_TRUE(names.insert(function.name).second) << function.name;
}

} // namespace
