/*
 * Loads scripts from a map in memory instead of the disk and checks what require, dofile, loadfile
 * and the print functions do with them. The fixture puts its own reader and base folder in place
 * and takes both away again, since they are shared by the whole process. A last test builds script
 * exceptions without any Lua.
 */
#include "host/lua/BaseFunctions.h"
#include "host/lua/LuaScriptException.h"
#include "tests/support/LuaTest.h"

#include <map>

namespace LuaStatic = LuaInterface::LuaStatic;

namespace {

// A game folder in memory. A just-in-time machine looks for the precompiled scripts beside the others.
class ScriptsTest : public LuaTest<> {
protected:
    ScriptsTest() {
        if (LuaInterface::wLua::L->IsJit()) folder += "/jit64";
        scripts = {{folder + "/Game/Greeting.lua", "return {text = 'hello', name = ...}"},
                   {folder + "/Broken.lua", "this is no Lua"},
                   {folder + "/Failing.lua", "\nerror('mine')"},
                   {"data/numbers.lua", "return 1, 2, 3"}};
        // An empty optional tells the loader that there is no such file. The reader captures this
        // fixture, so it must not outlive it.
        LuaStatic::setScriptReader([this](const std::string& path) {
            const auto found = scripts.find(path);
            return found == scripts.end() ? std::nullopt : std::optional(found->second);
        });
        LuaStatic::setBaseDir("Lua");
    }
    ~ScriptsTest() override {
        LuaStatic::setScriptReader({});
        LuaStatic::setBaseDir("");
    }

    std::string folder = "Lua";
    std::map<std::string, std::string> scripts;
};

TEST_F(ScriptsTest, ComeFromTheHostsFilesAlone) {
    // require turns dots into slashes below the base folder and hands the module name to the
    // script, which finds it in "...". dofile and loadfile take the path from the assets folder,
    // so data/ lies outside Lua. A file that cannot be read is an error for require and dofile,
    // but loadfile returns nil and the message. In the last row a just-in-time machine leads LUA
    // to Lua/jit64 despite the case; elsewhere the path is used as it stands and the map has no
    // such key.
    check({
        {"return require('Game.Greeting').text, require('Game.Greeting').name", "hello, Game.Greeting"},
        {"require 'Nothing'", "loader failed to read file with path: Lua/Nothing.lua", error},
        {"require 'Broken'", "Lua/Broken.lua:1: ", error},
        {"require 'Failing'", "Lua/Failing.lua:2: mine", error},
        {"return dofile('data/numbers.lua')", "1, 2, 3"},
        {"return (select('#', loadfile('data/numbers.lua')))", "1"},
        {"return loadfile('lua/Nothing.lua')",
         "nil, loadfileFromAssetsPath failed to read file with path: lua/Nothing.lua"},
        {"return loadfile()", "nil, loadfileFromAssetsPath failed to read file with path: "},
        {"return pcall(dofile)", "false, 1 param expected, got 0"},
        {"return type(dofile('LUA/Game/Greeting.lua'))",
         LuaInterface::wLua::L->IsJit() ? "table" : "failed to read", !LuaInterface::wLua::L->IsJit()},
    });
}

TEST_F(ScriptsTest, WriteIntoTheLog) {
    // The last print meets a __tostring that returns nothing: that is reported by itself, and the
    // value becomes an empty text before the tab.
    run("print('a', nil, 3) print() warn('careful') "
        "Debug.LogError(5) Debug.LogWarning('w') Debug.LogInfo('i') Debug.LogInfo({}) "
        "print(setmetatable({}, {__tostring = function() end}), 'b')");
    for (const char* line :
         {"LUA: a\tnil\t3", "LUA: careful\nstack traceback:", "LuaError: 5\nstack traceback:",
          "LuaWarning: w", "[info] i", "lua print return null", "LUA: \tb"})
        EXPECT_TRUE(logged(line)) << line;
}

TEST(LuaScriptException, SaysWhereAndWhetherTheHostFailed) {
    // The place goes in front of the message in both. An exception of the host gives its bare
    // message and sets the flag.
    const LuaInterface::LuaScriptException own("oops", "Lua/A.lua:3: "),
        wrapped(ArgumentException("a bad name"), "Lua/A.lua:4: ");
    EXPECT_STREQ(own.what(), "LuaInterface.LuaScriptException: Lua/A.lua:3: oops");
    EXPECT_STREQ(wrapped.what(), "LuaInterface.LuaScriptException: Lua/A.lua:4: a bad name");
    EXPECT_TRUE(!own.IsNetException && wrapped.IsNetException);
}

} // namespace
