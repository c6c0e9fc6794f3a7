#pragma once

#include <functional>
#include <stop_token>

// The threads for a game's long work on files. A stop of the game, or the end of the engine, drops the work
// that hasn't begun, tells the rest to quit, and doesn't wait for what can't. The next game has threads of
// its own.
namespace FileJobs {

using Work = std::function<void(std::stop_token quit)>;
void run(Work work); // on the main thread; what the work throws is logged

} // namespace FileJobs
