#pragma once

#include "native/StringTable.h"
#include "native/patcher/PatcherApi.h"
#include "native/patcher/ResourceFolder.h"
#include "native/patcher/VersionList.h"

#include <atomic>

namespace OrvelMobile {

// What the patcher keeps of its configuration.
struct PatcherSettings {
    std::int32_t minimumVersion;
    ResourceFolder::Base base;
    std::string resourcePath, previewResourcePath, cachePath;
    std::string packprefix, packext, project;
    std::string versionList;
    bool previewMode;
    std::vector<std::string> addresses;
    PatcherSpace::StringTable texts;

    // In preview mode updates go to the preview's folder, and the assets folder is the base of that.
    ResourceFolder updatedFolder() const {
        return ResourceFolder(previewMode ? previewResourcePath : resourcePath);
    }
    ResourceFolder::Base baseOfUpdatedFolder() const;
};

// What a stage shares with other threads.
struct PatcherStatus {
    std::atomic<PatcherStageKind> stage = PatcherStage_None;
    std::atomic<std::int64_t> totalSize = 0;
    std::atomic<std::int32_t> localVersion = -1, serverVersion = -1;
    std::atomic<bool> isCanceled = false;
};

// One run of the patcher, on its own copy of the settings. A failure is an exception.
class PatcherStage {
public:
    struct Canceled : std::exception {};

    PatcherStage(PatcherSettings settings, const PatcherHost& host, PatcherStatus& status);

    PatcherResult initResource();
    PatcherResult autoUpdate();
    PatcherResult localUpdate(const std::string& pack, double progressBegin, double progressEnd);
    PatcherResult fullCheck();

private:
    PatcherResult updateToNewest();
    bool hasRoomFor(const VersionList::Pack& pack, const std::string& file) const;
    bool mayUseNetwork() const;
    bool download(const VersionList::Pack& pack, PatchPack::Versions versions, const std::string& file);
    PatcherResult apply(const std::string& pack);
    std::string clearCacheFor(PatchPack::Versions versions) const; // gives the place of that pack in it

    std::int32_t installedVersion() const;
    bool isBelowMinimum() const { return installedVersion() < m_settings.minimumVersion; }
    bool agrees(const char* question) const;
    PatcherResult offerRetry(const char* question) const {
        return agrees(question) ? Patcher_Restart : Patcher_Cancel;
    }

    void begin(PatcherStageKind stage, const char* status);
    void showProgress(double fraction) const;
    ResourceFolder::Progress progress() const; // shows it, and breaks off when the stage is cancelled
    void endIfCanceled() const;

    const PatcherSettings m_settings;
    const PatcherHost m_host;
    PatcherStatus& m_status;
    ResourceFolder m_folder;
    double m_progressBegin = 0, m_progressEnd = 1;
};

} // namespace OrvelMobile
