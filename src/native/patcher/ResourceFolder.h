#pragma once

#include "native/patcher/PatchPack.h"

#include <filesystem>

namespace OrvelMobile {

// The packages that updates have brought into one folder of the assets, and their version. Wherever a change
// is cut off, the next `prepare` leaves all of the old files or all of the new ones. What fails is an
// exception.
class ResourceFolder {
public:
    explicit ResourceFolder(const std::string& folder);

    // What lies below these packages, and answers for the files that they lack.
    struct Base {
        std::int32_t version;
        bool canDowngrade; // one that is older than they need makes them start over
    };
    struct Version {
        std::int32_t version;
        std::int32_t base; // that they need
    };
    using Progress = std::function<void(double fraction)>; // may throw, to break off

    bool hasVersionFile() const;
    std::optional<Version> readVersion() const;
    std::int32_t versionOver(Base base) const; // 0 when they don't go with that base

    // Finishes an update that was decided, and leaves packages that open.
    void prepare(Base base, const Progress& progress);

    // Moves a pack in once every content is checked: from then on the update is decided. One that is refused
    // is deleted, and an exception. False when there is no room to apply it.
    bool take(const std::string& pack, const Progress& progress);
    void applyTakenPack(const Progress& progress);

    // Reads every content. At a damaged one it starts over, and throws.
    void verify(Base base, const Progress& progress);

private:
    std::string packagePath(std::string_view name) const;
    std::vector<std::string> packageNames() const; // of those that must be there, and those that are
    std::vector<std::string> packagesThatDontOpen() const;
    std::optional<std::string> takenPack() const;
    bool canBeFinished(const std::string& pack, const Progress& progress) const;
    std::int64_t roomToApply(const PatchPack& pack) const;
    bool isPlayed() const;

    void append(const std::string& name, const std::vector<PatchPack::Entry>& entries,
                const std::function<void(std::int64_t)>& done);
    void writeVersion(Version version);
    void deleteVersion();
    void startOver(Base base);

    std::filesystem::path m_folder, m_packages, m_versionFile;
};

std::int64_t roomIn(const std::filesystem::path& folder); // for an update, which leaves some to spare

} // namespace OrvelMobile
