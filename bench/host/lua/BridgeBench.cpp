/*
 * Times method calls and property reads from Lua on a bound C++ class, against the same done by
 * handwritten C functions. runLoop opens Lua with the Counter module, adds the handmade objects as
 * globals, compiles a function that repeats the given body 1000 times, and calls it once per
 * iteration.
 */
#include "engine/Engine.h"
#include "host/lua/Class.h"
#include "host/lua/LuaHost.h"
#include "host/lua/LuaState.h"

#include <benchmark/benchmark.h>

#include <cstring>

using namespace LuaInterface;

namespace {

class Counter : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    int value = 0;
    void Set(int v) { value = v; }
};
constinit TypeInfo Counter::Type{describe<Counter, Object>("Bench.Counter")};

// The yardstick: the same members by hand, over a userdata that holds a plain pointer.
int* valueByHand(lua_State* L) { return *static_cast<int**>(lua_touserdata(L, 1)); }

int setByHand(lua_State* L) {
    *valueByHand(L) = static_cast<int>(luaL_checkinteger(L, 2));
    return 0;
}

// Compares the name on each read; any other name returns no result, which Lua sees as nil.
int indexByHand(lua_State* L) {
    if (std::strcmp(luaL_checkstring(L, 2), "value") != 0) return 0;
    lua_pushinteger(L, *valueByHand(L));
    return 1;
}

// With an index function, __index calls it on each access; without one, __index is a table holding
// Set. The userdata keeps only the pointer, so the int must outlive its use from Lua.
void makeByHand(lua_State* L, int* value, const char* global, lua_CFunction index) {
    *static_cast<int**>(lua_newuserdata(L, sizeof(int*))) = value;
    lua_newtable(L);
    if (index) {
        lua_pushcfunction(L, index);
    } else {
        lua_newtable(L);
        lua_pushcfunction(L, setByHand);
        lua_setfield(L, -2, "Set");
    }
    lua_setfield(L, -2, "__index");
    lua_setmetatable(L, -2);
    lua_setglobal(L, global);
}

void runLoop(benchmark::State& state, const char* body) {
    static const Module module{
        {Class<Counter>().field<&Counter::value>("value").method<&Counter::Set>("Set").constructor()}};
    OmbraEngine::Engine engine;
    openLua(std::array{&module});
    LuaState& lua = *wLua::L;
    lua_State* L = lua.L();
    int value = 0;
    makeByHand(L, &value, "method", nullptr);
    makeByHand(L, &value, "property", indexByHand);

    // The objects become locals that the returned function captures, so the loop does not look up
    // globals. The body is pasted into the source and costs no call of its own.
    const std::string chunk =
        std::string("local method, property, bound = method, property, Counter.Counter()\n"
                    "return function() for i = 1, 1000 do ") +
        body + " end end";
    if (luaL_dostring(L, chunk.c_str())) std::abort();
    for (auto _ : state) {
        // A copy for each call, so that the compiled function stays on the stack for the next one.
        lua_pushvalue(L, -1);
        if (!lua.Call(0)) state.SkipWithError("the loop failed");
    }
    // One item is one pass of the Lua loop.
    state.SetItemsProcessed(state.iterations() * 1000);
    closeLua();
}

BENCHMARK_CAPTURE(runLoop, methodByHand, "method:Set(i)");
BENCHMARK_CAPTURE(runLoop, boundMethod, "bound:Set(i)");
BENCHMARK_CAPTURE(runLoop, propertyByHand, "local x = property.value");
BENCHMARK_CAPTURE(runLoop, boundProperty, "local x = bound.value");

} // namespace
