#pragma once

#include "engine/Log.h"

// What is not worth keeping of the engine's log, wherever it is kept.
namespace KZOmbraHelper {

// Whether an entry is worth it. Errors and warnings are dropped when their text is on the list, or begins
// with one that is. The lists last as long as the process.
bool PreprocessLog(const OmbraEngine::LogEntry& entry);
void AddIgoredLog(std::string log);
void AddIgoredLogStart(std::string log);

} // namespace KZOmbraHelper
