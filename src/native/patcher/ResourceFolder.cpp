#include "native/patcher/ResourceFolder.h"

#include "native/NativeLog.h"
#include "native/PackFs.h"
#include "native/PackageNames.h"
#include "util/ParseNumber.h"

#include <fmt/format.h>
#include <pugixml.hpp>
#include <set>

namespace fs = std::filesystem;

namespace OrvelMobile {
namespace {

// Whether reading finds something damaged, which the log then names.
bool findsDamage(const std::function<void()>& read) try {
    read();
    return false;
} catch (const Unavailable&) {
    throw;
} catch (const IOException& failure) {
    log(LogType::Warning, std::string(failure.message()));
    return true;
}

// Turns the sizes of blocks into the share of all of them that is done.
std::function<void(std::int64_t)> shareOf(std::int64_t total, const ResourceFolder::Progress& progress) {
    progress(0);
    return [&progress, total = std::max<std::int64_t>(total, 1),
            done = std::int64_t{0}](std::int64_t bytes) mutable {
        progress(static_cast<double>(done += bytes) / static_cast<double>(total));
    };
}

bool holds(const Package& package, const PatchPack::Entry& entry) {
    const auto present = package.find(entry.name);
    return present && present->size == entry.content.size && present->digest == entry.content.digest;
}

PatchPack verifiedPack(const std::string& path, const ResourceFolder::Progress& progress) {
    PatchPack pack(path);
    pack.verify(shareOf(pack.storedSize(), progress));
    return pack;
}

} // namespace

std::int64_t roomIn(const fs::path& folder) {
    return static_cast<std::int64_t>(fs::space(folder).available) - (10 << 20);
}

ResourceFolder::ResourceFolder(const std::string& folder)
    : m_folder(folder), m_packages(m_folder / "package"), m_versionFile(m_packages / "version.xml") {}

// ---- What is there

bool ResourceFolder::hasVersionFile() const {
    std::error_code error;
    return fs::exists(m_versionFile, error);
}

std::optional<ResourceFolder::Version> ResourceFolder::readVersion() const {
    std::string text;
    if (!fs::exists(m_versionFile) || findsDamage([&] { text = FileRange::wholeOf(m_versionFile).read(); }))
        return {};
    pugi::xml_document document;
    const pugi::xml_parse_result result = document.load_buffer(text.data(), text.size());
    if (result.status == pugi::status_out_of_memory) throw std::bad_alloc();
    if (!result) return {};
    const auto number = [&](const char* name) {
        return parseBareNumber<std::int32_t>(document.document_element().attribute(name).value())
            .value_or(-1);
    };
    const Version stored{number("version"), number("base")};
    return stored.version >= 0 && stored.base >= 0 ? std::optional(stored) : std::nullopt;
}

std::int32_t ResourceFolder::versionOver(Base base) const {
    const auto stored = readVersion();
    return stored && stored->base <= base.version && base.version <= stored->version ? stored->version : 0;
}

std::string ResourceFolder::packagePath(std::string_view name) const {
    return m_folder / PackageNames::fileOf(name);
}

std::vector<std::string> ResourceFolder::packageNames() const {
    std::set<std::string> names(std::begin(PackageNames::required), std::end(PackageNames::required));
    for (const fs::path& file : fs::directory_iterator(m_packages))
        if (file.extension() == ".png" && PackageNames::isPackage(file.stem().string()))
            names.insert(file.stem());
    return {names.begin(), names.end()};
}

std::vector<std::string> ResourceFolder::packagesThatDontOpen() const {
    std::vector<std::string> names = packageNames();
    std::erase_if(names, [&](const std::string& name) {
        const std::string path = packagePath(name);
        return fs::exists(path) && !findsDamage([&] { const Package opened(path); });
    });
    return names;
}

std::optional<std::string> ResourceFolder::takenPack() const {
    for (const fs::path& file : fs::directory_iterator(m_packages))
        if (PatchPack::Versions::ofFile(file)) return file;
    return {};
}

// Its digest was checked before it was taken, but that may be long ago.
bool ResourceFolder::canBeFinished(const std::string& pack, const Progress& progress) const {
    const auto stored = readVersion();
    return stored && PatchPack::Versions::ofFile(pack)->from <= stored->version &&
           packagesThatDontOpen().empty() && !findsDamage([&] { verifiedPack(pack, progress); });
}

// A running game opens contents by file and offset: its packages may grow, but must not be made anew.
bool ResourceFolder::isPlayed() const { return PackFs::shared().hasPackagesOf(m_packages); }

// ---- Changes

void ResourceFolder::prepare(Base base, const Progress& progress) {
    fs::create_directories(m_packages);
    while (const auto pack = takenPack()) {
        if (canBeFinished(*pack, progress)) {
            applyTakenPack(progress);
        } else {
            deleteVersion();
            deleteFile(*pack);
        }
    }

    // Packages that are played stay, and so do all without a base, whose version may only be unreadable
    // today. They count as version 0 for as long as they don't go with the base.
    const auto stored = readVersion();
    const std::vector<std::string> broken = packagesThatDontOpen();
    const bool isWhole = stored && broken.empty();
    const bool isOutdated =
        !isWhole || base.version > stored->version || (base.version < stored->base && base.canDowngrade);
    if (isOutdated && base.version > 0 && !isPlayed()) return startOver(base);
    if (isWhole) return;
    writeVersion({0, 0});
    for (const std::string& name : broken) Package::create(packagePath(name));
}

bool ResourceFolder::take(const std::string& pack, const Progress& progress) {
    std::optional<PatchPack> accepted;
    try {
        accepted = verifiedPack(pack, progress);
    } catch (const Unavailable&) {
        throw;
    } catch (const IOException&) {
        deleteFile(pack);
        throw;
    }
    if (roomIn(m_packages) < roomToApply(*accepted)) return false;
    fs::rename(pack, m_packages / fs::path(pack).filename());
    syncFolder(m_packages);
    return true;
}

// Each package that it touches writes its index anew. What that gains is at most the size of the pack's own.
std::int64_t ResourceFolder::roomToApply(const PatchPack& pack) const {
    std::int64_t bytes = pack.indexSize();
    for (const auto& [name, entries] : pack.entries()) {
        std::optional<Package> package;
        if (const std::string path = packagePath(name); fs::exists(path))
            bytes += package.emplace(path).indexSize();
        for (const PatchPack::Entry& entry : entries)
            if (!package || !holds(*package, entry)) bytes += entry.content.stored.length;
    }
    return bytes;
}

void ResourceFolder::applyTakenPack(const Progress& progress) {
    const auto path = takenPack();
    const auto stored = readVersion();
    if (!path || !stored)
        throw IOException(fmt::format("\"{}\" has lost its pack or its version", m_packages.string()));
    const PatchPack pack(*path);
    const auto done = shareOf(pack.storedSize(), progress);
    for (const auto& [name, entries] : pack.entries()) append(name, entries, done);
    progress(1);
    const PatchPack::Versions versions = *PatchPack::Versions::ofFile(*path);
    writeVersion({versions.to, versions.from == 0 ? 0 : stored->base});
    deleteFile(*path);
}

void ResourceFolder::append(const std::string& name, const std::vector<PatchPack::Entry>& entries,
                            const std::function<void(std::int64_t)>& done) {
    // A variant is only opened beside its package.
    for (const std::string& path : {packagePath(PackageNames::withoutVariant(name)), packagePath(name)})
        if (!fs::exists(path)) Package::create(path);
    Package package(packagePath(name));
    for (const PatchPack::Entry& entry : entries)
        if (holds(package, entry))
            done(entry.content.stored.length);
        else
            package.addStored(entry.name, entry.content, done);
    package.flush();
}

void ResourceFolder::verify(Base base, const Progress& progress) {
    const std::vector<std::string> names = packageNames();
    for (std::size_t i = 0; i < names.size(); ++i) {
        const auto readAll = [&] {
            const Package package(packagePath(names[i]));
            for (const std::string& name : package.names()) {
                const auto content = package.find(name);
                if (!content) throw IOException(fmt::format("\"{}\" has lost \"{}\"", package.path(), name));
                content->verify([&](std::int64_t) {
                    progress(static_cast<double>(i) / static_cast<double>(names.size()));
                });
            }
        };
        if (!findsDamage(readAll)) continue;
        if (!isPlayed()) startOver(base);
        throw IOException(fmt::format("\"{}\" was damaged", packagePath(names[i])));
    }
    progress(1);
}

// What the version speaks of is on the disk before it, and it is there before anything that follows.
void ResourceFolder::writeVersion(Version version) {
    syncFolder(m_packages);
    replaceFile(m_versionFile,
                fmt::format("<resources version=\"{}\" base=\"{}\"/>\n", version.version, version.base));
    syncFolder(m_packages);
}

void ResourceFolder::deleteVersion() {
    deleteFile(m_versionFile);
    syncFolder(m_packages);
}

void ResourceFolder::startOver(Base base) {
    deleteVersion();
    const std::vector<fs::path> files(fs::directory_iterator(m_packages), {});
    for (const fs::path& file : files)
        if (file.extension() == ".png") deleteFile(file);
    for (const std::string_view name : PackageNames::required) Package::create(packagePath(name));
    writeVersion({base.version, base.version});
}

} // namespace OrvelMobile
