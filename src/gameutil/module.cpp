#include "gameutil/GameUtil.h"

// A family a line, by name.
// clang-format off
namespace GameUtil {

Family applicationFunctions(); // its life, timers, clocks, the sleep of the screen
Family gameDataFunctions(); // received protocols, and the server's game commands

std::vector<Family> families() {
    return {
        applicationFunctions(),
        gameDataFunctions(),
    };
}

} // namespace GameUtil
