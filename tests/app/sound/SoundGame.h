/*
 * Sets up a small game with sounds for the tests built on it: it writes the bank files and their
 * index, starts the game with a script of short global names and empties the log. Derived tests
 * then call init() to load the banks, play frames and compare what script chunks return.
 */
#pragma once

#include "audio/Settings.h"
#include "tests/support/GameTest.h"

#include <thread>

// A running game with sounds. A frame takes a tenth of a second.
class SoundGame : public GameTest {
protected:
    SoundGame() {
        write("assets/sound/info.xml", info);
        write("assets/sound/Master.strings.bank", "<bank strings='1'/>");
        write("assets/sound/Master.bank", "<bank><vca path='vca:/Music'/></bank>");
        write("assets/sound/UI.bank", "<bank><event path='event:/UI/Click' length='250'/></bank>");
        write("assets/sound/Music.bank", R"(<bank>
            <event path="event:/Music/Town" length="1000" loop="1" is3D="1" fadeOut="500">
              <parameter name="mood" min="0" max="2" default="1"/>
            </event></bank>)");
        start({{"preload", script}});
        log.clear();
    }
    // The settings are shared by the whole process, so values forced by one test would otherwise
    // reach the next.
    ~SoundGame() override { FMODOmbra::Settings::Instance() = {}; }

    // The limit is real time, not frames, and yielding lets other threads get on with their work.
    // A timeout only leaves this function; the calling test goes on.
    void playUntil(const std::string& condition) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
        while (run("return " + condition) != "true") {
            ASSERT_LT(std::chrono::steady_clock::now(), end) << condition;
            frame();
            std::this_thread::yield();
        }
    }
    // Empties the log, so a second call returns only newer lines.
    std::string takeLog() {
        std::string all;
        for (const std::string& line : std::exchange(log, {})) all += (all.empty() ? "" : "\n") + line;
        return all;
    }

    // Steps of a story: so many frames are played before each.
    struct Step {
        int frames;
        const char* chunk;
        const char* expected = "";
    };
    // A failed step doesn't end the story, so later failures may just follow from the first.
    void story(std::initializer_list<Step> steps) {
        for (const Step& step : steps) {
            play(step.frames);
            EXPECT_EQ(run(step.chunk), step.expected) << step.chunk;
        }
    }

    // The details given here for the click contradict its bank, and the tests expect those of the
    // bank: one-shot, 0.25 s. The note element must be passed over.
    static constexpr const char* info = R"(<sounds masterBankPath="bank:/Master">
      <bankInfo bankPath="bank:/Master" filePath="sound/Master.bank"/>
      <bankInfo bankPath="bank:/Master.strings" filePath="sound/Master.strings.bank"/>
      <bankInfo bankPath="bank:/UI" filePath="sound/UI.bank">
        <eventInfoList><eventInfo eventPath="event:/UI/Click" isOneShot="false" length="abc"/></eventInfoList>
      </bankInfo>
      <bankInfo bankPath="bank:/Music" filePath="sound/Music.bank">
        <eventInfoList><eventInfo eventPath="event:/Music/Town"/><note/></eventInfoList>
      </bankInfo></sounds>)";

    // round() keeps three decimals, so that a sum of frame times prints as 0.2 and not with a tiny
    // error.
    static constexpr const char* script = R"(
        local function nothing() end
        EarlyTickGame, TickGame, LateTickGame, ReleaseGame, OnApplicationPause = nothing, nothing, nothing, nothing, nothing
        function GetGameDataSendFilter() return {} end
        function FormatFunctionInfo() return 'the callback' end
        function StartGame() GameUtil.SetLoadTimeLimit(1000) end

        Banks, Sound, Control, Debug = FMODResourceManager, FMODSoundInstance, FMODSoundControl, FMODDebugHelper
        click, town = 'event:/UI/Click', 'event:/Music/Town'
        function init(warmUp) Banks.InitByInfoFilePath('sound/info.xml', warmUp) end
        function playing() return table.concat(Banks.GetPlayingEventList(), ' '), Debug.GetChannelsPlaying() end
        function memory() return (Debug.GetMemoryAlloc()) end
        function started(path) local sound = Sound.Create(path) sound:Start() return sound end
        function round(x) return math.floor(x * 1000 + 0.5) / 1000 end
        return function() return true end)";
};
