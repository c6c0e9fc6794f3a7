#pragma once

#include "engine/Application.h"
#include "native/StringTable.h"
#include "update/UpdateWorker.h"

namespace PatcherSpace {

struct LauncherConfig {
    std::string resourcePath;
    StringTable stringTable;
    std::int32_t targetVersion = 0;
    std::vector<std::string> packAddresses; // of the installer, tried in turn
    std::string packMd5;
    std::string tempDir;
};

// Fetches the installer of a new program on a thread, resuming what an earlier start has left, checks it and
// hands it to the system. Each game has its own, and a stop cancels it.
class Launcher {
public:
    static Launcher& instance();
    static void ClearStaticState();

    enum class ErrorCode : std::int32_t { OK, Fail, Cancel, NoSpace };

    void init(LauncherConfig config) { m_config = std::move(config); }
    void Dispose() { m_config = {}; }
    bool startInstall(UpdateWorker::OnError exceptionHandler); // false while it is busy
    bool cancel();

    const UpdateWorker& worker() const { return m_worker; }
    bool isBusy() const { return m_worker.state().isBusy; }
    ErrorCode getErrorCode() const { return ErrorCode{m_worker.state().result}; }
    std::string getStatusText() const { return m_worker.state().statusText; }
    double getTotalProgress() const { return m_worker.state().progress; }
    std::int64_t getUpdateTotalSize() const { return m_worker.state().totalSize; }

    // Deletes the files and empty folders in it, but for the installer of that version and what resumes it.
    static void ClearTempDir(const std::string& folder, std::optional<std::int32_t> keptVersion = {});
    static std::string makeLocalPackFileName(std::int32_t targetVersion);

private:
    ErrorCode install(const LauncherConfig& config, const std::string& path, const std::stop_token& stop);
    ErrorCode download(const LauncherConfig& config, const std::string& path, const std::stop_token& stop);
    static bool LaunchInstallerFile(const std::string& path); // on the main thread
    static bool LaunchApk(const std::string& path);

    LauncherConfig m_config;
    UpdateWorker m_worker;
};

} // namespace PatcherSpace
