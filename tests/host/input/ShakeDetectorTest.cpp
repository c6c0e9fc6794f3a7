/*
 * Feeds made-up accelerations, one a frame, through a fresh engine and compares the frames in
 * which the shake event fired with the expected ones. The table fixes how much change within how
 * short a time makes a shake, and how long the detector then stays silent.
 */
#include "host/input/ShakeDetector.h"

#include "engine/Engine.h"

#include <gtest/gtest.h>

using namespace OmbraEngine;

TEST(ShakeDetector, AShakeIsMuchChangeInLittleTime) {
    const struct {
        const char* what;
        float secondsBetween;
        std::vector<float> heights; // of the acceleration, one a frame
        std::vector<int> shakesAt;
    } cases[]{
        {"just enough", 0.02f, {0, 1}, {1}},
        {"too little", 0.02f, {0, 0.9f, 0, 0.9f}, {}},
        {"in small steps", 0.02f, {0, 0.4f, 0.8f, 1.2f}, {3}},
        {"the same too slowly", 0.04f, {0, 0.4f, 0.8f, 1.2f}, {}},
        {"the one before always counts", 5, {0, 2}, {1}},
        {"none in the dead time", 0.05f, {0, 2, 0, 2, 0, 2, 0}, {1, 6}},
    };
    for (const auto& [what, secondsBetween, heights, shakesAt] : cases) {
        Engine engine;
        std::vector<int> heard;
        // The handler runs inside Step, when frameCount already includes the present frame, so one
        // less is the index into heights.
        ShakeDetector::Init().RaiseShakeEvent = [&] { heard.push_back(engine.time.frameCount - 1); };
        for (const float height : heights) {
            enginePart<Sensors>().accelerationEvents.push_back({{0, height, 0}, secondsBetween});
            engine.Step(secondsBetween);
        }
        EXPECT_EQ(heard, shakesAt) << what;
    }
}
