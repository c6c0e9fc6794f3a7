/*
 * Exposes two small component types to Lua and checks how values, missing objects, destroyed
 * objects and callbacks cross the border. The module built here is handed to the base fixture as a
 * template argument, and the scripts then reach its functions through the global Lamp. A callback
 * from a script stays in a variable of this file, so that tests can call it later or drop it.
 */
#include "engine/SceneNode.h"
#include "host/log/KZDebug.h"
#include "host/lua/Callback.h"
#include "host/lua/Class.h"
#include "tests/support/LuaTest.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace {

struct Lamp : Component {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    float range = 2;
    char16_t letter = u'x';
    IntPtr handle{this};
};
// constinit demands that this is initialised at compile time, so it is ready before any code that
// runs at start-up.
constinit TypeInfo Lamp::Type{describe<Lamp, Component>("Test.Lamp")};

struct Shade : Component {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    float width = 3;
};
constinit TypeInfo Shade::Type{describe<Shade, Component>("Test.Shade")};

// Outlives the single test, so the fixture has to release it while its base class is still intact.
LuaRegistryRef kept;

Lamp* newLamp(std::string name) { return SceneNode::Create(name)->AddComponent<Lamp>(); }
void fit(Lamp&, Shade&) {}
// Checked reports nil as a bad argument, with its position and the function's name. The plain
// references of fit name the missing type instead.
float rangeOf(Checked<Lamp> lamp) { return lamp->range; }
AnyValue echo(AnyValue value) { return value; }
void keep(LuaRegistryRef callback) { kept = std::move(callback); }
int nothing(lua_State*) { return 0; }

// Built on the first call and then kept, so every test shares one module. Lamp is described as an
// engine class and Shade as a plain one, which decides how their fields behave after destruction.
const Module& lampModule() {
    static const Module module{{EngineClass<Lamp>()
                                    .factory<&newLamp>()
                                    .field<&Lamp::range>("range")
                                    .field<&Lamp::letter>("letter")
                                    .field<&Lamp::handle>("handle")
                                    .raw<&nothing>("Nothing")
                                    .function<&fit>("Fit")
                                    .function<&rangeOf>("RangeOf")
                                    .function<&echo>("Echo")
                                    .function<&keep>("Keep"),
                                Class<Shade>().field<&Shade::width>("width")}};
    return module;
}

class TableTest : public LuaTest<lampModule> {
protected:
    TableTest() { run("R = ReflectionUtils lamp = R.NewInstance('Lamp', 'desk')"); }
    ~TableTest() override { kept.Unref(); }
};

TEST_F(TableTest, CharactersAndPointersAreBoxedUnlessTheyAreAnyValue) {
    // A field of a character or pointer type arrives as a boxed object, and a bare number is
    // refused in return. Passed as AnyValue, the same 'x' becomes the number 120 and the pointer a
    // light userdata, which comes back equal. Setting by reflection does convert: 65 becomes 'A'.
    check({
        {"return type(lamp.letter), lamp.letter:ToString(), lamp.handle:GetType().FullName",
         "userdata, x, System.IntPtr"},
        {"lamp.letter = 65", "userdata expected, got number", error},
        {"return Lamp.Echo(lamp.letter), getmetatable(Lamp.Echo(lamp.handle))", "120, nil"},
        {"local light = Lamp.Echo(lamp.handle) return Lamp.Echo(light) == light", "true"},
        {"R.GetValueInfo('Lamp', 'letter'):SetValue(lamp, 65) return lamp.letter:ToString()", "A"},
    });
}

TEST_F(TableTest, MissingObjectsAreToldInTheOrderOfTheArguments) {
    check({
        {"Lamp.Fit(nil, nil)", "nil was given where a Test.Lamp is needed", error},
        {"Lamp.Fit(lamp, nil)", "nil was given where a Test.Shade is needed", error},
        {"Lamp.RangeOf(nil)", "bad argument #1 to 'RangeOf' (userdata expected, got nil)", error},
        {"return Lamp.RangeOf(lamp)", "2"},
    });
}

TEST_F(TableTest, OnlyTheEnginesOwnTypesRefuseTheFieldsOfWhatWasDestroyed) {
    SceneNode* node = SceneNode::Find("desk");
    // Handed to Lua before the node dies, because afterwards the scripts could not look it up.
    give("shade", node->AddComponent<Shade>());
    // Takes both components along. Lamp now refuses reads, writes and even the raw function, while
    // ToString and Equals still answer; the width of the Shade can still be read.
    EngineObject::DestroyImmediate(node);
    check({
        {"return lamp.range", "the Test.Lamp was destroyed", error},
        {"lamp.range = 1", "the Test.Lamp was destroyed", error},
        {"lamp:Nothing()", "the Test.Lamp was destroyed", error},
        {"return lamp:ToString(), lamp:Equals(nil), shade.width", "null, true, 3"},
    });
}

TEST_F(TableTest, ACallbackIsProtectedFromItsArgumentsOn) {
    run("Lamp.Keep(function(v, n) return v.y + n end)");
    // y is 2 and n is 5.
    EXPECT_EQ(askBack<int>(kept, Vector3{1, 2, 3}, 5), 7);
    // Passing a vector calls this constructor, so the error strikes while the arguments are being
    // pushed, before the callback itself begins. It must still be caught and logged, with the
    // stack left empty.
    run("_Vector3Ctor_ = function() error('no vectors') end");
    EXPECT_FALSE(callBack(kept, Vector3{}, 5));
    EXPECT_TRUE(logged("no vectors"));
    EXPECT_EQ(lua_gettop(wLua::L->L()), 0);
    EXPECT_FALSE(callBack(LuaRegistryRef()));
}

TEST_F(TableTest, ADroppedReferenceTellsWhereItWasMadeWhileTheSwitchIsOn) {
    run("Lamp.Keep(print)");
    debugSwitches.LuaRegistryRefTrace = true;
    // Storing the new reference drops the one made before the switch was on, and that one goes
    // silently.
    run("Lamp.Keep(print)");
    debugSwitches.LuaRegistryRefTrace = false;
    EXPECT_TRUE(log.empty());
    // The switch is off again, yet the drop is reported: what counts is whether it was on when the
    // reference was made, as that is when the traceback is taken.
    run("Lamp.Keep(nil)");
    EXPECT_TRUE(logged("lua registry ref released by gc: Traceback: "));
    EXPECT_TRUE(logged("Lua traceback:\nstack traceback:"));
}

} // namespace
