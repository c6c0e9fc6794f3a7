/*
 * Runs short Lua chunks against a test engine and compares the text of their results, to pin how
 * scripts see the application, levels, screen, quality settings, input, the on-screen keyboard and
 * URL texts. Where the platform has a part, a test plays it from C++ through `engine` or
 * `enginePart`, steps a frame if the change waits for one, and reads the outcome from Lua. Globals
 * set by one chunk are still there for later chunks of the same test, so the cases in a `check`
 * list depend on their order.
 */
#include "bindings/engine/module.h"
#include "engine/KeyCode.h"
#include "engine/QualitySettings.h"
#include "engine/SceneNode.h"
#include "engine/Sensors.h"
#include "engine/TouchScreenKeyboard.h"
#include "tests/support/LuaTest.h"
#include "tests/support/Pairs.h"

using namespace OmbraEngine;

namespace {

using ServicesTest = LuaTest<Bindings::engineModule>;

TEST_F(ServicesTest, WhatIsSetIsReadBack) {
    // Without support Open_6 returns nil, and GetTouch(0) raises an error until a frame has taken
    // in a touch, so both are arranged before their pairs are tried.
    enginePart<SoftKeyboard>().isSupported = true;
    engine.input.setTouches({Touch{}});
    engine.Step(0);
    for (const std::string& chunk : {
             eachPair(Application::Type, "Application"),
             eachPair(Gyroscope::Type, "Input.get_gyro()"),
             eachPair(Input::Type, "Input", {.skipped = "touches"}),
             eachPair(QualitySettings::Type, "QualitySettings", {.skipped = "currentLevel"}),
             eachPair(Resolution::Type, "Screen.get_currentResolution()"),
             eachPair(Screen::Type, "Screen"),
             eachPair(Touch::Type, "Input.GetTouch(0)"),
             eachPair(TouchScreenKeyboard::Type, "TouchScreenKeyboard.Open_6('')",
                      {.linked = "active done status visible"}),
         })
        EXPECT_EQ(run(chunk), "");
}

TEST_F(ServicesTest, LevelsLoadThroughTheScenes) {
    // Levels are numbered in the order they are added, town 0 and cave 1, and are named by the
    // file name without folder or extension.
    engine.scenes.addToBuild("maps/town.scene", [] {});
    engine.scenes.addToBuild("maps/cave.scene", [] {});
    const char* state = "local A = Application return A.get_isLoadingLevel(), A.get_loadedLevel(), "
                        "A.get_loadedLevelName(), SceneManager.get_sceneCount()";
    // LoadLevel takes effect with the next frame: until then the state reads as loading, with
    // index -1, an empty name and a second scene already counted.
    check({
        {"return Application.CanStreamedLevelBeLoaded('cave'), Application.GetStreamProgressForLevel('moon')",
         "true, 0"},
        {"return Application.LoadLevelAsync(nil), Application.get_levelCount()", "nil, 2"},
        {"Application.LoadLevel('cave')", ""},
        {state, "true, -1, , 2"},
    });
    engine.Step(0);
    // The finished load has replaced the earlier scene, so one is left. The additive load keeps
    // cave, which makes two, while the loaded level reads as town.
    check({{state, "false, 1, cave, 1"}, {"load = Application.LoadLevelAdditiveAsync('town')", ""}});
    engine.Step(0);
    check({{state, "false, 0, town, 2"}, {"return type(load)", "userdata"}});
}

struct Farewell : ScriptBehaviour {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    void OnApplicationQuit() override { ++heard; }
    int heard = 0;
};
constinit TypeInfo Farewell::Type{describe<Farewell, ScriptBehaviour>("Test.Farewell")};

TEST_F(ServicesTest, AQuitCanBeWithdrawnBeforeTheNextFrame) {
    const Farewell* farewell = SceneNode::Create("")->AddComponent<Farewell>();
    // Both calls fall before the same frame, so that frame finds no quit to carry out. The later
    // Quit shows that a cancel does not hold back the next request.
    run("Application.Quit() Application.CancelQuit()");
    engine.Step(0);
    EXPECT_EQ(farewell->heard, 0);
    run("Application.Quit()");
    engine.Step(0);
    EXPECT_EQ(farewell->heard, 1);
}

TEST_F(ServicesTest, OnlyADeviceOpensLinksAndGrantsPermissions) {
    // Run twice. Without platform hooks the address is only logged and both permissions stay
    // false, though a request still returns an object; with the hooks below, the answers come from
    // them.
    const char* ask =
        "Application.OpenURL('https://example.org') local A, kind = Application, UserAuthorization "
        "A.RequestUserAuthorization(kind.Camera) "
        "return A.RequestUserAuthorization(kind.Microphone) ~= nil, "
        "A.HasUserAuthorization(kind.Camera), A.HasUserAuthorization(kind.Microphone)";
    EXPECT_EQ(run(ask), "true, false, false");
    EXPECT_TRUE(logged("https://example.org"));

    std::string opened;
    // The hook holds `opened` by reference, so the string has to outlive the chunks that open
    // links.
    engine.application.openUrl = [&](const std::string& url) { opened = url; };
    engine.application.askPermission = [](UserAuthorization kind) {
        return kind == UserAuthorization::Microphone;
    };
    EXPECT_EQ(run(ask), "true, false, true");
    EXPECT_EQ(opened, "https://example.org");
    check({{"return Application.get_systemLanguage() == SystemLanguage.English, SystemLanguage.Unknown",
            "true, 42"}});
}

TEST_F(ServicesTest, EachQualityLevelKeepsItsSettings) {
    // Levels count from 0 but Lua lists from 1, hence the + 1. The first chunk ends on level 2,
    // whose lodBias becomes 7; level 1 below it still has 1, and the last chunk finds the 7 on
    // returning to level 2. Decreasing at level 0 stays there, while setting 3 or -1 is an error.
    check({
        {"Q = QualitySettings Q.IncreaseLevel() return Q.get_names()[Q.GetQualityLevel() + 1]", "High"},
        {"Q.set_lodBias(7) Q.DecreaseLevel_2() return Q.get_currentLevel(), Q.get_lodBias()", "1, 1"},
        {"Q.DecreaseLevel(true) Q.DecreaseLevel() return Q.get_currentLevel()", "0"},
        {"Q.SetQualityLevel(3)", "no quality level 3", error},
        {"Q.set_currentLevel(-1)", "no quality level -1", error},
        {"Q.SetQualityLevel_2(1) Q.IncreaseLevel_2() return Q.get_lodBias()", "7"},
    });
}

TEST_F(ServicesTest, TheScreenChangesAtOnceButNotToNonsense) {
    // No Step is needed between setting and reading. A refresh rate of 0 reads back as 60, and
    // `now` is a copy, so its width of 1 leaves the screen at 800. The height of 600 in the fourth
    // case shows that the two refused sizes changed nothing.
    check({
        {"Screen.SetResolution(800, 600, true, 0) now = Screen.get_currentResolution() now:set_width(1) "
         "return Screen.get_width(), now:get_height(), now:get_refreshRate(), Screen.get_fullScreen()",
         "800, 600, 60, true"},
        {"Screen.SetResolution(0, 600, false, 60)", "0 x 600", error},
        {"Screen.SetResolution(800, 1e9, false, 60)", "800 x 1000000000", error},
        {"return Screen.get_height(), Screen.get_resolutions()[2]:get_height()", "600, 1080"},
        {"Screen.set_lockCursor(true)", ""},
    });
    EXPECT_FALSE(engine.screen.cursor.visible);
}

TEST_F(ServicesTest, KeysAreKnownByNameAndByCode) {
    // Each row ties the name that Input accepts to the KeyCode member and the number both must
    // give. Tab and the printable characters have their ASCII codes, such as 122 for z; the other
    // rows lie above 255.
    const struct {
        const char *name, *member;
        int code;
    } keys[] = {{"tab", "Tab", 9},
                {"/", "Slash", 47},
                {"9", "Number9", 57},
                {"]", "RightBracket", 93},
                {"z", "Z", 122},
                {"[9]", "Keypad9", 265},
                {"enter", "Enter", 271},
                {"left", "Left", 276},
                {"page down", "PageDown", 281},
                {"f15", "F15", 296},
                {"scroll lock", "ScrollLock", 302},
                {"left alt", "LeftAlt", 308}};
    for (const auto& [name, member, code] : keys) {
        EXPECT_EQ(keyNamed(name), KeyCode{code}) << name;
        EXPECT_EQ(run(fmt::format("return KeyCode.{}", member)), std::to_string(code));
    }
    // Key names are matched by case, so 'A' is unknown although 'z' is found above. Unknown names
    // and indexes out of range raise an error instead of reading as not pressed.
    check({
        {"Input.GetKey('A')", "no key named \"A\"", error},
        {"Input.GetKeyUp(nil)", "no key named", error},
        {"Input.GetKey_2(512)", "no key 512", error},
        {"Input.GetMouseButton(-1)", "no button -1", error},
        {"Input.GetAxis('Depth')", "named \"Depth\"", error},
        {"Input.GetTouch(0)", "no touch 0", error},
        {"Input.GetAccelerationEvent(0)", "no acceleration event 0", error},
    });
}

TEST_F(ServicesTest, AxesAndButtonsFollowKeysAndWheel) {
    const char* axes =
        "return Input.GetAxis('Horizontal'), Input.GetAxisRaw('Vertical'), "
        "Input.GetAxis('Mouse ScrollWheel'), Input.GetButtonDown('Horizontal'), Input.GetButton('Submit')";
    for (const KeyCode key : {KeyCode::Left, KeyCode::Up, KeyCode::Return}) engine.input.pressKey(key);
    // Scrolling adds up within a frame: 2 + 3 gives 5, which the wheel axis reports as 0.5.
    engine.input.scroll({0, 2});
    engine.input.scroll({0, 3});
    engine.input.pressMouseButton(1);
    engine.input.setMousePosition({8, 9});
    // Input from the platform waits for the next Step, so scripts see none of it yet.
    check({{axes, "0, 0, 0, false, false"}});
    engine.Step(0);
    // The reset clears axes and named buttons for this frame, yet direct questions about keys and
    // mouse buttons are still answered.
    check({
        {axes, "-1, 1, 0.5, true, true"},
        {"Input.ResetInputAxes()", ""},
        {axes, "0, 0, 0, false, false"},
        {"return Input.GetKeyDown('left'), Input.GetMouseButtonDown(1), Input.expand_get_mousePosition()",
         "true, true, 8, 9, 0"},
    });
    engine.input.releaseKey(KeyCode::Return);
    engine.Step(0);
    // Left and Up are still held, so their axes return after the reset, while the wheel falls back
    // to 0. GetButtonDown is false because Left was pressed in an earlier frame.
    check({
        {axes, "-1, 1, 0, false, false"},
        {"return Input.GetButtonUp('Submit'), Input.GetKeyUp_2(KeyCode.Return), Input.get_anyKey(), "
         "Input.get_anyKeyDown()",
         "true, true, true, false"},
    });
}

TEST_F(ServicesTest, ATouchFromItsBeginningToItsEnd) {
    // `first` keeps the touch of the first frame, to be read again when the touch is over.
    const char* seen = "local t = Input.get_touches()[1] first = first or t "
                       "if t then return t:get_phase(), t:expand_get_position() end";
    engine.input.setTouches({{.position{1, 2}}});
    // The touch is handed over once and lasts for both frames, going from phase 0 to 2 because it
    // has not moved.
    for (const char* expected : {"0, 1, 2", "2, 1, 2"}) {
        engine.Step(0);
        EXPECT_EQ(run(seen), expected);
    }
    engine.input.setTouches({{.position{3, 4}, .phase = TouchPhase::Ended}});
    // An ended touch is seen for one more frame, with phase 3, and is then gone, so the chunk
    // returns nothing.
    for (const char* expected : {"3, 3, 4", ""}) {
        engine.Step(0);
        EXPECT_EQ(run(seen), expected);
    }
    // The stored touch still reads phase 0: scripts hold a snapshot, not a view of the live touch.
    // The gyroscope, by contrast, is the same object at each call.
    check({{"return first:get_phase(), Input.get_touchCount(), rawequal(Input.get_gyro(), Input.get_gyro())",
            "0, 0, true"}});
}

TEST_F(ServicesTest, OneSoftKeyboardIsOpenAtATimeWhereThereIsAny) {
    check({{"K = TouchScreenKeyboard return K.Open_6('a'), K.get_visible()", "nil, false"}});
    SoftKeyboard& platform = enginePart<SoftKeyboard>();
    platform.isSupported = true;
    platform.coveredArea = {0, 0, 1280, 300};
    check({{"first = K.Open_5('a', TouchScreenKeyboardType.NumberPad) return first:get_type(), "
            "K.expand_get_area()",
            "4, 0, 0, 1280, 300"}});
    EXPECT_TRUE(platform.current->options.autocorrection);
    // Opening the second keyboard closes the first, whose status becomes 3.
    check({{"second = K.Open_7('b', 0, false, false, true, false, 'word') return first:get_status()", "3"}});
    // Taken only after Open_7, since `platform.current` then refers to the second keyboard and no
    // longer to the first.
    const TouchScreenKeyboard::Options& options = platform.current->options;
    EXPECT_TRUE(options.secure && !options.autocorrection && options.placeholder == "word");

    platform.current->status = TouchScreenKeyboard::Status::Canceled;
    // With no keyboard open the area is empty, whatever the platform last covered. The first
    // keyboard can be opened again, and asking twice does no harm.
    check({
        {"second:set_active(false) return second:get_done(), second:get_wasCanceled(), K.expand_get_area()",
         "true, true, 0, 0, 0, 0"},
        {"first:set_active(true) first:set_active(true) return first:get_done(), K.get_visible()",
         "false, true"},
    });
}

TEST_F(ServicesTest, TextsGoIntoAUrlAndBack) {
    // A space becomes +, and é becomes two escapes, one for each UTF-8 byte. The 25 punctuation
    // marks in `all` each take three characters, which gives 75. On the way back, %4g and %-1 each
    // turn into one question mark, a % too near the end stays as it is, and a lone byte ff, which
    // is not valid UTF-8, becomes U+FFFD.
    check({
        {"return WWW.EscapeURL(nil), WWW.UnEscapeURL(nil), WWW.EscapeURL('a b/é~*()\\n\\127')",
         "nil, nil, a+b%2f%c3%a9~*()%0a%7f"},
        {R"(local all = [[@&;:<>=?"'/\!#%+$,{}|^[]`]] local url = WWW.EscapeURL(all)
            return #url, WWW.UnEscapeURL(url) == all)",
         "75, true"},
        {"return WWW.UnEscapeURL('%C3%a9+%4g%-1%41'), WWW.UnEscapeURL('%+'), WWW.UnEscapeURL('%ff')",
         "é ??A, % , \uFFFD"},
    });
}

} // namespace
