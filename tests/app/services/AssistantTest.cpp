#include "engine/TouchScreenKeyboard.h"
#include "services/assistant/VqGameAssistantRawInput.h"
#include "tests/app/services/ServicesGame.h"
#include "util/LittleEndian.h"

#include <fcntl.h>
#include <poll.h>
#include <termios.h>

using namespace std::chrono_literals;
using OmbraEngine::TouchPhase;

namespace {

// The assistant is the other end of a pseudo-terminal.
class AssistantThreads : public ServicesGame {
protected:
    AssistantThreads() {
        termios raw;
        EXPECT_EQ(grantpt(assistant) | unlockpt(assistant) | tcgetattr(assistant, &raw), 0);
        cfmakeraw(&raw);
        tcsetattr(assistant, TCSANOW, &raw);
        engine.application.assistantPipe = ptsname(assistant);
        keepsOpen = open(ptsname(assistant), O_RDWR | O_NOCTTY); // else each end of a connection is a hang-up
        listen();
    }
    ~AssistantThreads() override {
        close(assistant);
        close(keepsOpen);
    }

    void listen() { run("A, OnVqGameAssistInputMessage = VqGameAssistantInput.get_Instance(), say"); }
    void connect() {
        run("A:Start()");
        expectSent("raw_input" + framed("features:RawInput") + framed("getPerformance:getPerformance"));
    }

