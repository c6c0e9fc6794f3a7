/*
 * Starts a game on a preload script of empty hooks and small helpers, and lets a test restart it,
 * play until a condition holds, or read its asset files.
 */
#pragma once

#include "tests/support/GameTest.h"

// A running game whose scripts do nothing by themselves.
class QuietGameTest : public GameTest {
protected:
    void begin(const std::string& script = {}) {
        // The given script runs after the helpers, so it can use them, but it must not end in a
        // return of its own, because one follows.
        start({{"preload", R"(
            local function nothing() end
            EarlyTickGame, TickGame, LateTickGame, ReleaseGame = nothing, nothing, nothing, nothing
            function GetGameDataSendFilter() return {} end
            function StartGame() GameUtil.SetLoadTimeLimit(1000) end
            function node(name) return SceneNode.SceneNode(name) end
            function unhex(s) return (s:gsub('%x%x', function(h) return string.char(tonumber(h, 16)) end)) end
            )" + script + " return function() return true end"}});
    }
    void restart() {
        application->RestartGame();
        playUntilStarted();
    }
    template <class Done> bool playUntil(Done done) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
        while (!done() && std::chrono::steady_clock::now() < end) frame();
        // Asked once more, so that a condition met by the last frame still counts.
        return done();
    }
    std::string asset(const std::string& file) const {
        std::ifstream stream(folder / "assets" / file, std::ios::binary);
        return {std::istreambuf_iterator<char>(stream), {}};
    }
};
