#pragma once

#include "bindings/host/module.h"
#include "engine/Engine.h"
#include "host/lua/HostObjects.h"
#include "host/lua/LuaHost.h"
#include "host/lua/LuaState.h"
#include "tests/support/scripts.h"

#include <gtest/gtest.h>

#include <algorithm>

// Runs chunks in the scripts' state, and keeps what the log says.
class ScriptTest : public testing::Test {
protected:
    ScriptTest() {
        heard = OmbraEngine::Log::received().add([this](const auto& entry) { log.push_back(entry.text); });
    }
    ~ScriptTest() override { OmbraEngine::Log::received().remove(heard); }

    // Runs a chunk and gives what it returns, as texts with commas between them; or its error.
    std::string run(std::string_view chunk) {
        lua_State* L = LuaInterface::wLua::L->L();
        const LuaInterface::StackGuard stack(L);
        const int top = lua_gettop(L);
        if (luaL_loadbuffer(L, chunk.data(), chunk.size(), "=test") || lua_pcall(L, 0, LUA_MULTRET, 0))
            return std::string(LuaInterface::textAt(L, -1));
        std::string result;
        for (int i = top + 1, last = lua_gettop(L); i <= last; ++i) {
            lua_getglobal(L, "tostring");
            lua_pushvalue(L, i);
            lua_call(L, 1, 1);
            result += LuaInterface::textAt(L, -1);
            if (i < last) result += ", ";
            lua_pop(L, 1);
        }
        return result;
    }

    // A table of chunks and what each gives: the whole result, or of an error a part.
    struct Case {
        const char* chunk;
        const char* expected;
        bool isError = false;
    };
    static constexpr bool error = true;
    void check(std::initializer_list<Case> cases) {
        for (const Case& c : cases) {
            const std::string result = run(c.chunk);
            if (c.isError)
                EXPECT_NE(result.find(c.expected), result.npos) << c.chunk << "\n gives " << result;
            else
                EXPECT_EQ(result, c.expected) << c.chunk;
        }
    }

    // Makes an object of the test a global of the scripts.
    void give(const char* name, Object* object) {
        lua_State* L = LuaInterface::wLua::L->L();
        LuaInterface::LuaStatic::AddSceneNode2Lua(L, object);
        lua_setglobal(L, name);
    }

    bool logged(std::string_view fragment) const {
        return std::any_of(log.begin(), log.end(),
                           [&](const std::string& line) { return line.find(fragment) != line.npos; });
    }

    std::vector<std::string> log;

private:
    Signal<const OmbraEngine::LogEntry&>::Id heard;
};

// An engine, and a state with the host's module and these: LuaTest<Bindings::engineModule>.
template <const LuaInterface::Module& (*... modules)()> class LuaTest : public ScriptTest {
protected:
    LuaTest() { openLua(); }
    ~LuaTest() override { LuaInterface::closeLua(); }

    void openLua() {
        LuaInterface::openLua(std::array{&Bindings::hostModule(), &modules()...});
        EXPECT_EQ(run(vectorScript), "");
    }

    OmbraEngine::Engine engine;
};
