/*
 * Prepares a game with three sounds and Lua helpers, then lets a test load bundles and tell a
 * story in steps. Each step plays frames, runs a chunk, and compares both its result and
 * everything logged since the step before. Scripts note events with hear, and heard returns the
 * notes and empties the list.
 */
#pragma once

#include "tests/support/QuietGameTest.h"

#include <fmt/format.h>

// A running game whose frames take an eighth of a second, which floats add up exactly.
class Stage : public QuietGameTest {
protected:
    Stage() {
        // The events named here are the same as those in Master.bank below; a new sound needs an
        // entry in both.
        write("assets/sound/info.xml", R"(<sounds masterBankPath="bank:/Master">
            <bankInfo bankPath="bank:/Master.strings" filePath="sound/Master.strings.bank"/>
            <bankInfo bankPath="bank:/Master" filePath="sound/Master.bank"><eventInfoList>
              <eventInfo eventPath="event:/On"/><eventInfo eventPath="event:/Off"/><eventInfo eventPath="event:/Hum"/>
            </eventInfoList></bankInfo></sounds>)");
        write("assets/sound/Master.strings.bank", "<bank strings='1'/>");
        write("assets/sound/Master.bank", R"(<bank><event path="event:/On" length="200"/>
            <event path="event:/Off" length="200"/><event path="event:/Hum" length="200" loop="1"/></bank>)");
        // round keeps three decimals: 0.12345 becomes 123.95 before floor, and so 0.123. The
        // brackets around the gsub in sounds drop its second result, the number of replacements.
        begin(R"(
            local said = {}
            function hear(...) said[#said + 1] = table.concat({...}, ' ') end
            function heard() local all = table.concat(said, '; ') said = {} return all end
            function round(x) return math.floor(x * 1000 + 0.5) / 1000 end
            function xyz(v) return round(v.x) .. ' ' .. round(v.y) .. ' ' .. round(v.z) end
            function below(root, path) return root.transform:Find(path).sceneNode end
            function reflect(object, name) return ReflectionUtils.GetValueInfo(object:GetType(), name):GetValue(object) end
            function hearSounds() FMODResourceManager.InitByInfoFilePath('sound/info.xml', true) end
            function sounds() return (table.concat(FMODResourceManager.GetPlayingEventList(), ' '):gsub('=1', '')) end
            function FormatFunctionInfo() return 'the callback' end)");
        // Drops what the start has logged, which would otherwise count against the first step.
        log.clear();
    }

    // Loads a bundle of these assets. The first becomes the global of that name.
    void load(const std::string& name, const std::string& assets) {
        write("assets/" + name + ".ombext", "<bundle name='" + name + "'>" + assets + "</bundle>");
        // The name serves as both file name and Lua global, so it must be a valid identifier. The
        // global is nil until the callback runs; a load without a main asset sets it to false,
        // which also ends the wait below.
        ASSERT_EQ(run(fmt::format("{0} = nil GameUtil.AsyncLoadManually('{0}.ombext', function(_, main) {0} "
                                  "= main or false end)",
                                  name)),
                  "");
        ASSERT_TRUE(playUntil([&] { return run("return " + name) != "nil"; }));
        while (engine.time.frameCount % 20 != 0) play(1); // triggers go by that, however long the load took
    }

    // Hides the play of GameFolder, whose frames take 0.1 seconds. Here 8 frames are one second.
    void play(int frames) {
        while (frames-- > 0) engine.Step(0.125f);
    }
    std::string takeLog() {
        std::string all;
        // Only the first line of each entry is kept, and the log is emptied: "a\ntrace" and "b"
        // give "a\nb".
        for (const std::string& line : std::exchange(log, {}))
            all += (all.empty() ? "" : "\n") + line.substr(0, line.find('\n'));
        return all;
    }

    // So many frames are played before each step. A story that a test doesn't interrupt logs nothing.
    struct Step {
        int frames;
        std::string chunk;
        std::string expected = "";
        std::string logged = "";
    };
    void story(std::initializer_list<Step> steps) {
        for (const Step& step : steps) {
            // What these frames log is checked together with what the chunk logs.
            play(step.frames);
            EXPECT_EQ(run(step.chunk), step.expected) << step.chunk;
            EXPECT_EQ(takeLog(), step.logged) << step.chunk;
        }
    }
};
