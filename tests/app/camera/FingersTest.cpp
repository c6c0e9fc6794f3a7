/*
 * Checks how fingers, the mouse and simulated fingers become script callbacks and camera turns.
 * MeadowGame sets up a scene of ground, water, a character and a button, whose callbacks all write
 * into one record. Its Lua `gesture` feeds touches in at the start of each frame, while other
 * tests send touches or mouse input through the engine. The tests then compare the record, the
 * camera's orbit and the log. MouseTest runs the same meadow from another entry file, and
 * SimulatedFingerTest adds the widget that the Insert key brings up.
 */
#include "engine/KeyCode.h"
#include "host/input/InputAssistant.h"
#include "tests/app/camera/CameraGame.h"
#include "tests/support/Touch.h"
#include "world/camera/MainCamera.h"
#include "world/input/KZUIFingerSimulateManager.h"

using namespace OmbraEngine;

namespace {

// The button covers 60 to 140 both ways, so (120, 120) is on it and (200, 200) is not.
constexpr std::string_view windowText = R"(<bundle name="window"><asset class="SceneNode" name="Window">
  <component class="Canvas" renderMode="0"/><component class="GraphicRaycaster"/>
  <child name="button" layer="5">
    <component class="RectTransform" anchorMin="0 0" anchorMax="0 0" anchoredPosition="100 100" sizeDelta="80 80"/>
    <component class="Image"/><component class="Button"/>
  </child>
</asset></bundle>)";

// The camera looks straight down from 10 above the ground: 62 pixels from the centre are 1 unit there. A pond
// lies to the right, with a diver in its upper half; a button is at (100, 100).
constexpr std::string_view meadowScript = R"lua(
    box('Terrain', v3(0, -1, 0), v3(99, 2, 99))
    box('Water', v3(5, 0.5, 0), v3(4, 1, 8))
    diver = node(0, 0, 0)
    box('NPC', v3(5, 0.25, 2), v3(2, 0.5, 2)):SetParent(diver, true)
    character = {name = 'diver', SetDistToHost = function() end}
    function character:OnClickEx(kind) hear(self.name)(kind) end
    GameUtil.AddKZObjectComponent(character, diver, false)
    local button = window.transform:Find('button'):GetComponent('Button')
    button:AddOmbraEventListener(button.onClick, hear('button'))

    local water, terrain = 2^LayerDef.Water, 2^LayerDef.Terrain
    KZUtility.ClickRaycastMask, KZUtility.ClickGroundRaycastMask = -1, water + terrain
    KZUtility.SupportPlaneRaycastMask, KZUtility.SupportPlaneWaterRaycastMask = water + terrain, water
    OnTouchDown, OnDragScreen, OnMouseClickGround = hear('down'), hear('drag'), hear('mouse')
    OnClickGround, OnDblClkGround = hear('ground'), hear('twice')
    cam.minCameraPitch = -90
    function lookDown() cam:SetCameraParam(9, 90, -90) cam:LateTick(0) end
    lookDown()

    -- A frame up to each bar; in it each finger as the first letter of its phase, and its place.
    function gesture(frames)
        local nextFrame = (frames .. '|'):gmatch('([^|]*)|')
        function EarlyTickGame()
            local touches = {}
            for letter, x, y in (nextFrame() or ''):gmatch('(%u)(%d+),(%d+)') do
                local touch = SimuTouch.SimuTouch()
                touch.phase, touch.position = ('BMSEC'):find(letter) - 1, v2(tonumber(x), tonumber(y))
                touches[#touches + 1] = touch
            end
            InputEx.SetSimuTouches(touches)
        end
    end)lua";

// `lookDown` gives a distance of 9 to a point 1 above the hero, which makes the 10 above the
// ground. `gesture` sends an empty list once its frames have run out, so a finger that has neither
// E nor C is simply lost.
class MeadowGame : public CameraGame {
protected:
    explicit MeadowGame(bool withMouse = false) : CameraGame(withMouse) {
        // The window comes first, because the script looks up its button at once.
        bring("window", windowText);
        // A constructor cannot use ASSERT_EQ, which returns from the function.
        EXPECT_EQ(run(meadowScript), "");
        frame();
    }
};

