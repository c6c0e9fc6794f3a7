/*
 * Finds files by path, either directly on the disk or, under the scheme, in numbered sources that
 * are each a package or a folder. The sources are asked from the highest number down, and the
 * first that holds the path answers. Lookups share the lock, while changes to the sources take it
 * alone. The result is a FoundFile, which reads or opens its bytes later, without that lock.
 */
#include "native/AssetFiles.h"

#include "native/Paths.h"
#include "util/Exceptions.h"

#include <filesystem>
#include <fmt/format.h>

namespace OrvelMobile {

std::string FoundFile::read() const { return packed ? packed->read() : FileRange::wholeOf(loose).read(); }

FileRange FoundFile::open() const {
    if (!packed) return FileRange::wholeOf(loose);
    // Bytes that are stored as they are can be handed out as a range of the package's own file.
    if (!packed->compressed()) return packed->stored;
    throw IOException(fmt::format("what \"{}\" holds at byte {} is compressed and cannot be opened in place",
                                  packed->stored.file->path(), packed->stored.offset));
}

void AssetFiles::setPackage(int number, const std::string& file) {
    // The package is opened before the lock is taken, so lookups don't wait for the disk, and one
    // that can't be opened leaves the earlier source of that number in place.
    auto package = std::make_shared<const Package>(file);
    const std::lock_guard lock(m_mutex);
    m_sources[number] = {{}, std::move(package)};
}

void AssetFiles::setFolder(int number, std::string folder) {
    const std::lock_guard lock(m_mutex);
    m_sources[number] = {std::move(folder), nullptr};
}

bool AssetFiles::remove(int number) {
    const std::lock_guard lock(m_mutex);
    return m_sources.erase(number) > 0;
}

std::optional<FoundFile> AssetFiles::find(std::string_view path) const {
    if (!path.starts_with(scheme)) {
        std::error_code error;
        // With the error code, a path that can't be examined counts as not found instead of
        // throwing. A folder isn't a file either.
        if (!std::filesystem::is_regular_file(path, error)) return {};
        return FoundFile{std::string(path)};
    }
    const auto relative = inside(path.substr(scheme.size()));
    if (!relative || relative->empty()) return {};
    // Packages are asked by the unified name, folders by the relative path as it was given.
    const std::string name = *unify(*relative);
    const std::shared_lock lock(m_mutex);
    for (const auto& [number, source] : m_sources) {
        if (source.package) {
            if (auto content = source.package->find(name)) return FoundFile{{}, std::move(content)};
        } else if (auto file = findLoose(source.folder, *relative)) {
            return FoundFile{std::move(*file)};
        }
    }
    return {};
}

} // namespace OrvelMobile
