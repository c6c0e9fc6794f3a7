#include "update/program/Launcher.h"

#include "engine/Engine.h"
#include "files/download/ProgramUpdateHelper.h"
#include "host/StopGameCleaner.h"
#include "update/UpdateHelpers.h"
#include "util/MD5Helper.h"
#include "util/http/Request.h"

#include <filesystem>
#include <fmt/ranges.h>

using OmbraEngine::Engine;
using OmbraEngine::Log;
using OmbraEngine::RuntimePlatform;
namespace fs = std::filesystem;

namespace PatcherSpace {

static std::optional<Launcher> theLauncher;

Launcher& Launcher::instance() {
    [[maybe_unused]] static const bool registered = StopGameCleaner::Register(ClearStaticState);
    return theLauncher ? *theLauncher : theLauncher.emplace();
}

void Launcher::ClearStaticState() {
    if (theLauncher) theLauncher->m_worker.stop();
    theLauncher.reset();
}

bool Launcher::startInstall(UpdateWorker::OnError exceptionHandler) {
    const std::string path = m_config.tempDir + '/' + makeLocalPackFileName(m_config.targetVersion);
    return m_worker.start(
        [this, config = m_config, path](const std::stop_token& stop) {
            return static_cast<int>(install(config, path, stop));
        },
        std::move(exceptionHandler));
}

bool Launcher::cancel() {
    m_worker.cancel();
    return true;
}

Launcher::ErrorCode Launcher::install(const LauncherConfig& config, const std::string& path,
                                      const std::stop_token& stop) {
    if (!MD5Helper::isDigest(config.packMd5))
        throw ArgumentException("no installer is fetched without an md5 of 32 hexadecimal digits");
    const auto verify = [&] {
        m_worker.set(&UpdateWorker::State::statusText, config.stringTable["verifying installer"]);
        return ProgramUpdateHelper::VerifyFileMd5(path, config.packMd5, stop);
    };
    if (fs::exists(path) && !Downloader::FileDownloader::IsFileInProgress(path) && verify()) {
        Log::info("Installer already exist before download: " + path);
    } else {
        const ErrorCode downloaded = download(config, path, stop);
        const bool isReady = downloaded == ErrorCode::OK && verify();
        if (stop.stop_requested()) return ErrorCode::Cancel;
        if (downloaded != ErrorCode::OK) return downloaded;
        if (!isReady) throw IOException("the installer doesn't have the md5 that was announced");
    }

    m_worker.set(&UpdateWorker::State::progress, 1);
    Log::info("start LaunchInstallerFile: " + path);
    const auto result = std::make_shared<std::atomic<ErrorCode>>(ErrorCode::Fail);
    UpdateWorker::runOnMainThread(
        [=] {
            if (LaunchInstallerFile(path)) *result = ErrorCode::OK;
        },
        stop);
    return stop.stop_requested() ? ErrorCode::Cancel : result->load();
}

Launcher::ErrorCode Launcher::download(const LauncherConfig& config, const std::string& path,
                                       const std::stop_token& stop) {
    using State = UpdateWorker::State;
    m_worker.set(&State::statusText, config.stringTable["downloading installer"]);
    fs::create_directories(config.tempDir);
    std::vector<std::string> shown;
    std::ranges::transform(config.packAddresses, std::back_inserter(shown), Http::withoutLogin);
    Log::info(fmt::format("begin download installer: {{{}}} to: {}", fmt::join(shown, ", "), path));
    const auto progress = [this](std::int64_t total, std::int64_t present) {
        m_worker.set(&State::totalSize, total);
        m_worker.set(&State::progress, ProgramUpdate::fractionOf(present, total));
        return true;
    };
    using enum ProgramUpdateHelper::DownloadFileResumableRet;
    const auto result =
        ProgramUpdateHelper::downloadFileResumable(config.packAddresses, path, progress, stop);
    if (result == FAILED && !stop.stop_requested())
        m_worker.set(&State::statusText, config.stringTable["download error"]);
    return result == SUCCESS ? ErrorCode::OK : result == NOSPACE ? ErrorCode::NoSpace : ErrorCode::Fail;
}

bool Launcher::LaunchInstallerFile(const std::string& path) {
    const OmbraEngine::Application& application = Engine::current().application;
    if (application.platform == RuntimePlatform::Windows)
        return application.StartProcess(path, "/SILENT /DIR=\".\"");
    return application.platform == RuntimePlatform::Android && LaunchApk(path);
}

bool Launcher::LaunchApk(const std::string& path) {
    Log::info("LaunchApk " + path);
    Log::info("LaunchApk RunAsync");
    return Engine::current()
        .application.CallAndroid({"com.tarsin.QXUtility.QXUtility", "InstallApk", {path}})
        .has_value();
}

void Launcher::ClearTempDir(const std::string& folder, std::optional<std::int32_t> keptVersion) {
    const std::string kept = keptVersion ? makeLocalPackFileName(*keptVersion) : "";
    if (keptVersion) Log::info("clearTempDirExceptForPackFile: " + kept);
    std::error_code ignored;
    const std::vector<fs::path> entries(fs::directory_iterator(folder, ignored), {});
    for (const fs::path& entry : entries)
        if (!keptVersion || entry.filename().string().find(kept) == kept.npos) fs::remove(entry, ignored);
}

std::string Launcher::makeLocalPackFileName(std::int32_t targetVersion) {
    const RuntimePlatform platform = Engine::current().application.platform;
    return fmt::format("installer_{}{}", targetVersion,
                       platform == RuntimePlatform::Windows   ? ".exe"
                       : platform == RuntimePlatform::Android ? ".apk"
                                                              : "");
}

} // namespace PatcherSpace