using FingersTest = MeadowGame;

TEST_F(FingersTest, Gestures) {
    // A pixel turns the yaw by 0.2 degrees and the pitch by 0.1. In the first drag the 3 trembling
    // pixels are lost, so 47 pixels give 90 - 9.4 = 80.6, and 50 upwards give -85. A pinch moves
    // the camera by 0.0025 a pixel: from 100 to 300 apart is 0.5 nearer, and the last 6 pixels
    // leave no trace. The water's top is only 9 below the camera, so 312 pixels are 4.5 units
    // there instead of 5.
    const struct {
        const char *what, *frames, *calls, *orbit = "9 90 -90";
    } cases[]{
        {"a drag", "B600,300|M603,300|M650,300|S650,300|E650,350",
         "down 0, drag 0 false, drag 0 false, drag 0 true", "9 80.6 -85"},
        {"a swipe within one frame", "B600,300|E650,350", "down 0, drag 0 true", "9 80 -85"},
        {"a tap that trembles", "B637,360|M640,360|E640,360", "down 0, ground (0 0 0)"},
        {"an end that stays", "B640,360|E640,360|E640,360", "down 0, ground (0 0 0)"},
        {"three quick taps", "B640,360|E640,360|B640,360|E640,360|B640,360|E640,360",
         "down 0, ground (0 0 0), down 0, twice (0 0 0), down 0, twice (0 0 0)"},
        {"two slow taps", "B640,360|E640,360|||B640,360|E640,360",
         "down 0, ground (0 0 0), down 0, ground (0 0 0)"},
        {"two taps apart", "B640,360|E640,360|B640,422|E640,422",
         "down 0, ground (0 0 0), down 0, ground (0 0 0.99)"},
        {"a tap on water", "B952,360|E952,360", "down 0, ground (4.5 1 0)"},
        {"a tap on a character under water", "B952,485|E952,485", "down 0, diver 0"},
        {"a tap on a button", "B100,100|E100,100", "button "},
        {"from a button into the world", "B100,100|M300,300|M640,360|E640,360", ""},
        {"canceled on a button, then a tap", "B100,100|M200,200|C200,200|B640,360|E640,360",
         "down 0, ground (0 0 0)"},
        {"lost on a button, then a tap", "B100,100|M200,200||B640,360|E640,360", "down 0, ground (0 0 0)"},
        {"a canceled tap", "B640,360|C640,360", "down 0"},
        {"a canceled drag, and a finger whose beginning is missed",
         "B600,300|M650,300|C650,300|M900,300|E900,300", "down 0, drag 0 false, drag 0 false", "9 80 -90"},
        {"a drag beside a finger on a button",
         "B100,100 B600,300|S100,100 M650,300|M300,300 E650,300|E300,300",
         "down 0, drag 0 false, drag 0 true", "9 80 -90"},
        {"a pinch outwards, whose last finger does nothing",
         "B600,300 B700,300|M590,300 M710,300|M500,300 M800,300|M497,300 M803,300|M497,300 "
         "E803,300|M300,300|E300,300",
         "", "8.5 90 -90"},
        {"a pinch inwards", "B500,300|S500,300 B800,300|S500,300 M700,300|E500,300 E700,300", "down 0",
         "9.25 90 -90"},
        {"two fingers the same way", "B500,300 B600,300|M510,300 M700,300|E510,300 E700,300", ""},
        {"two fingers too far apart in time",
         "B500,300|S500,300|S500,300|S500,300|S500,300|S500,300|S500,300 B600,300|M400,300 M700,300|E400,300 "
         "E700,300",
         "down 0"},
    };
    for (const auto& [what, touches, calls, orbit] : cases) {
        ASSERT_EQ(run(std::string("lookDown() gesture('") + touches + "')"), "");
        // The longest gesture has 9 frames. At least 5 empty ones follow it, more than the 2 that
        // keep slow taps apart, so no case makes a double tap with the next.
        frames(14);
        EXPECT_EQ(run("return heard()"), calls) << what;
        EXPECT_EQ(run("return orbit()"), orbit) << what;
    }
    expectQuietLog();
}

