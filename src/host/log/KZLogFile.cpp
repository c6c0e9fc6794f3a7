#include "host/log/KZLogFile.h"

#include "host/log/KZDebug.h"
#include "host/log/LogFilter.h"
#include "util/Utf8.h"

#include <fmt/chrono.h>

#include <filesystem>

using OmbraEngine::LogEntry;
using OmbraEngine::LogType;
namespace fs = std::filesystem;

namespace {

// By the entry's type: the lowest level that admits it, and how it is written.
constexpr struct {
    KZLogLevel lowest;
    const char* format;
} kinds[] = {{KZLogLevel::Error, "[error] {0}:\n{1}"},
             {KZLogLevel::Error, "[unknownerror] {0}"},
             {KZLogLevel::Warning, "[warning] {0}"},
             {KZLogLevel::Log, "[log] {0}"},
             {KZLogLevel::Exception, "[exception] {0}:\n{1}"}};

} // namespace

bool IsIncluded(KZLogLevel logLevel, LogType logType) {
    return logLevel >= kinds[static_cast<std::size_t>(logType)].lowest;
}

KZLogFile::KZLogFile(const StartConfig& config) : m_config(config), m_folder(config.AssetsPath + "/logs") {
    const std::string path = m_folder + "/gamelog.txt";
    std::error_code failure; // a log that can't be kept as wanted must not keep the game from starting
    fs::create_directories(m_folder + "/backup", failure);
    fs::rename(path, m_folder + "/backup/gamelog.txt", failure);
    fs::remove(m_folder + "/has-error", failure);
    m_file.open(path, std::ios::app); // so that a log that could not be moved is not lost
    if (!m_file) OmbraEngine::Log::warning("can't write the log file " + path);
    m_listener = OmbraEngine::Log::received().add([this](const LogEntry& entry) { write(entry); });
    OmbraEngine::Log::info("GameLog path: " + path);
}

KZLogFile::~KZLogFile() { OmbraEngine::Log::received().remove(m_listener); }

void KZLogFile::Log(const std::string& message, const std::string& type) {
    const std::string kind = type.empty() ? "" : fmt::format("[{}] ", type);
    m_file.clear(); // a disk that was full may have room again
    m_file << fmt::format("{:%Y-%m-%d %H:%M:%S}: {}{}", fmt::localtime(std::time(nullptr)), kind,
                          utf8::sanitise(message))
           << std::endl;
}

void KZLogFile::write(const LogEntry& entry) {
    if (!m_config.WriteLogFile || !KZOmbraHelper::PreprocessLog(entry)) return;
    const bool always = entry.type == LogType::Log && entry.text.starts_with("[info]");
    if (!always && !IsIncluded(static_cast<KZLogLevel>(m_config.WriteLogLevel), entry.type)) return;
    Log(fmt::format(fmt::runtime(kinds[static_cast<std::size_t>(entry.type)].format),
                    KZDebug::traced(entry.text), entry.stackTrace));
    if (entry.type == LogType::Error || entry.type == LogType::Exception)
        std::ofstream(m_folder + "/has-error", std::ios::app);
}
