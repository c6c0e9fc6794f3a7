#pragma once

#include "engine/Log.h"

// Shows the log. A text that was just shown comes again only as a count, once a second, so that an error in
// every frame doesn't push the first one off the screen. Any thread may call.
namespace Terminal {

void show(const OmbraEngine::LogEntry& entry);
void showCountsWhenDue();
void showCounts();

} // namespace Terminal
