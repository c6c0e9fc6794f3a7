/*
 * These tests run Lua chunks against the bound test classes and compare the returned values,
 * joined by commas, or the error text with what is expected. Most tests drive the bridge from
 * scripts. The ones about lifetime, a second state and events also work on the Lua stack from C++
 * and look at reference counts and the log. Rows given to one check share a Lua state and run in
 * order, so a global set by an earlier row or run is there for the later ones.
 */
#include "bindings/fixtures/MyComponent.h"
#include "bindings/fixtures/TestClass.h"
#include "engine/SceneNode.h"
#include "host/lua/LuaEvent.h"
#include "host/lua/LuaStringToTypeMapper.h"
#include "tests/support/LuaTest.h"

using namespace LuaInterface;
using TestNamespace::TestClass;

namespace {

// What a table refuses to compile: a property whose getter and setter differ in type.
float number(const TestClass&) { return 0; }
void setNumber(TestClass&, int) {}
// This is settled while compiling: the getter gives a float and the setter takes an int, so if the
// two ever counted as the same type, the build would stop here.
static_assert(!Wrapping::haveSameType<Wrapping::Own<&number>, Wrapping::Own<&setNumber>>);

using BridgeTest = LuaTest;
// Each kind of value is passed in and read back, mostly once as an object and once through an
// expand_ form, which takes and returns the components as plain numbers. In testExpand the first
// and last vectors add up: (1, 2, 3) and (0, 0, 1) give (1, 2, 4). A nil vector there matches 0,
// 0, 0 in the expanded call.
TEST_F(BridgeTest, EachKindOfValueCrossesBothWays) {
    run("t = TestClass.TestClass()");
    OmbraEngine::SceneNode::Create()->AddComponent<MyComponent>();
    // Rows marked error hold only a part of the message, which is why short pieces are enough.
    // Numbers are fitted to the target: 2^32 + 7 stored in number comes back as 7, the low 32
    // bits. Setting mQ from three components leaves the fourth 0. A v2(3, 4) passed through an
    // array list returns as Vector3(3, 4, 0).
    check({
        {"return TestClass.StaticEcho('a')", "TestClass.StaticEcho a"},
        {"return TestClass.StaticEcho(5)", "TestClass.StaticEcho 5"},
        {"return TestClass.StaticEcho(nil)", "TestClass.StaticEcho "},
        {"return TestClass.StaticEcho()", "string expected, got no value", error},
        {"return TestClass.StaticEcho({})", "string expected, got table", error},
        {"return t:RefParamEcho('x')", "TestClass.RefParamEcho x"},
        {"return t:OutParamInfo()", "TestClass.OutParamInfo"},
        {"t.NormalProperty = 'p' return t.NormalProperty, t:get_NormalProperty()", "p, p"},
        {"t.NormalProperty = nil return t.NormalProperty", "nil"},
        {"TestClass.StaticProperty = 's' return TestClass.StaticProperty, t.StaticProperty", "s, s"},
        {"t.StaticProperty = 'by object' return TestClass.StaticProperty", "by object"},
        {"return t:testExportReturnString(1, 'x', 2), t:testExportReturnString(1, 'x', 1)", "1x2, nil"},
        {"return t:testExportReturnString('one', 'x', 2)", "number expected, got string", error},

        {"return TestClass.testExpand(1, v3(1, 2, 3), 1.5, nil, 2, 3, v3(0, 0, 1))", "Vector3(1, 2, 4)"},
        {"return TestClass.expand_testExpand(1, 1, 2, 3, 1.5, 0, 0, 0, 2, 3, 0, 0, 1)", "1, 2, 4"},
        {"return t:testExpand_out(3, v3(1, 2, 3), 0, v3(), 0)",
         "Vector3(4, 8, 12), 6, Vector3(2, 4, 6), Vector3(3, 6, 9)"},
        {"return t:expand_testExpand_out(3, 1, 2, 3, 0, 0, 0, 0, 0)", "4, 8, 12, 6, 2, 4, 6, 3, 6, 9"},
        {"return t:ExtensionMethod1(v2(1, 2), 0, v2(), 0, 0)", "Vector2(4, 8), Vector2(2, 4), Vector2(3, 6)"},
        {"return t:expand_ExtensionMethod2(0, 1, 2, 3, 0, 0, 0, 0, 0, 0)", "4, 8, 12, 2, 4, 6, 3, 6, 9"},
        {"t.mR = rect(1, 2, 3, 4) return t.mR, t:expand_get_mR()", "Rect(1, 2, 3, 4), 1, 2, 3, 4"},
        {"t:set_mR(nil)", "attempt to index a nil value", error},
        {"t:expand_set_mQ(1, 2, 3) return t:expand_get_mQ()", "1, 2, 3, 0"},
        {"return t:expand_testQuaternion(1, 1, 2, 3, 4, 0, 0, 0, 0, 0, 5)", "3, 6, 9, 12, 6, 2, 4, 6, 8"},
        {"return t:testQuaternion(1, nil, 2, nil, 3)", "OmbraEngine.Quaternion expected, got nil", error},
        {"t:set_mQ(t)", "OmbraEngine.Quaternion expected, got TestNamespace.TestClass", error},

        {"return table.concat(TestClass.TestIntArray('', {1, 2, 3}, ''), ' ')", "1 2 3"},
        {"return #TestClass.TestIntArray('', nil, '')", "0"},
        {"return TestClass.TestIntArrayArray('', {{1}, {2, 3}}, '')[2][2]", "3"},
        {"return TestClass.TestIntArray('', {1, 'x'}, '')",
         wLua::L->IsJit() ? "number expected" : "bad argument #-1", error},
        {"return unpack(TestClass.TestArrayList('', {1, 'x', true, v2(3, 4), t}, ''), 1, 4)",
         "1, x, true, Vector3(3, 4, 0)"},
        {"return TestClass.TestArrayList('', {{}}, '')", "GetObj: table with no wlua special type", error},
        {"return TestClass.TestArrayList('', {print}, '')", "GetObj: has wrong value type: function", error},
        {"return TestClass.TestHashtable('', {a = 1, [2] = 'b'}, '')[2]", "b"},

        {"local n = TestNestedStruct.TestNestedStruct() n.number = 2^32 + 7 return n.number", "7"},
        {"return TestClass.NextCallFunc", "nil"},
        {"return t:ToDesc_2(5)", "TestNamespace.TestClass"},
        {"return MyComponent.componentName, MyComponent.get_componentID(), MyComponent.getLuaName()",
         "testComponent, testID, wLua"},
    });
}

// A receiver can be wrong in three ways, each with its own message: absent, a userdata foreign to
// the bridge, or an object of another bound class. Reading an unknown name gives nil, while
// assigning to it raises an error. A nested class is joined by a dot in package.loaded but by a
// plus sign in messages.
TEST_F(BridgeTest, ReceiversAreCheckedAndUnknownNamesToldApart) {
    run("t = TestClass.TestClass()");
    check({
        {"TestClass.Echo()", "userdata expected, got no value", error},
        {"TestClass.Echo(newproxy(true), 'x')", "TestNamespace.TestClass expected, got invalid userdata",
         error},
        {"TestClass.Echo(TestCtorClass.TestCtorClass(), 'x')",
         "TestNamespace.TestClass expected, got TestNamespace.TestCtorClass", error},
        {"return t.noSuchThing, TestClass.noSuchThing", "nil, nil"},
        {"t.noSuchThing = 1", "TestNamespace.TestClass has no property noSuchThing", error},
        {"TestClass.noSuchThing = 1", "TestNamespace.TestClass has no property noSuchThing", error},
        {"return package.loaded['TestNamespace.TestClass'] == TestClass, TestClass.name", "true, TestClass"},
        {"return package.loaded['TestNamespace.TestClass.TestNestedClass'].name", "TestNestedClass"},
        {"TestNestedClass.Echo(TestClass.TestClass())", "TestNamespace.TestClass+TestNestedClass expected",
         error},
    });
}

// Entries are compared as plain numbers, and two names may share one value, as Begin and Low do.
TEST_F(BridgeTest, EnumerationsAreGlobalTablesOfNumbers) {
    check({
        {"return LayerDef.Terrain, LayerDef.Invisible, BehaviorType.Invalid, EaseType.punch",
         "8, 31, -1, 28"},
        {"return TaskQueuePriority.Begin == TaskQueuePriority.Low, TaskQueuePriority.End", "true, 4"},
        {"return ScrollToChildAlign.Insight2, ToskelEventItem.toskelEnter, FxPlayFlags.EnemyEffect",
         "7, 10, 1"},
    });
}

// CatchCallFunc hands the script's error on to pcall, while CallFunc logs it and lets the caller
// go on. Level 0 in error('mine', 0) keeps Lua from adding a position, so the text is just mine.
// The row that sets debug to nil comes last because the global stays gone for the rest of this
// state.
TEST_F(BridgeTest, HostFailuresAreErrorsWithTextAndTraceback) {
    check({
        {"TestClass.Error()", "NullReferenceException: the object is null\nstack traceback:", error},
        {"return pcall(TestClass.CatchCallFunc, function() error('mine', 0) end)", "false, mine"},
        {"TestClass.CallFunc(function() error('logged') end) return 'went on'", "went on"},
        {"debug = nil TestClass.Error()", "NullReferenceException: the object is null", error},
    });
    // Here error was called without a level, so Lua put the chunk name and line in front.
    EXPECT_TRUE(logged("LuaError: test:1: logged"));
}

TEST_F(BridgeTest, OneUserdataStandsForAnObjectAsLongAsLuaHoldsIt) {
    lua_State* L = wLua::L->L();
    const Ref<TestClass> object = make<TestClass>();
    // AddSceneNode2Lua leaves one value on the stack and lua_setglobal takes it off, so the stack
    // is level after each push.
    const auto push = [&](const char* global) {
        LuaStatic::AddSceneNode2Lua(L, object.get());
        lua_setglobal(L, global);
    };
    push("a");
    push("b");
    // rawequal goes past any __eq, so true means one and the same userdata, not two that compare
    // equal.
    check({{"return rawequal(a, b)", "true"}});
    const int count = LuaStatic::GetObjCount();

    // The old userdata is gone but not collected yet; its hook must leave the new binding alone.
    check({{"a, b = nil collectgarbage('stop') collectgarbage() return 'ok'", "ok"}});
    push("a");
    EXPECT_NE(object->luaAddress, nullptr);
    // A second full collection runs while a holds the new userdata; the call after it shows that
    // the binding survived.
    check({{"collectgarbage() return a:Echo('still')", "TestClass.Echo still"}});
    // The count matches the one taken before the old userdata was dropped, so the object wasn't
    // entered twice.
    EXPECT_EQ(LuaStatic::GetObjCount(), count);

    // The global a still holds the userdata, yet the call through it must fail once the link is
    // cut.
    LuaStatic::RemoveObjRefByObject(object.get());
    check({{"a:Echo('x')", "TestNamespace.TestClass expected, got invalid userdata", error}});
    engine.Step(0);
    // The one reference left is the one held by the local object.
    EXPECT_EQ(object->references(), 1);
}

// Unlike objects, values have no identity in Lua: two reads of mQ give two boxes, so rawequal is
// false.
TEST_F(BridgeTest, ValuesAreBoxedAnewForEachPush) {
    check({
        {"local t = TestClass.TestClass() t:expand_set_mQ(1, 0, 0, 0) q, r = t.mQ, t.mQ return rawequal(q, "
         "r)",
         "false"},
        {"s = TestNestedStruct.TestNestedStruct() s:set_fNumber(0.5) return s.fNumber", "0.5"},
    });
}

// Both the object and the registry reference outlive the state they were used in. Closing must
// clear the object's luaAddress and the count, and the old reference must not reach into the new
// state's registry, where its slot could belong to something else.
TEST_F(BridgeTest, ASecondStateStartsCleanAndForgetsTheFirst) {
    lua_State* L = wLua::L->L();
    lua_pushinteger(L, 5);
    LuaRegistryRef kept = LuaRegistryRef::CreateRef(L);
    const Ref<TestClass> object = make<TestClass>();
    LuaStatic::AddSceneNode2Lua(L, object.get());
    lua_pop(L, 1);

    Bindings::closeLua();
    EXPECT_EQ(object->luaAddress, nullptr);
    EXPECT_EQ(LuaStatic::GetObjCount(), 0);
    Bindings::openLua();
    // The pointer has to be fetched again, since the old one belongs to the closed state.
    L = wLua::L->L();
    kept.PushValue(L);
    EXPECT_TRUE(lua_isnil(L, -1));
    EXPECT_TRUE(logged("try to pushValue when refValue is invalid"));
    lua_pop(L, 1);
    kept.Unref();
    EXPECT_TRUE(logged("try to dispose after LuaState changed"));
    check({{"return TestClass.StaticEcho('again')", "TestClass.StaticEcho again"}});
}

TEST_F(BridgeTest, AListenerMayAddAndRemoveListenersWhileAnEventIsFired) {
    lua_State* L = wLua::L->L();
    LuaEvent event;
    // The chunk is compiled but not run; CreateRef takes the resulting function off the stack, and
    // the returned number is what RemoveListener needs.
    const auto listen = [&](const char* chunk) {
        EXPECT_EQ(luaL_loadstring(L, chunk), 0);
        return event.AddListener(LuaRegistryRef::CreateRef(L));
    };
    // A lua_CFunction can't carry captures, so the function registered below reaches this variable
    // only because it is static.
    static std::function<void()> change;
    lua_register(L, "change", [](lua_State*) {
        change();
        return 0;
    });
    run("calls = ''");
    const int first = listen("calls = calls .. 'a' .. tostring(...) change()");
    const int second = listen("calls = calls .. 'b'");
    listen("error('c')");
    listen("calls = calls .. 'd'");
    change = [&] {
        event.RemoveListener(first);
        event.RemoveListener(second);
        listen("calls = calls .. 'new'");
    };
    lua_pushinteger(L, 1);
    event.Invoke(1);
    // The first listener appends a1 and then calls change, which removes it and b before b's turn.
    // The failing listener doesn't keep d from running, and the one just added waits for the next
    // firing.
    EXPECT_EQ(run("return calls"), "a1d");
    event.Invoke(0);
    // With a and b gone, the second firing adds d and then new to the a1d already there.
    EXPECT_EQ(run("return calls"), "a1ddnew");
    // Invoke has taken its argument off the stack, and the failed listener left no message behind.
    EXPECT_EQ(lua_gettop(L), 0);
    LuaRegistryRef::releaseDropped();
}

TEST_F(BridgeTest, TypesAreFoundByNamesThatOnlyOneHas) {
    // Addresses are compared: the short and the full name must lead to the same type object, not
    // to an equal one.
    EXPECT_EQ(&LuaStringToTypeMapper::RequireTypeByName("TestClass"), &TestClass::Type);
    EXPECT_EQ(&LuaStringToTypeMapper::RequireTypeByName("TestNamespace.TestClass"), &TestClass::Type);
    EXPECT_THROW(LuaStringToTypeMapper::RequireTypeByName("Nothing"), ArgumentException);
}

} // namespace
