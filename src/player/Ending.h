#pragma once

// Ctrl-C and kill ask the game to end. If it doesn't in time, they end the process.
namespace Ending {

void listenToSignals();
void ask();
bool isAsked();
void begin(); // the frames are over: the scripts get more time, for what they have to save

} // namespace Ending