TEST_F(FingersTest, ADragTurnsOnlyACameraThatWorkedWhenItBegan) {
    // The gesture is over after 4 of its 5 frames, so the last row shows that a camera switched on
    // again does not catch up on a drag it missed.
    play({{"gesture('B640,360|E640,360')", 3, "heard()", "down 0, ground (0 0 0)"},
          {"cam.enable = false gesture('B600,300|M650,300|M700,300|E700,300')", 5, "heard(), orbit()",
           ", 9 90 -90"},
          {"cam.enable = true", 1, "orbit()", "9 90 -90"}});
}

TEST_F(FingersTest, TheCameraDoesNotJumpFromOneFingerToAnother) {
    touch({300, 300}, TouchPhase::Began, 1);
    touch({350, 300}, TouchPhase::Moved, 1);
    // After this wait the second finger comes too late to make a pinch with the first.
    frames(6);
    touch({900, 300}, TouchPhase::Began, 2);
    touch({120, 120}, TouchPhase::Began, 3); // on the button
    touch({350, 300}, TouchPhase::Moved, 1);
    touch({350, 300}, TouchPhase::Ended, 1);
    touch({900, 300}, TouchPhase::Moved, 2);
    touch({950, 300}, TouchPhase::Moved, 2);
    // Each finger moves 50 pixels while it leads, which is 10 degrees each and takes 90 to 70.
    // Taking the step from 350 to 900 for a move would add 110 degrees.
    check({{"return orbit()", "9 70 -90"}});
}

TEST_F(FingersTest, ScriptsMayDoAnythingInTheirCallbacks) {
    // The callbacks change what is being worked on: they take the touches away in the middle of a
    // frame, or destroy the character whose click is being told. Once the host is nil, a tap gives
    // `ground` without `down`.
    play({
        {"OnClickScreen = hear('screen') gesture('B100,100 B640,360|C200,200 C640,360')", 3, "heard()",
         "screen (100 100), down 0"},
        {"function OnClickScreen() InputEx.SetSimuTouches(nil) end gesture('B600,300 B700,300')", 2,
         "heard()", "down 0"},
        {"OnClickScreen, cam.host = nil, nil gesture('B640,360|E640,360')", 3, "heard()", "ground (0 0 0)"},
        {R"(function character:OnClickEx(kind) SceneNode.DestroyImmediate(diver) hear(self.name)(kind) end
            gesture('B952,485|E952,485'))",
         3, "heard()", "diver 0"},
    });
    expectQuietLog();

    // The camera's own object goes while the touch is being handled. That may cost one log line,
    // not one per frame.
    play({{"cam.host = hero function OnTouchDown() SceneNode.DestroyImmediate(eye) end "
           "gesture('B640,360|E640,360')",
           3, "heard()", ""}});
    EXPECT_TRUE(log.size() == 1 && logged("the tag \"MainCamera\"")) << testing::PrintToString(log);
    log.clear();
    play({{"KZUtility.ClickRaycastMask = 0 gesture('B640,360|E640,360')", 3, "heard()", ""}});
    expectQuietLog();

    // `follow` makes a new lens, as the old one was destroyed above. With an endless yaw factor
    // the yaw has to stay at 90, while the pitch still gains 50 * 0.1 = 5 and both frames tick.
    play({{"follow() OnTouchDown, ticks, KZHPInputFilter.DragYawFactor = nil, 0, 1/0 "
           "gesture('B600,300|M650,350')",
           2, "ticks, orbit()", "2, 8 90 5"}});
    // The drags elsewhere count on 0.2 degrees a pixel.
    run("KZHPInputFilter.DragYawFactor = 0.2");
    EXPECT_TRUE(log.size() == 1 && logged("must be a finite number")) << testing::PrintToString(log);
    check({{"KZHPInputFilter.KZHPInputFilter(nil):Tick(0)", "no controller", error}});
}

