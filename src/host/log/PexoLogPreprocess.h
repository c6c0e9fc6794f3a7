#pragma once

#include "engine/Log.h"

// Prepares log entries for a crash report.
namespace PexoLogPreprocess {

// Whether the entry is to be reported. An error of a script is given the name "LuaError", and its traceback
// moves from the text to the front of the stack trace.
bool PreprocessLog(OmbraEngine::LogEntry& entry, std::string& name);

} // namespace PexoLogPreprocess