    static std::string framed(std::string_view text) {
        std::string frame;
        appendLittleEndian(frame, std::uint32_t(text.size()));
        return frame.append(text);
    }
    void send(std::string_view bytes) {
        ASSERT_EQ(::write(assistant, bytes.data(), bytes.size()), std::ssize(bytes));
    }
    void expectSent(const std::string& expected) {
        std::string bytes;
        pollfd watched{assistant, POLLIN};
        for (char byte; bytes.size() < expected.size() && poll(&watched, 1, 20'000) > 0 &&
                        read(assistant, &byte, 1) == 1;)
            bytes += byte;
        EXPECT_EQ(bytes, expected);
    }

    // Plays up to the frame that applies the message, and gives what the scripts heard of it.
    std::string tell(std::string_view text) {
        run("for type = 0, 20 do A:EnableMessageHandlerForLua(type, true) end");
        send(framed(text));
        return nextSaid();
    }
    bool comesToLog(const char* text) {
        return playUntil([&] { return logged(text); });
    }

    const int assistant = posix_openpt(O_RDWR | O_NOCTTY);
    int keepsOpen;
};

TEST_F(AssistantThreads, KeysAndMouseReachInputEx) {
    check({
        {"return A:ShowCursor(false), A:SetCursorPos(1, 2), A:GetPerformanceData(), A:GetKey(1000)",
         "0, false, nil, false"},
        {"InputEx.GetKey('f16')", "f16", error},
    });
    connect();
    run("function key(name) return InputEx.GetKeyDown(name), InputEx.GetKey(name), InputEx.GetKeyUp(name), "
        "InputEx.get_anyKeyDown() end");
    EXPECT_EQ(tell("KEYDOWN:30"), "1 30 0 0");
    EXPECT_EQ(run("return key 'a'"), "true, true, false, true");
    tell("SYSKEYDOWN:158");
    EXPECT_EQ(run("return InputEx.GetKeyDown('escape'), key 'a'"), "true, false, true, false, false");
    tell("KEYUP:30");
    EXPECT_EQ(run("return InputEx.GetKey('f16'), key 'a'"), "false, false, false, true, false");
    EXPECT_TRUE(logged("Invalid key name: f16"));
    tell("KEYDOWN:68");
    EXPECT_TRUE(logged("Invalid vqgaKeyCode: 68"));

    tell("MOUSEMOVE:100|50");
    tell("RBUTTONDOWN");
    EXPECT_EQ(
        run("return InputEx.GetMouseButtonDown(1), InputEx.get_mousePosition(), A:GetMousePositionRaw()"),
        "true, Vector3(100, 669, 0), Vector3(100, 50, 0)");
    tell("MOUSEWHEEL:0|0|-60");
    EXPECT_EQ(run("return InputEx.get_mouseScrollDelta().y"), "-0.5");
    frame();
    EXPECT_EQ(run("return InputEx.get_mouseScrollDelta().y"), "0");

    // What comes during a pause is lost, but for the performance text.
    engine.Pause(true);
    frame();
    send(framed("RBUTTONUP") + framed("getPerformance:") + framed("getPerformance:fast") +
         framed("getPerformance:slow"));
    EXPECT_TRUE(playUntil([&] { return run("return A:GetPerformanceData()") == "fast"; }));
    engine.Pause(false);
    frame();
    EXPECT_EQ(tell("unknown:1"), "0 1 0 0");
    EXPECT_EQ(run("return InputEx.GetMouseButton(1), A:GetPerformanceData()"), "true, fast");
    EXPECT_EQ(run("A:Stop() return InputEx.GetMouseButton(1)"), "false");
}

TEST_F(AssistantThreads, WhatIsTypedOnTheSoftKeyboardHoldsNoKey) {
    connect();
    tell("KEYDOWN:30");
    OmbraEngine::enginePart<OmbraEngine::SoftKeyboard>().isSupported = true;
    const auto keyboard = OmbraEngine::TouchScreenKeyboard::Open("", {});
    tell("KEYDOWN:31");
    EXPECT_EQ(run("return InputEx.get_anyKey(), InputEx.GetKeyUp('a')"), "false, false");
}

TEST_F(AssistantThreads, FramesAreCutAndParsed) {
    connect();
    EXPECT_EQ(run("return A:RegisterNewMessageType('TEXT', 2), A:RegisterNewMessageType('BARE', 0)"),
              "14, 15");
    EXPECT_EQ(tell("MOUSEMOVE:1-2|3x4|4294967297|9"), "11 -12 4 1");
    EXPECT_EQ(tell("MOUSEMOVE:|-2147483648"), "11 0 -2147483648 0");
    EXPECT_EQ(tell("TEXT:a:b|c"), "14 a:b|c");
    EXPECT_EQ(tell("BARE:1"), "15");
    const std::string longest(20476 - 5, 'x');
    EXPECT_EQ(tell("TEXT:" + longest), "14 " + longest);

    const std::string split = framed("TEXT:split");
    send(framed("TEXT:one") + framed("TEXT:two") + split.substr(0, 2));
    EXPECT_EQ(nextSaid(), "14 one; 14 two");
    send(split.substr(2, 5));
    frames(3);
    send(split.substr(7));
    EXPECT_EQ(nextSaid(), "14 split");

    // The next game has the connection, and none of the types.
    restart();
    listen();
    EXPECT_EQ(run("return A:RegisterNewMessageType('NEW', 2)"), "14");
    send(framed("MOUSEMOVE:5|6"));
    EXPECT_TRUE(playUntil([&] { return run("return A:GetMousePositionRaw().x") == "5"; }));
    EXPECT_EQ(run("return said()"), "");
    EXPECT_EQ(tell("TEXT:7"), "0 7 0 0");
}

TEST_F(AssistantThreads, WhatEndsTheConnectionLeavesNothingForTheNext) {
    const std::pair<std::string, const char*> endings[]{
        {framed("getPerformance") + "\7", "can not read error = : "},
        {std::string("\xfd\x4f\0\0", 4), "connection lost"}, // one byte too long
        {"\xff\xff\xff\xff", "connection lost"},
    };
    for (const auto& [bytes, complaint] : endings) {
        log.clear();
        connect();
        EXPECT_EQ(tell("MOUSEMOVE:1"), "11 1 0 0");
        send(bytes);
        EXPECT_TRUE(comesToLog("Closing connection...") && logged(complaint)) << complaint;
        EXPECT_EQ(run("return A:get_IsActive(), A:SendRawMessage('x'), A:Stop()"), "true, false");
    }
}

TEST_F(AssistantThreads, AFloodThatNobodyTakesEndsTheConnection) {
    VQGameAssistant::VqGameAssistantRawInput input;
    const auto waitUntil = [&](bool isConnected) {
        for (int i = 0; i < 3000 && input.isConnected() != isConnected; ++i)
            std::this_thread::sleep_for(10ms);
        return input.isConnected() == isConnected;
    };
    input.Start(engine.application.assistantPipe);
    ASSERT_TRUE(waitUntil(true));
    send(std::string(65'537 * 4, '\0')); // empty frames
    EXPECT_TRUE(waitUntil(false));
    EXPECT_EQ(input.takeMessages().size(), 65'536u);
}

TEST_F(AssistantThreads, TheCursorIsToldWhatToDo) {
    connect();
    check({
        {"return GameUtil.ShowCursor(false), GameUtil.SetCursorPos(3, -4), A:SendRawMessage('raw')",
         "-1, true, true"},
        {"R, T = ReflectionUtils, 'VQGameAssistant.SentMessage' message = R.NewInstance(T) "
         "A:SendMessage(message)",
         "Invalid SentMessageType: 0", error},
        {"R.GetValueInfo(T, 'type'):SetValue(message, 1) R.GetValueInfo(T, 'arg1'):SetValue(message, 1) "
         "return A:SendMessage(message)",
         "true"},
    });
    expectSent(framed("ShowCursor:0") + framed("SetCursorPos:3|-4") + framed("raw") + framed("ShowCursor:1"));
}

TEST_F(AssistantThreads, TheTouchOfAPressFollowsTheMouse) {
    connect();
    run("function finger() local touch = InputEx.GetTouch(1) "
        "return InputEx.get_MouseControlledTouchFingerId(), touch.phase == TouchPhase.Moved, touch.position "
        "end");
    const auto touchBoth = [&](TouchPhase phase) {
        engine.input.setTouches({{.fingerId = 4, .position = {130, 669}, .phase = phase},
                                 {.fingerId = 5, .position = {101, 669}, .phase = phase}});
        frame();
    };
    for (const bool pressIsFirst : {true, false}) {
        tell("MOUSEMOVE:100|50");
        if (pressIsFirst) tell("LBUTTONDOWN");
        touchBoth(TouchPhase::Began);
        if (!pressIsFirst) { // the test can't say in which frame it comes
            EXPECT_EQ(run("VqGameAssistantInput.set_RecentTouchFrameCount(1e9) return (finger())"), "-1");
            tell("LBUTTONDOWN");
        }
        tell("MOUSEMOVE:103|50");
        EXPECT_EQ(run("return finger()"), "5, false, Vector2(101, 669)");
        tell("MOUSEMOVE:140|60");
        EXPECT_EQ(run("return finger()"), "5, true, Vector2(140, 659)");
        touchBoth(TouchPhase::Ended);
        tell("LBUTTONUP");
        EXPECT_EQ(run("VqGameAssistantInput.set_RecentTouchFrameCount(1) return "
                      "InputEx.get_MouseControlledTouchFingerId()"),
                  "-1");
    }
}

TEST_F(AssistantThreads, StopAndQuitEndTheReaderAtOnce) {
    const std::string device = engine.application.assistantPipe, missing = folder / "no device";
    run("function OnApplicationQuit() say(A:get_IsActive()) end");
    for (const bool quits : {false, true})
        for (const bool retries : {false, true}) {
            log.clear();
            engine.application.assistantPipe = retries ? missing : device;
            retries ? void(run("A:Start()")) : connect();
            EXPECT_TRUE(comesToLog(retries ? "Failed to open pipe: " : "Connection established!"));
            const auto begin = std::chrono::steady_clock::now();
            quits ? application->OnApplicationQuit() : void(run("A:Stop() OnApplicationQuit()"));
            EXPECT_LT(std::chrono::steady_clock::now() - begin, 700ms); // it tries again after 1000
            EXPECT_EQ(run("return said()"), "false");
        }
    EXPECT_FALSE(std::filesystem::exists(missing));
}

TEST_F(AssistantThreads, AnAssistantThatGoesAwayEndsTheConnection) {
    connect();
    const int nothing = open("/dev/null", O_RDONLY);
    dup2(nothing, assistant);
    close(nothing);
    EXPECT_EQ(run("return A:SendRawMessage('x')"), "false");
    EXPECT_TRUE(comesToLog("Closing connection..."));
}

} // namespace
