#include "update/program/ExtractResBase.h"

#include "files/AFilePackageDiffUtility.h"
#include "files/AFileWrapper.h"
#include "files/StreamingAssetHelper.h"
#include "native/PackageNames.h"
#include "update/GameUpdateManager.h"
#include "update/UpdateHelpers.h"
#include "update/UpdateWorker.h"
#include "update/program/ObbHelper.h"
#include "update/version/ResourceBase.h"

#include <filesystem>
#include <fmt/format.h>
#include <span>

namespace ProgramUpdate {
namespace {

bool ExtractResBaseWorker(const std::vector<PackageFileInfo>& packFileInfos, const std::string& sourceDir,
                          const std::string& destDir, const std::function<void(double)>& onProgressChanged,
                          const std::stop_token& stop) {
    const std::int64_t total = CalcPackageFileListTotalSize(packFileInfos);
    std::int64_t copied = 0;
    for (const PackageFileInfo& file : packFileInfos) {
        const std::filesystem::path destination = destDir + '/' + file.filePath;
        std::filesystem::create_directories(destination.parent_path());
        if (!AFileWrapper::exp_CopyPackageFile(sourceDir + '/' + file.filePath, destination, stop)) {
            if (!stop.stop_requested())
                OmbraEngine::Log::error(fmt::format("Failed to copy package file '{}' to: {}", file.filePath,
                                                    destination.string()));
            return false;
        }
        // The file is there before the version that speaks of it.
        OrvelMobile::syncFolder(destination.parent_path());
        onProgressChanged(fractionOf(copied += file.fileSize, total));
    }
    onProgressChanged(1);
    return true;
}

// Then it isn't worth fetching them only to copy them.
bool isMostlyInExpansionFiles() {
    std::int64_t expansion = 0;
    for (const ObbHelper::ObbFile& file : ObbHelper::ObbFileList()) expansion += file.size;
    return expansion >= CalcPackageFileListTotalSize(CollectPackageFileList(false));
}

} // namespace

std::vector<PackageFileInfo> CollectPackageFileList(bool bUsePrologueRes) {
    const std::string base = startConfig().GetResBaseFullPath(ResBaseType::SteamingAssets, bUsePrologueRes);
    std::vector<PackageFileInfo> files;
    const auto addFile = [&](const std::string& path) {
        const auto length = AFileWrapper::exp_GetPackageFileLength(base + '/' + path);
        if (length) files.push_back({path, *length});
        return length.has_value();
    };
    const auto addPackage = [&](std::string_view name) {
        const std::string path = OrvelMobile::PackageNames::fileOf(name);
        addFile(path);
        for (int part = 1; addFile(OrvelMobile::Package::partPath(path, part));) ++part;
    };
    const std::string variant = AFilePackageDiffUtility::GetDiffName().value_or("");
    const auto addPackages = [&](std::span<const std::string_view> names) {
        for (const std::string_view name : names) {
            addPackage(name);
            if (!variant.empty()) addPackage(fmt::format("{}.{}", name, variant));
        }
    };
    addPackages(OrvelMobile::PackageNames::required);
    addPackages(OrvelMobile::PackageNames::ofPlatforms);
    return files;
}

std::int64_t CalcPackageFileListTotalSize(const std::vector<PackageFileInfo>& packFileInfos) {
    std::int64_t total = 0;
    for (const PackageFileInfo& file : packFileInfos) total += file.fileSize;
    return total;
}

OmbraEngine::Routine ExtractResBaseCoroutine(const VersionParam& versionParam, UIPanelUpdate& updatePanel,
                                             Result& result) {
    using enum ProgramUpdateRetcode;
    result.value_0 = Success;
    if (!versionParam.extractResBase || LoadResBaseVersion(ResBaseType::Assets, false) >=
                                            LoadResBaseVersion(ResBaseType::SteamingAssets, false))
        co_return;
    const std::string source = startConfig().GetResBaseFullPath(ResBaseType::SteamingAssets, false);
    const std::string destination = startConfig().GetResBaseFullPath(ResBaseType::Assets, false);
    std::filesystem::remove_all(destination);
    if (!ObbHelper::IsLocalFilesReady()) {
        if (isMostlyInExpansionFiles()) co_return;
        co_await ObbHelper::DownloadObbCoroutine(updatePanel);
    }
    result.value_0 = NotSuccess;
    if (!ObbHelper::IsLocalFilesReady() || !ObbHelper::SetupAssetFILEWrapper()) co_return;

    const std::vector<PackageFileInfo> files = CollectPackageFileList(false);
    co_await EnsureDiskSpaceWithExtraSpaceCoroutine(CalcPackageFileListTotalSize(files));
    const std::string versionFile = std::string("/") + resBaseVersionFile;
    const std::string version =
        StreamingAssetHelper::ReadFileText(StartConfig::GetResBaseRelativePath(false) + versionFile)
            .value_or("");
    UpdateWorker worker; // ends before all that its job looks at
    worker.start([&](const std::stop_token& stop) {
        const auto showProgress = [&](double fraction) {
            worker.set(&UpdateWorker::State::progress, fraction);
        };
        std::filesystem::create_directories(destination);
        if (!ExtractResBaseWorker(files, source, destination, showProgress, stop))
            return UpdateWorker::failed;
        OrvelMobile::replaceFile(destination + versionFile, version);
        return UpdateWorker::succeeded;
    });
    const std::function show = [&](const UpdateWorker::State& now) {
        updatePanel.showStatus(GameUpdateManager::GetString(
            "extracting res base, {0}% finished", {std::to_string(static_cast<int>(now.progress * 100))}));
        updatePanel.showProgress(now.progress);
    };
    co_await worker.watch(show);
    result.value_0 = worker.state().result == UpdateWorker::succeeded ? Success : Fail;
}

} // namespace ProgramUpdate
