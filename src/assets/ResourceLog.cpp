/*
 * Collects the log in one string and the milliseconds in two sums, which SetLogLevel opens with a
 * heading and closes with the totals. A caller takes now() before its work and hands it to
 * loadedAtOnce or createdAtOnce, which add up and report through timed(). Reported lines go
 * through Log(), which puts the frame and the time before them.
 */
#include "assets/ResourceLog.h"

#include "engine/Engine.h"
#include "host/StopGameCleaner.h"

#include <fmt/format.h>

using OmbraEngine::Engine;

namespace AssetUtility {

ResourceLog& ResourceLog::Instance() {
    static ResourceLog log;
    // Being static, it registers once, on first use. The stop assigns a fresh log in place, so
    // references to the instance stay valid.
    [[maybe_unused]] static const bool registered = StopGameCleaner::Register([] { log = {}; });
    return log;
}

void ResourceLog::SetLogLevel(LogLevel level) {
    // Setting Verbose again keeps the running log. A real change to a lower level appends the
    // totals, even from Disable to TopLevel.
    if (std::exchange(m_logLevel, level) == level) return;
    if (level == LogLevel::Verbose) {
        m_logs = "===========Reslog==========\n";
        m_totalLoadTime = m_totalCreateTime = 0;
    } else { // asynchronous loads are not timed
        m_logs += fmt::format("total load time: {} ms\ntotal async load time: 0 ms\n"
                              "total CreateFromMemoryImmediate time: {} ms\n",
                              m_totalLoadTime, m_totalCreateTime);
    }
}

void ResourceLog::topLevel(std::string_view what, std::string_view path) {
    if (m_logLevel > LogLevel::Disable) Log(fmt::format("{}{}", what, path));
}

void ResourceLog::verbose(std::string_view what, std::string_view path) {
    if (isVerbose()) Log(fmt::format("{}{}@ {}", what, path, static_cast<float>(now())));
}

void ResourceLog::answeredFromCache(std::string_view path) {
    if (isVerbose()) Log(fmt::format("AsyncLoad: {} (cached)", path));
}

double ResourceLog::now() { return Engine::current().time.realtimeSinceStartup(); }

void ResourceLog::loadedAtOnce(std::string_view path, double start) {
    timed("LoadRes", path, start, m_totalLoadTime);
}

void ResourceLog::createdAtOnce(std::string_view path, double start) {
    timed("CreateFromMemoryImmediate", path, start, m_totalCreateTime);
}

void ResourceLog::timed(std::string_view what, std::string_view path, double start, float& total) {
    if (!isVerbose()) return;
    // The clock counts seconds: from 2.0 to 2.25 makes 250 ms. Outside Verbose nothing is added to
    // the sums.
    const auto milliseconds = static_cast<float>((now() - start) * 1000);
    total += milliseconds;
    Log(fmt::format("{}: {} @ {} ms", what, path, milliseconds));
}

void ResourceLog::Log(std::string_view text) {
    const std::string line =
        fmt::format("F{}, T{}: {}", Engine::current().time.frameCount, static_cast<float>(now()), text);
    m_logs += line + '\n';
    if (m_bPrintLog) OmbraEngine::Log::info(line);
}

} // namespace AssetUtility
