/*
 * Decides which log entries are dropped, by two lists kept here: whole texts, looked up in a set,
 * and beginnings, tried one after another until one fits.
 */
#include "host/log/LogFilter.h"

#include <algorithm>
#include <set>
#include <vector>

namespace KZOmbraHelper {

using OmbraEngine::LogType;

namespace {
std::set<std::string, std::less<>> ignoredLogs{
    "Failed to get pixels of splat texture",
    "Assertion failed on expression: 'Thread::CurrentThreadIsMainThread()'"};
std::vector<std::string> ignoredLogStarts;
} // namespace

bool PreprocessLog(const OmbraEngine::LogEntry& entry) {
    if (entry.type != LogType::Error && entry.type != LogType::Warning) return true;
    return !ignoredLogs.contains(entry.text) &&
           std::ranges::none_of(ignoredLogStarts,
                                [&](const std::string& start) { return entry.text.starts_with(start); });
}

void AddIgoredLog(std::string log) { ignoredLogs.insert(std::move(log)); }
// An empty beginning fits every text, so adding one drops all errors and warnings.
void AddIgoredLogStart(std::string log) { ignoredLogStarts.push_back(std::move(log)); }

} // namespace KZOmbraHelper
