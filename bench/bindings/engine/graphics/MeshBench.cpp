/*
 * Times how a Lua table of 10,000 vertices gets into C++: through a plain reading loop, through a
 * method of the mesh and through its property. The three differ only in the piece of Lua source
 * that setVertices puts into the function it times.
 */
#include "bindings/engine/graphics/module.h"
#include "bindings/engine/module.h"
#include "bindings/host/module.h"
#include "engine/Engine.h"
#include "host/lua/LuaHost.h"
#include "host/lua/LuaState.h"

#include <benchmark/benchmark.h>

using namespace LuaInterface;

namespace {

constexpr int vertexCount = 10000;

// The yardstick: the same table, read into memory that is there already.
int readByHand(lua_State* L) {
    static OmbraEngine::Vector3 vertices[vertexCount];
    for (int i = 0; i < vertexCount; ++i) {
        lua_rawgeti(L, 1, i + 1);
        lua_getfield(L, -1, "x");
        // Each value pushed moves the table one place down, hence -2 here and -3 for z.
        lua_getfield(L, -2, "y");
        lua_getfield(L, -3, "z");
        const auto number = [L](int index) { return static_cast<float>(lua_tonumber(L, index)); };
        vertices[i] = {number(-3), number(-2), number(-1)};
        // Removes the three numbers and the vertex's table; otherwise the Lua stack would grow
        // with every vertex.
        lua_pop(L, 4);
    }
    benchmark::DoNotOptimize(vertices);
    return 0;
}

void setVertices(benchmark::State& state, const char* call) {
    OmbraEngine::Engine engine;
    openLua(
        std::array{&Bindings::hostModule(), &Bindings::engineModule(), &Bindings::engineGraphicsModule()});
    lua_State* L = wLua::L->L();
    lua_register(L, "readByHand", readByHand);
    const std::string chunk =
        "local mesh, vertices = Mesh.Mesh(), {} for i = 1, " + std::to_string(vertexCount) +
        " do vertices[i] = {x = i, y = 1, z = 2} end return function() " + call + " end";
    if (luaL_dostring(L, chunk.c_str())) std::abort();
    for (auto _ : state) {
        // The call consumes the function, so a copy is pushed and the original stays for the next
        // iteration.
        lua_pushvalue(L, -1);
        if (!wLua::L->Call(0)) state.SkipWithError("the call failed");
    }
    state.SetItemsProcessed(state.iterations() * vertexCount);
    closeLua();
}

BENCHMARK_CAPTURE(setVertices, byHand, "readByHand(vertices)");
BENCHMARK_CAPTURE(setVertices, noAlloc, "mesh:SetVerticesNoAlloc(vertices)");
BENCHMARK_CAPTURE(setVertices, property, "mesh.vertices = vertices");

} // namespace
