/*
 * Feeds raw touches and key presses to an engine's input and checks what a game would read of
 * them. Reports wait until engine.Step takes them into a frame; the fixture then spells the
 * touches, or the queued events, as one short string to compare. Stepping by 0 passes frames
 * without passing time.
 */
#include "engine/Engine.h"
#include "engine/Event.h"
#include "tests/support/Keyboard.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

using namespace OmbraEngine;
using enum TouchPhase;

namespace {

struct InputTest : testing::Test {
    // What the next frames see of the fingers: id, phase and the way it came, with a bar behind each frame.
    std::string fingersOf(int frames) {
        // The letters stand in the order of TouchPhase, whose value is the index, so 1M7 is finger
        // 1 moved by 7. A bar with nothing before it is a frame without fingers.
        std::string seen;
        for (; frames > 0; --frames, seen += '|') {
            engine.Step(0);
            for (const Touch& touch : input.touches())
                seen += fmt::format("{}{}{} ", touch.fingerId, "BMSEC"[static_cast<int>(touch.phase)],
                                    touch.deltaPosition.x);
        }
        return seen;
    }

    std::string events() {
        std::string heard;
        // Popping empties the queue, so the next call hears only what came since. Key codes print
        // in decimal, characters in hex.
        while (const auto event = input.popEvent())
            heard += fmt::format("{}{}{}{}:{:x} ", event->shift ? "S" : "", event->control ? "C" : "",
                                 event->alt ? "A" : "", static_cast<int>(event->keyCode),
                                 static_cast<int>(event->character));
        return heard;
    }

    Engine engine;
    // Bound to a member of the engine above, so it has to be declared after it.
    Input& input = engine.input;
};

Touch finger(int id, TouchPhase phase, float way = 0) {
    return {.fingerId = id, .deltaPosition{way, 0}, .phase = phase};
}

TEST_F(InputTest, AFingerRestsUntilItIsReportedAgainAndNoEndOfItIsLost) {
    // Moves within a frame add up, 3 + 4 = 7, and a later Stationary does not hide them. An end
    // joins the move before it, 1 + 1 = 2. A Began after a Canceled waits for the next frame, and
    // so does what follows a Began, hence C0, B0 and E5 in three frames.
    const struct {
        std::vector<Touch> reports;
        int frames;
        const char* seen;
    } steps[] = {
        {{finger(1, Began)}, 2, "1B0 |1S0 |"},
        {{finger(1, Moved, 3), finger(2, Began), finger(1, Moved, 4), finger(1, Stationary)},
         2,
         "1M7 2B0 |1S0 2S0 |"},
        {{finger(1, Moved, 1), finger(1, Ended, 1)}, 2, "1E2 2S0 |2S0 |"},
        {{finger(2, Canceled), finger(2, Began), finger(2, Moved, 5), finger(2, Ended)},
         4,
         "2C0 |2B0 |2E5 ||"},
    };
    for (const auto& step : steps) {
        input.setTouches(step.reports);
        EXPECT_EQ(fingersOf(step.frames), step.seen);
    }

    input.multiTouchEnabled = false;
    input.setTouches({finger(1, Began), finger(2, Began), finger(1, Ended)});
    EXPECT_EQ(fingersOf(2), "1B0 |1E0 |");
    // Finger 2 was ignored when it came down second, so its end must not show up either.
    input.setTouches({finger(2, Ended)});
    EXPECT_EQ(fingersOf(1), "|");
}

TEST_F(InputTest, AFingerCanBeTheMouse) {
    input.simulateMouseWithTouches = true;
    // The first report relies on the default phase acting as Began. Both are for the same finger,
    // so press and release take a frame each.
    input.setTouches({{.position{3, 4}}, {.position{5, 6}, .phase = Ended}});
    engine.Step(0);
    EXPECT_TRUE(input.GetMouseButtonDown(0) && input.mousePosition() == (Vector2{3, 4}));
    engine.Step(0);
    EXPECT_TRUE(input.GetMouseButtonUp(0) && !input.GetMouseButton(0) &&
                input.mousePosition() == (Vector2{5, 6}));

    input.setTouches({finger(0, Began)});
    engine.Step(0);
    input.simulateMouseWithTouches = false;
    engine.Step(0);
    EXPECT_FALSE(input.GetMouseButton(0)) << "the button would stay down for good";
}

TEST_F(InputTest, KeysAndTypedTextBecomeEventsForOneFrame) {
    Keyboard::press(KeyCode::A, {KeyCode::RightCtrl, KeyCode::LeftShift});
    // Modifiers go down first, in the order given, and each event already carries its own flag.
    EXPECT_EQ(events(), "C305:0 SC304:0 SC97:0 ");
    Keyboard::press(KeyCode::Return);
    EXPECT_EQ(events(), "13:0 0:a ");
    Keyboard::type("é😀\xff");
    EXPECT_EQ(input.inputString(), "é😀\uFFFD");
    // Characters are UTF-16 units: the emoji takes two events, and the invalid byte becomes
    // U+FFFD.
    EXPECT_EQ(events(), "0:e9 0:d83d 0:de00 0:fffd ");

    Keyboard::type("lost");
    Keyboard::compose("ni");
    // The unread events and text of "lost" are gone by now; the composition announces itself with
    // an event that has neither key nor character.
    EXPECT_EQ(events() + input.inputString(), "0:0 ");
    engine.Step(0);
    EXPECT_EQ(events() + input.compositionString(), "ni");
    Keyboard::compose("");
    EXPECT_EQ(events() + input.compositionString(), "0:0 ");

    for (const bool first : {true, false}) { // a key that repeats
        // Pressed twice without a release: GetKeyDown answers only the first, while an event comes
        // each time.
        input.pressKey(KeyCode::Backspace);
        engine.Step(0);
        EXPECT_EQ(input.GetKeyDown(KeyCode::Backspace), first);
        EXPECT_EQ(events(), "8:0 ");
    }
}

} // namespace