TEST_F(FingersTest, TheNextGameHasNeitherFingersNorALock) {
    // Leaves as much as possible unfinished when the game stops: a locked camera, a changed limit,
    // a simulated drag and, below, a real finger.
    run(R"(cam:StartLockCamera(1, 2, v3(), 30) cam.maxCameraDistance = 3 gesture('B900,300|M950,300|M990,300')
        node(0, 0, 0):AddComponent('WalkingTarget'))");
    touch({640, 360}, TouchPhase::Began);
    application->StopGame();
    frames(5);
    EXPECT_EQ(MainCamera::Instance(), nullptr);
    application->RestartGame();
    playUntilStarted();
    log.clear();
    // The one touch left is the real finger, which is still down; the simulated one went with its
    // game. Distance, limit and host are back at their defaults.
    play({{"cam = MainCamera.Instance", 1, "orbit(), cam.maxCameraDistance, cam.host, InputEx.touchCount",
           "8 0 0, 12, nil, 1"},
          {"follow() box('Terrain', v3(0, 0, 5), v3(9, 9, 1)) OnClickGround = hear('ground')", 1,
           "orbit(), lens.fieldOfView", "8 90 0, 60"}});
    // This finger has no beginning in the new game, so its end must not count as a tap.
    touch({640, 360}, TouchPhase::Ended); // it began in the last game
    check({{"return heard()", ""}});
    tap(Vector2{640, 360});
    // The camera looks along z at height 1, and the near face of the box is at 5 - 0.5 = 4.5.
    check({{"return heard()", "ground (0 1 4.5)"}});
    expectQuietLog();
}

// ---- The mouse

// It has the engine's buttons, and a cursor that goes where it is sent.
struct MovingCursor final : InputAssistant {
    // Taken when the cursor is made, so an engine must be current by then.
    Input& input = Engine::current().input;
    Vector2 raw;
    // When false, SetCursorPos fails and the cursor stays, as on a system that refuses to move it.
    bool obeys = true;

    bool IsActive() const override { return true; }
    // Raw places count down from the top, these count up from the bottom of a screen 720 high.
    Vector2 GetMousePosition() const override { return {raw.x, 720 - raw.y}; }
    Vector2 GetMousePositionRaw() const override { return raw; }
    Vector2 GetMouseScrollDelta() const override { return {}; }
    bool GetMouseButton(int button) const override { return input.GetMouseButton(button); }
    bool GetMouseButtonDown(int button) const override { return input.GetMouseButtonDown(button); }
    bool GetMouseButtonUp(int button) const override { return input.GetMouseButtonUp(button); }
    bool GetAnyKey() const override { return false; }
    bool GetAnyKeyDown() const override { return false; }
    bool GetKey(KeyCode) const override { return false; }
    bool GetKeyDown(KeyCode) const override { return false; }
    bool GetKeyUp(KeyCode) const override { return false; }
    int ShowCursor(bool show) override { return show ? 0 : -1; }
    bool SetCursorPos(int x, int y) override {
        if (obeys) raw = {float(x), float(y)};
        return obeys;
    }
};

class MouseTest : public MeadowGame {
protected:
    MouseTest() : MeadowGame(true) {}

    // Holds the button while the mouse moves so often, and gives what the scripts have heard.
    std::string press(int button, int moves = 0, const std::function<void()>& move = {}) {
        // The press gets a frame of its own before the first move. Without moves the empty default
        // of `move` is never called. Since `heard` empties the record, the next press starts
        // afresh.
        engine.input.pressMouseButton(button);
        frame();
        for (; moves > 0; --moves) {
            move();
            frame();
        }
        engine.input.releaseMouseButton(button);
        frames(2);
        return run("return heard()");
    }
};

TEST_F(MouseTest, ClicksAndTheWheel) {
    // The callbacks get 1 for the left button and 2 for the right, where a finger gives 0. Only
    // the left one reaches OnClickScreen and the window's button.
    const struct {
        Vector2 place;
        int button;
        const char* calls;
    } cases[]{
        {{640, 360}, 0, "screen (640 360), down 1, mouse (0 0 0) false"},
        {{640, 360}, 1, "down 2, mouse (0 0 0) true"},
        {{640, 360}, 2, ""},
        {{952, 485}, 1, "down 2, diver 2"},
        {{100, 100}, 0, "screen (100 100), button "},
        {{100, 100}, 1, ""},
    };
    run("OnClickScreen = hear('screen')");
    for (const auto& [place, button, calls] : cases) {
        engine.input.setMousePosition(place);
        EXPECT_EQ(press(button), calls);
    }

    // Over the button the wheel must do nothing; the 2 over the meadow bring the distance from 9
    // to 8.
    engine.input.scroll({0, 1}); // over the button
    frame();
    engine.input.setMousePosition({640, 360});
    engine.input.scroll({0, 2});
    // With the mouse in charge, neither the Insert key nor a simulated tap may have an effect. The
    // quiet log matters, since this key warns in a finger game that lacks the template.
    engine.input.pressKey(KeyCode::Insert);
    play({{"gesture('B640,360|E640,360')", 3, "orbit(), heard()", "8 90 -90, "}});
    expectQuietLog();
}

