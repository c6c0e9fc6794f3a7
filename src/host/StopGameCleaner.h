#pragma once

#include <functional>

// What the process keeps beyond one game: each class that keeps something registers how to reset it, and
// stopping the game resets them all, so that the next one starts clean. The resets have no order: a
// reset relies on no other, and what needs an order is a step of the application's stop.
namespace StopGameCleaner {

bool Register(std::function<void()> resetFunc); // on any thread; always true

void ClearAll(); // a reset that fails is logged, and the others still run

} // namespace StopGameCleaner
