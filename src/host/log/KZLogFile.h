#pragma once

#include "engine/Log.h"
#include "host/StartConfig.h"

#include <fstream>

enum class KZLogLevel : std::int32_t { None, Exception, Error, Warning, Log, All };

bool IsIncluded(KZLogLevel logLevel, OmbraEngine::LogType logType); // whether the level admits the entry

// Keeps the engine's log in the file "logs/gamelog.txt" of the assets folder, as far as the settings admit
// it. A message that begins with "[info]" is always admitted. Each line is in the file before the next is
// written. The log of the run before is moved to "logs/backup", and the empty file "logs/has-error" says that
// there was an error in this one.
class KZLogFile {
public:
    explicit KZLogFile(const StartConfig& config); // whose settings are looked at for each entry
    ~KZLogFile();
    KZLogFile(const KZLogFile&) = delete;

    void Log(const std::string& message, const std::string& type = {}); // whatever the settings say

private:
    void write(const OmbraEngine::LogEntry& entry);

    const StartConfig& m_config;
    const std::string m_folder;
    std::ofstream m_file;
    std::uint32_t m_listener = 0;
};
