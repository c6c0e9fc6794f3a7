#pragma once

#include <functional>
#include <string_view>

// What the process keeps beyond one game: each class that keeps something registers how to reset it, and
// stopping the game resets them all, so that the next one starts clean.
namespace StopGameCleaner {

bool Register(std::function<void()> resetFunc); // on any thread; always true

// The last registered first. A reset that fails is reported, and the others still run.
void ClearAll(const std::function<void(std::string_view)>& report);
void ClearAll(); // reports to the standard error output

} // namespace StopGameCleaner