TEST_F(MouseTest, ADragOutOfTheRegionTurnsEvenly) {
    Vector2 mouse{640, 360};
    engine.input.setMousePosition(mouse);
    // Seven moves are 350 pixels across and 280 up: 90 - 70 = 20 and -90 + 28 = -62. So no move
    // may be lost or counted twice.
    press(0, 7, [&] { engine.input.setMousePosition(mouse += Vector2{50, 40}); });
    // Without an assistant the cursor can be neither moved, hidden nor read, yet the drag above
    // came out whole.
    check(
        {{"return orbit(), GameUtil.SetCursorPos(1, 2), GameUtil.ShowCursor(false), GameUtil.GetCursorPos()",
          "9 20 -62, false, 0, false, 0, 0"}});

    MovingCursor cursor;
    InputAssistant::use(&cursor);
    // The angles must be the same whether or not the cursor can be put back during the drag.
    for (const bool obeys : {false, true}) {
        cursor.raw = {640, 360};
        cursor.obeys = obeys;
        run("lookDown()");
        press(0, 7, [&] { cursor.raw += Vector2{50, -40}; });
        EXPECT_EQ(run("return orbit()"), "9 20 -62") << obeys;
    }
    // The cursor has been put back on the way, each axis by itself: x keeps 3 of the 7 moves (640
    // + 150) and y keeps 2 (360 - 80).
    check({{"return GameUtil.ShowCursor(false), GameUtil.GetCursorPos()", "-1, true, 790, 280"}});
}

// ---- Simulated fingers

constexpr std::string_view widgetText = R"(<bundle name="finger"><asset class="SceneNode" name="Finger">
  <component class="RectTransform" sizeDelta="40 40"/><component class="Image"/>
  <child name="ToggleEnable">
    <component class="RectTransform" anchoredPosition="0 60" sizeDelta="20 20"/>
    <component class="Image"/><component class="Toggle" m_IsOn="0"/>
  </child>
  <child name="Button">
    <component class="RectTransform" anchoredPosition="60 60" sizeDelta="20 20"/>
    <component class="Image"/><component class="Button"/>
  </child>
  <child name="State"><component class="RectTransform" sizeDelta="0 0"/><component class="Text"/></child>
</asset></bundle>)";

class SimulatedFingerTest : public MeadowGame {
protected:
    SimulatedFingerTest() {
        // The manager loads its widget from this path, so the file must exist before a finger is
        // asked for.
        write("assets/" + std::string(KZUIFingerSimulateManager::widgetPath), widgetText);
        // `phases` notes one letter per simulated touch and frame but folds a run of M into one,
        // so a finger held for any number of frames reads BM. Real touches, such as the taps on
        // the widget itself, are left out.
        run(R"(phases = ''
            function TickGame()
                for _, touch in ipairs(InputEx.touches) do
                    local letter = touch.isSimuTouch and ('BMSEC'):sub(touch.phase + 1, touch.phase + 1) or ''
                    if letter ~= 'M' or phases:sub(-1) ~= 'M' then phases = phases .. letter end
                end
            end
            function widget() return SceneNode.FindWithTag('FingerSimulator') end
            function state() return widget().transform:Find('State'):GetComponent('Text').text end)");
    }

    void use(const char* control) {
        SceneNode* widget = SceneNode::FindWithTag("FingerSimulator");
        ASSERT_TRUE(widget);
        // This is a real tap on a part of the widget, which lies clear of the 40 by 40 tip.
        tap(widget->transform()->Find(control)->sceneNode());
        frames(5);
    }
};

