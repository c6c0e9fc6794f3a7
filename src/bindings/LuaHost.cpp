#include "bindings/LuaHost.h"

#include "bindings/engine/tables.h"
#include "bindings/fixtures/tables.h"
#include "bindings/game/tables.h"
#include "bindings/host/tables.h"
#include "gameutil/GameUtil.h"
#include "host/lua/LuaOmbraEventHandler.h"
#include "host/lua/LuaState.h"
#include "host/lua/LuaStringToTypeMapper.h"
#include "host/lua/StuckScript.h"

namespace Bindings {

using LuaInterface::LuaState;
using LuaInterface::wLua;
namespace LuaStatic = LuaInterface::LuaStatic;

const std::vector<ClassTable>& allClasses() {
    static const std::vector<ClassTable> classes{
        // to try the bridge with
        testClass(),
        testCtorStruct(),
        testCtorClass(),
        testNestedStruct(),
        testNestedClass(),
        myComponent(),
        testReflection(),
        testReflectionStruct(),
        testReflectionClass(),
        testReflection(), // once more, which takes its short name away
        // the host
        luaStringToTypeMapper(),
        luaCodeSampler(),
        luaQProfiler(),
        luaEvent(),
        reflectionUtils(),
        luaMethodInfo(),
        luaConstructorInfo(),
        luaValueInfo(),
        list(),
        dictionary(),
        luaUInt64(),
        systemObject(),
        systemType(),
        systemArray(),
        waitHandle(),
        timeSpan(),
        directory(),
        // the game
        octets(),
        octetsStream(),
        byteArray(),
        binaryReader(),
        binaryWriter(),
        gameSession(),
        // the engine
        engineObject(),
        component(),
        behaviour(),
        scriptBehaviour(),
        luaOmbraEventHandler(),
        sceneNode(),
        transform(),
        scene(),
        sceneManager(),
        textAsset(),
        resources(),
        sortingLayer(),
        staticBatchingUtility(),
        time(),
        systemInfo(),
    };
    return classes;
}

void openLua() {
    wLua::L = new LuaState;
    lua_State* L = wLua::L->L();
    LuaStatic::MakeObjectReferenceTable(L);
    LuaStatic::registerClasses(L, allClasses());
    LuaInterface::LuaEnum::Register(L, allEnums());
    GameUtil::Register(L);
    LuaInterface::StuckScript::watch(L);
}

void closeLua() {
    if (!wLua::L) return;
    ThreadJobForLua::ClearRequest();
    LuaOmbraEventHandler::ClearAllInstance();
    LuaInterface::StuckScript::forget();
    wLua::L->Close(); // runs the collector hooks, which still need the object map
    LuaStringToTypeMapper::Clear();
    LuaStatic::Clear();
    delete std::exchange(wLua::L, nullptr);
}

} // namespace Bindings
