#pragma once

#include "tests/support/QuietGameTest.h"

// A running game whose scripts have say(...); said() gives all that was said since the last time.
class ServicesGame : public QuietGameTest {
protected:
    static constexpr const char* saying = R"(
        local lines = {}
        function say(...)
            local words = {}
            for i = 1, select('#', ...) do words[i] = tostring((select(i, ...))) end
            lines[#lines + 1] = table.concat(words, ' ')
        end
        function said()
            local all = table.concat(lines, '; ')
            lines = {}
            return all
        end
    )";

    ServicesGame() { begin(saying); }

    void frames(int count) {
        while (count-- > 0) frame();
    }

    // Plays until something is said.
    std::string nextSaid() {
        std::string text;
        playUntil([&] { return !(text += run("return said()")).empty(); });
        return text;
    }
};