TEST_F(SimulatedFingerTest, OneFromTheInsertKeyIsSwitchedDraggedAndClosed) {
    engine.input.setMousePosition({600, 300});
    engine.input.pressKey(KeyCode::Insert);
    // The key is held for a whole second and must still bring just one widget, at the mouse. It
    // has no phase until it is switched on.
    frames(10);
    engine.input.releaseKey(KeyCode::Insert);
    check({{"return #SceneNode.FindSceneNodesWithTag('FingerSimulator'), text(widget().position), phases",
            "1, (600 300 0), "}});

    use("ToggleEnable");
    check({{"return state(), phases, heard()", "ON, BM, down 0"}});
    // The widget is dragged by a real finger, and the simulated one goes with it and turns the
    // camera.
    drag(Vector2{600, 300}, {100, 0});
    check({{"heard() return text(widget().position), select(2, cam:GetCameraParam()) < 85",
            "(700 300 0), true"}});
    use("ToggleEnable");
    check({{"heard() return state(), phases, InputEx.touchCount", "OFF, BME, 0"}});

    // Moves the widget to (100, 100) while it is off, so that switching it on and off there is a
    // tap on the window's button.
    drag(Vector2{700, 300}, {-600, -200});
    use("ToggleEnable");
    use("ToggleEnable");
    check({{"return phases, heard()", "BMEBME, button "}});

    // Kept because the manager is asked once more after its last finger has closed.
    run("fingers = KZUIFingerSimulateManager.Instance");
    use("Button");
    check({{"return phases, heard(), widget(), fingers:IsCanvasExists()", "BMEBME, , nil, false"}});
    expectQuietLog();
}

TEST_F(SimulatedFingerTest, OneThatIsClosedEndsOnceAndOneThatIsDestroyedIsForgotten) {
    play({{"fingers = KZUIFingerSimulateManager.Instance fingers:NewFinger(600, 300)", 2, "phases", ""},
          {"local toggle = widget().transform:Find('ToggleEnable'):GetComponent('Toggle') "
           "toggle.isOn = true toggle.isOn = false",
           3, "phases", ""}}); // it has never been down
    use("ToggleEnable");
    // Closing a finger that is down must send its end, and just once. The canvas goes with the
    // last finger.
    use("Button");
    check({{"return phases, widget()", "BME, nil"}, {"fingers:NewFinger(1, 1)", "canvas is gone", error}});

    // Three ways to lose a finger that is down: its node is destroyed, it is deleted by its id, or
    // all static state is cleared.
    for (const char* end : {"SceneNode.Destroy(widget())", "fingers:OnDeleteFinger(widget():GetInstanceID())",
                            "KZUIFingerSimulateManager.ClearStaticState()"}) {
        // Going through Instance brings the canvas back; calling NewFinger on the kept `fingers`
        // failed above.
        play({{"KZUIFingerSimulateManager.Instance:NewFinger(600, 300)", 2, "fingers:IsCanvasExists()",
               "true"}});
        use("ToggleEnable");
        // A wrong id is an error and must leave the finger that is down alone.
        check({{"fingers:OnDeleteFinger(0)", "there is no finger 0", error},
               {"return InputEx.touchCount", "1"}});
        play({{end, 2, "InputEx.touchCount, widget(), fingers:IsCanvasExists()", "0, nil, false"}});
    }
    expectQuietLog();
}

TEST_F(FingersTest, WithoutItsTemplateTheInsertKeyWarnsEveryTwoSeconds) {
    engine.input.pressKey(KeyCode::Insert);
    // Thirty frames are 3 seconds with the key held, so warnings come at the start and after 2
    // seconds. The count of ticks shows that the game runs on.
    play({{"ticks = 0", 30, "ticks", "30"}});
    EXPECT_EQ(std::ranges::count_if(
                  log, [](const std::string& line) { return line.starts_with("The Insert key"); }),
              2)
        << testing::PrintToString(log);
    check({{"KZUIFingerSimulateManager.Instance:NewFinger(1, 1)", "there is no template", error}});
}

} // namespace
