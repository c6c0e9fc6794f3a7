/*
 * Applies the shared ignore lists, then splits a script error into message and traceback, changing
 * the caller's entry in place.
 */
#include "host/log/PexoLogPreprocess.h"

#include "host/log/LogFilter.h"

bool PexoLogPreprocess::PreprocessLog(OmbraEngine::LogEntry& entry, std::string& name) {
    if (!KZOmbraHelper::PreprocessLog(entry)) return false;
    if (entry.type != OmbraEngine::LogType::Error || !entry.text.starts_with("LuaError:")) return true;
    if (const std::size_t trace = entry.text.find("stack traceback:"); trace != std::string::npos) {
        // Copied before the next line cuts the text there.
        entry.stackTrace = entry.text.substr(trace) + "\n" + entry.stackTrace;
        entry.text.resize(trace);
    }
    name = "LuaError";
    return true;
}
