#pragma once

#include "bindings/LuaHost.h"
#include "engine/Engine.h"
#include "host/lua/LuaState.h"

#include <gtest/gtest.h>

#include <algorithm>

// The smallest vector and rectangle classes that the host can live with; a game's own can do more.
inline constexpr std::string_view vectorScript = R"(
local function class(kind, ...)
    local names, meta = {...}, {__wlua_sp_type = kind}
    meta.__eq = function(a, b)
        for _, n in ipairs(names) do if a[n] ~= b[n] then return false end end
        return true
    end
    meta.__tostring = function(v)
        local parts = {}
        for i, n in ipairs(names) do parts[i] = tostring(v[n]) end
        return kind .. '(' .. table.concat(parts, ', ') .. ')'
    end
    return function(...)
        local v = setmetatable({}, meta)
        for i, n in ipairs(names) do v[n] = select(i, ...) or 0 end
        return v
    end
end
_Vector2Ctor_ = class('Vector2', 'x', 'y')
_Vector3Ctor_ = class('Vector3', 'x', 'y', 'z')
_Vector4Ctor_ = class('Vector4', 'x', 'y', 'z', 'w')
_RectCtor_ = class('Rect', 'x', 'y', 'width', 'height')
v2, v3, v4, rect = _Vector2Ctor_, _Vector3Ctor_, _Vector4Ctor_, _RectCtor_
)";

// An engine and a state with everything that scripts can use.
class LuaTest : public testing::Test {
protected:
    LuaTest() {
        heard = OmbraEngine::Log::received().add([this](const auto& entry) { log.push_back(entry.text); });
        Bindings::openLua();
        EXPECT_EQ(run(vectorScript), "");
    }
    ~LuaTest() override {
        Bindings::closeLua();
        OmbraEngine::Log::received().remove(heard);
    }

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
    void check(std::initializer_list<Case> cases) {
        for (const Case& c : cases) {
            const std::string result = run(c.chunk);
            if (c.isError)
                EXPECT_NE(result.find(c.expected), result.npos) << c.chunk << "\n gives " << result;
            else
                EXPECT_EQ(result, c.expected) << c.chunk;
        }
    }

    bool logged(std::string_view fragment) const {
        return std::any_of(log.begin(), log.end(),
                           [&](const std::string& line) { return line.find(fragment) != line.npos; });
    }

    OmbraEngine::Engine engine;
    std::vector<std::string> log;

private:
    Signal<const OmbraEngine::LogEntry&>::Id heard;
};
