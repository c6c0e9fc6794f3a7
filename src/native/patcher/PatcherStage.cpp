#include "native/patcher/PatcherStage.h"

#include "native/NativeLog.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>

namespace fs = std::filesystem;

namespace OrvelMobile {

ResourceFolder::Base PatcherSettings::baseOfUpdatedFolder() const {
    return {previewMode ? ResourceFolder(resourcePath).versionOver(base) : base.version, base.canDowngrade};
}

PatcherStage::PatcherStage(PatcherSettings settings, const PatcherHost& host, PatcherStatus& status)
    : m_settings(std::move(settings)), m_host(host), m_status(status), m_folder(m_settings.updatedFolder()) {
    if (!(host.setTotalProgress && host.setCurrentProgress && host.setStatusText && host.setErrorText &&
          host.downloadFileResumable && host.popMessageBox && host.needConfirmWirelessDownloading &&
          host.setConfirmWirelessDownloadingResult))
        throw InvalidOperationException("the host has not registered its functions with the patcher");
    m_status.totalSize = 0;
    m_host.setErrorText("");
}

// ---- The stages

PatcherResult PatcherStage::initResource() {
    begin(PatcherStage_CheckLocalVersion, "checking resources");
    if (m_settings.previewMode) ResourceFolder(m_settings.resourcePath).prepare(m_settings.base, progress());
    m_folder.prepare(m_settings.baseOfUpdatedFolder(), progress());
    m_status.localVersion = installedVersion();
    showProgress(1);
    return Patcher_OK;
}

PatcherResult PatcherStage::autoUpdate() {
    const PatcherResult result = updateToNewest();
    if (result != Patcher_Restart && isBelowMinimum())
        throw InvalidOperationException(fmt::format("the resources have version {}, but need at least {}",
                                                    installedVersion(), m_settings.minimumVersion));
    return result;
}

PatcherResult PatcherStage::localUpdate(const std::string& pack, double progressBegin, double progressEnd) {
    m_progressBegin = progressBegin, m_progressEnd = progressEnd;
    begin(PatcherStage_CheckLocalVersion, "checking resources");
    const auto versions = PatchPack::Versions::ofFile(pack);
    const std::int32_t installed = installedVersion();
    if (!versions || versions->from > installed || versions->to <= installed)
        throw ArgumentException(fmt::format("\"{}\" is no pack that fits version {}", pack, installed));
    const FileRange original = FileRange::wholeOf(pack); // stays open, should it lie in the cache itself
    const std::string file = clearCacheFor(*versions);
    FileReplacement copy(file);
    original.readBlocks([&](std::string_view block, std::int64_t at) {
        endIfCanceled();
        copy.file().write(block, at);
    });
    copy.finish();
    return apply(file);
}

PatcherResult PatcherStage::fullCheck() {
    begin(PatcherStage_CheckLocalVersion, "checking resources");
    m_folder.verify(m_settings.baseOfUpdatedFolder(), progress());
    return Patcher_OK;
}

// ---- The update

PatcherResult PatcherStage::updateToNewest() {
    begin(PatcherStage_CheckServerVersion, "checking for update");
    if (m_settings.versionList.find_first_not_of(" \t\r\n") == std::string::npos) return Patcher_OK;
    const VersionList list = VersionList::parse(m_settings.versionList);
    const std::int32_t installed = m_status.localVersion = installedVersion();
    m_status.serverVersion = list.newest;
    if (list.newest <= installed) return Patcher_OK;
    const VersionList::Pack* pack = list.packFor(installed);
    if (!pack)
        throw InvalidOperationException(
            fmt::format("no pack leads from version {} to {}", installed, list.newest));

    const PatchPack::Versions versions{pack->from, list.newest};
    const std::string file = clearCacheFor(versions);
    if (!hasRoomFor(*pack, file)) return offerRetry("not enough room, try again?");
    if (!mayUseNetwork()) return Patcher_Cancel;
    if (!download(*pack, versions, file)) return offerRetry("download failed, try again?");
    return apply(file);
}

// The downloader keeps what it needs to resume under a name that begins with the file's.
std::string PatcherStage::clearCacheFor(PatchPack::Versions versions) const {
    const fs::path cache = fs::path(m_settings.cachePath) / "patch";
    fs::create_directories(cache);
    const std::vector<fs::path> files(fs::directory_iterator(cache), {});
    for (const fs::path& file : files)
        if (!file.filename().string().starts_with(versions.fileName())) fs::remove_all(file);
    return cache / versions.fileName();
}

// For the pack, for what it adds to the packages, and some to spare. What an earlier start has downloaded
// counts as room, or it would stand in the way of its own rest.
bool PatcherStage::hasRoomFor(const VersionList::Pack& pack, const std::string& file) const {
    const std::uintmax_t downloaded = fs::is_regular_file(file) ? fs::file_size(file) : 0;
    const std::int64_t room = roomIn(m_settings.cachePath) + static_cast<std::int64_t>(downloaded);
    return room >= 0 && room / 2 >= pack.size;
}

// A refusal is not remembered.
bool PatcherStage::mayUseNetwork() const {
    bool canDownload = false;
    if (!m_host.needConfirmWirelessDownloading(&canDownload)) return canDownload;
    if (!agrees("confirm download via wireless network")) return false;
    m_host.setConfirmWirelessDownloadingResult(true);
    return true;
}

bool PatcherStage::download(const VersionList::Pack& pack, PatchPack::Versions versions,
                            const std::string& file) {
    m_status.totalSize = pack.size;
    begin(PatcherStage_Update, "downloading resources");
    struct Download {
        const PatcherStage& stage;
        const std::int64_t size;
        bool isTooLong = false;
    };
    const PatcherDownloadCallback callback{.OnProgressChange = [](void* param, std::int64_t finishedSize) {
        auto& [stage, size, isTooLong] = *static_cast<Download*>(param);
        stage.showProgress(static_cast<double>(finishedSize) /
                           static_cast<double>(std::max<std::int64_t>(size, 1)));
        isTooLong = finishedSize > size;
        return !isTooLong && !stage.m_status.isCanceled;
    }};
    for (const std::string& address : m_settings.addresses) {
        const std::string url =
            fmt::format("{}/{}/{}{}_{}{}", address, m_settings.project, m_settings.packprefix, versions.from,
                        versions.to, m_settings.packext);
        Download download{*this, pack.size};
        const bool isThere =
            m_host.downloadFileResumable(url.c_str(), file.c_str(), pack.md5.c_str(), &download, callback);
        endIfCanceled();
        if (isThere) return showProgress(1), true;
        if (!download.isTooLong) continue;
        log(LogType::Warning, fmt::format("the server sends more than the announced {} bytes", pack.size));
        const fs::path cache = fs::path(file).parent_path(); // where only this pack's files are left
        fs::remove_all(cache);
        fs::create_directories(cache);
    }
    if (m_settings.addresses.empty()) log(LogType::Warning, "there is no address to download resources from");
    return false;
}

PatcherResult PatcherStage::apply(const std::string& pack) {
    begin(PatcherStage_CheckLocalVersion, "checking resources");
    if (!m_folder.take(pack, progress())) return offerRetry("not enough room, try again?");
    begin(PatcherStage_Defrag, "applying update");
    m_folder.applyTakenPack(progress());
    m_status.localVersion = installedVersion();
    return Patcher_OK;
}

std::int32_t PatcherStage::installedVersion() const {
    return m_folder.versionOver(m_settings.baseOfUpdatedFolder());
}

// ---- The player

// A game that can't be played as it is leaves no choice.
bool PatcherStage::agrees(const char* question) const {
    const bool must = isBelowMinimum();
    const std::int32_t answer =
        m_host.popMessageBox(m_settings.texts[question].c_str(), must ? PatcherBox_OK : PatcherBox_YesNo);
    endIfCanceled();
    return answer == (must ? PatcherAnswer_OK : PatcherAnswer_Yes);
}

void PatcherStage::begin(PatcherStageKind stage, const char* status) {
    endIfCanceled();
    m_status.stage = PatcherStage_None; // so that no stage is seen with the progress of another
    showProgress(0);
    m_host.setStatusText(m_settings.texts[status].c_str());
    m_status.stage = stage;
}

void PatcherStage::showProgress(double fraction) const {
    fraction = std::clamp(fraction, 0.0, 1.0);
    m_host.setCurrentProgress(fraction);
    m_host.setTotalProgress(std::lerp(m_progressBegin, m_progressEnd, fraction));
}

ResourceFolder::Progress PatcherStage::progress() const {
    return [this](double fraction) {
        endIfCanceled();
        showProgress(fraction);
    };
}

void PatcherStage::endIfCanceled() const {
    if (m_status.isCanceled) throw Canceled();
}

} // namespace OrvelMobile
