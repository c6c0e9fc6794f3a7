/*
 * Checks the input layer that puts simulated touches behind the engine's real ones and passes keys
 * and mouse buttons through. Touches are set on both sides and read back as one list, in which a
 * simulated touch is numbered by its place. The simulated state lasts until StopGameCleaner clears
 * it.
 */
#include "host/input/InputEx.h"
#include "bindings/engine/module.h"
#include "bindings/host/input/module.h"
#include "host/StopGameCleaner.h"
#include "tests/support/Keyboard.h"
#include "tests/support/LuaTest.h"
#include "tests/support/Pairs.h"

using namespace OmbraEngine;

namespace {

using InputExTest = LuaTest<Bindings::engineModule, Bindings::hostInputModule>;

TEST_F(InputExTest, SimulatedTouchesFollowTheRealOnesUntilTheGameStops) {
    engine.input.setTouches({{.fingerId = 7, .type = TouchType::Stylus}});
    engine.Step(0);
    // Writes a touch as its finger id, s or r for simulated or real, and its type: the stylus with
    // finger 7 becomes "7r2". The finger controlled by the mouse comes first.
    const char* fingers =
        "local all = {} for i, t in ipairs(InputEx.get_touches()) do "
        "all[i] = t:get_fingerId() .. (t:get_isSimuTouch() and 's' or 'r') .. t:get_type() end "
        "return InputEx.get_MouseControlledTouchFingerId(), unpack(all)";
    // The same t is passed twice and then moved to (0, 0), yet GetTouch(2) still gives (3, 4): the
    // touches are copied when they are set. Their own id 5 gives way to -1001 and -1002. Indices
    // start at 0, so 3 is the first one out of range. The last row sets a touch again to give
    // ClearAll something to remove.
    check({
        {"t = SimuTouch.SimuTouch() t:set_fingerId(5) t:expand_set_position(3, 4) t:set_phase(3) "
         "InputEx.SetSimuTouches{t, t} t:expand_set_position(0, 0) "
         "InputEx.SetMouseControlledTouch(Input.GetTouch(0))",
         ""},
        {"InputEx.SetSimuTouches{t, Input.GetTouch(0)}", "bad argument", error},
        {"InputEx.SetMouseControlledTouch(InputEx.GetTouch(0))", "bad argument", error},
        {fingers, "7, 7r2, -1001s0, -1002s0"},
        {"return InputEx.GetTouch(2):get_phase(), InputEx.GetTouch(2):expand_get_position()", "3, 3, 4"},
        {"return InputEx.get_touchCount(), InputEx.get_touchCountWithOutSimu(), Input.get_touchCount()",
         "3, 1, 1"},
        {"InputEx.GetTouch(3)", "no touch 3", error},
        {"InputEx.GetTouch(-1)", "no touch -1", error},
        {"InputEx.SetSimuTouches(nil) return InputEx.get_touchCount()", "1"},
        {"InputEx.SetSimuTouches{t}", ""},
    });
    StopGameCleaner::ClearAll();
    check({{fingers, "-1, 7r2"}});
}

TEST_F(InputExTest, AllElseIsTheEngines) {
    EXPECT_EQ(run(eachPair(InputEx::Type, "InputEx")), "");
    EXPECT_EQ(run(eachPair(SimuTouch::Type, "SimuTouch.SimuTouch()")), "");
    // GetKeyDown_2 takes the key as a number, and 97 is the same key as 'a'.
    const char* keys = "local I = InputEx return I.GetKey('a'), I.GetKeyDown_2(97), I.GetKeyUp('a'), "
                       "I.GetMouseButton(2), I.GetMouseButtonDown(2), I.GetMouseButtonUp(2), I.get_anyKey(), "
                       "I.get_anyKeyDown()";
    engine.input.pressKey(KeyCode::A);
    engine.input.pressMouseButton(2);
    Keyboard::playFrame();
    check({{keys, "true, true, false, true, true, false, true, true"}});
    // Nothing new happens in this frame: the key and the button are still held, but their Down
    // answers last just one frame.
    Keyboard::playFrame();
    check({{keys, "true, false, false, true, false, false, true, false"}});
    engine.input.releaseKey(KeyCode::A);
    engine.input.releaseMouseButton(2);
    Keyboard::playFrame();
    check({{keys, "false, false, true, false, false, true, false, false"}});
}

} // namespace
