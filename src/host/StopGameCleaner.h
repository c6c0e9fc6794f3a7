#pragma once

#include <functional>

// What the process keeps beyond one game: each class that keeps something registers how to reset it, and
// stopping the game resets them all, so that the next one starts clean.
namespace StopGameCleaner {

bool Register(std::function<void()> resetFunc); // on any thread; always true

void ClearAll(); // the last registered first; a reset that fails is logged, and the others still run

} // namespace StopGameCleaner
