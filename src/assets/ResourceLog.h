#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace AssetUtility {

// What the loader and the manager did and how long it took, for a script that asks. For the main thread.
class ResourceLog {
public:
    enum class LogLevel : std::int32_t { Disable, TopLevel, Verbose };

    static ResourceLog& Instance(); // a stop of the game empties it and switches it off

    void SetLogLevel(LogLevel level); // Verbose starts a new log; the others end it with the totals
    void EnableLogPrint(bool print) { m_bPrintLog = print; } // each line also goes to the engine's log
    const std::string& GetLog() const { return m_logs; }

    void topLevel(std::string_view what, std::string_view path);
    void verbose(std::string_view what, std::string_view path); // with the time
    void answeredFromCache(std::string_view path);

    // What took from `start`, a value of now(), until now.
    static double now();
    void loadedAtOnce(std::string_view path, double start);
    void createdAtOnce(std::string_view path, double start);

    // Scripts set and read these. They change nothing, and outlast a stop.
    static inline bool LogAfterFxLoadEnabled = false;
    static inline bool LogBeforeLoadAssetsEnabled = false, LogAfterLoadAssetsEnabled = false;
    static inline bool LogBeforeUnloadAssetsEnabled = false, LogAfterUnloadAssetsEnabled = false;

private:
    bool isVerbose() const { return m_logLevel > LogLevel::TopLevel; }
    void timed(std::string_view what, std::string_view path, double start, float& total);
    void Log(std::string_view text);

    LogLevel m_logLevel = LogLevel::Disable;
    bool m_bPrintLog = false;
    std::string m_logs;
    float m_totalLoadTime = 0, m_totalCreateTime = 0; // milliseconds
};

} // namespace AssetUtility
