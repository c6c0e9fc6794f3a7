/*
 * Looks up files through an ordered list of layers, each a folder with packages mounted in it; the
 * first layer that has a path answers. All lookups go through search(), and all changes to a
 * single layer through change(), which holds the lock only for the change itself. Slow work such
 * as opening, creating or flushing packages is done on a copy of the layer, outside of the lock. A
 * layer marked as a cache answers only with copies that match what a later layer holds, or that no
 * later layer has. Recording has a mutex of its own.
 */
#include "native/PackFs.h"

#include "native/NativeLog.h"
#include "native/Paths.h"
#include "util/Exceptions.h"
#include "util/StringUtility.h"

#include <filesystem>
#include <fmt/format.h>
#include <utility>

namespace OrvelMobile {
namespace {

namespace fs = std::filesystem;

std::string_view withoutFolder(std::string_view path, std::string_view folder) {
    if (folder.ends_with('/')) folder.remove_suffix(1);
    // The slash has to follow directly, or a longer name would match as well. With the folder
    // "data", "data/a" becomes "/a" and "database/a" stays as it is.
    const bool isFull = path.size() > folder.size() && path[folder.size()] == '/' && path.starts_with(folder);
    return isFull ? path.substr(folder.size()) : path;
}

} // namespace

PackFs& PackFs::shared() {
    static PackFs packs;
    return packs;
}

// Changes a layer; with `more` = 1 it may be the one behind the last. Logs only after the lock, and so frees
// what the change throws out: both may call back.
template <class Change> bool PackFs::change(int layer, int more, Change change) {
    {
        const std::lock_guard lock(m_mutex);
        if (layer >= 0 && layer < static_cast<int>(m_layers.size()) + more)
            return change(m_layers.begin() + layer), true;
    }
    log(LogType::Error, fmt::format("there is no layer {}", layer));
    return false;
}

PackFs::Layer PackFs::makeLayer(std::string folder, bool allowSeparateFiles) {
    if (folder.empty()) folder.push_back('.');
    std::error_code error;
    // Looked up once, before any lock. An asset folder isn't on the disk and never counts as
    // missing.
    const bool missing = !folder.starts_with(AssetFiles::scheme) && !fs::is_directory(folder, error);
    return {std::move(folder), allowSeparateFiles, missing};
}

bool PackFs::initLayer(int layer, std::string folder, bool allowSeparateFiles) {
    Layer made = makeLayer(std::move(folder), allowSeparateFiles);
    return change(layer, 1, [&](auto at) {
        // Adding a layer invalidates the iterator, so the new one is taken.
        if (at == m_layers.end()) at = m_layers.emplace(at);
        // The replaced layer goes out through `made`, and its packages are freed after change()
        // has given back the lock.
        std::swap(*at, made);
    });
}

bool PackFs::insertLayer(int layer, std::string folder, bool allowSeparateFiles) {
    Layer made = makeLayer(std::move(folder), allowSeparateFiles);
    // The layers from this number on move up by one.
    return change(layer, 1, [&](auto at) { m_layers.insert(at, std::move(made)); });
}

bool PackFs::setReadOnly(int layer, bool readOnly) {
    return change(layer, 0, [&](auto at) { at->readOnly = readOnly; });
}

bool PackFs::setKeepFullPath(int layer, bool keep) {
    return change(layer, 0, [&](auto at) { at->keepsFullPath = keep; });
}

bool PackFs::makeCache(int layer) {
    return change(layer, 0, [&](auto at) { at->isCache = true; });
}

int PackFs::layerCount() const {
    const std::shared_lock lock(m_mutex);
    return static_cast<int>(m_layers.size());
}

void PackFs::removeLayers() {
    // Declared before the guard, so the layers are freed only once the lock is released.
    std::vector<Layer> removed;
    const std::lock_guard lock(m_mutex);
    removed.swap(m_layers);
    m_damagedCopies.clear();
}

std::optional<PackFs::Layer> PackFs::copyOf(int layer) {
    std::optional<Layer> copy;
    change(layer, 0, [&](auto at) { copy = *at; });
    return copy;
}

void PackFs::setVariant(std::string name) {
    const std::lock_guard lock(m_mutex);
    m_variant = std::move(name);
}

std::string PackFs::variantOf(const std::string& file) const {
    const std::shared_lock lock(m_mutex);
    // The variant goes before the extension: "ui/main.pak" with the variant "hd" becomes
    // "ui/main.hd.pak".
    return m_variant.empty()
               ? ""
               : fs::path(file).replace_extension(m_variant + fs::path(file).extension().string());
}

// Null when there is no such package.
std::shared_ptr<Package> PackFs::open(const std::string& folder, std::string_view file) const {
    const auto relative = inside(file);
    if (!relative || relative->empty()) return nullptr;
    auto path =
        folder.starts_with(AssetFiles::scheme) ? folder + '/' + *relative : findLoose(folder, *relative);
    if (!path || !assets.find(*path)) return nullptr;
    // The package gets its parts through `assets`, so they may lie on the disk or in an asset
    // source. The function holds `this`, so this object must still be there whenever it is called.
    return std::make_shared<Package>(*path, [this](const std::string& part) {
        const auto found = assets.find(part);
        return found ? found->open() : throw IOException(fmt::format("\"{}\" is missing", part));
    });
}

bool PackFs::mount(int layer, std::string_view virtualFolder, std::shared_ptr<Package> package) {
    const auto folder = unify(virtualFolder);
    return folder && change(layer, 0, [&](auto at) {
               // The newest mount comes first and hides the same paths in older ones.
               // keepsFullPath is copied here, so changing it later affects only packages mounted
               // from then on.
               at->mounts.insert(at->mounts.begin(), {*folder, at->keepsFullPath, std::move(package)});
           });
}

bool PackFs::openPackage(int layer, const std::string& file, std::string_view virtualFolder) {
    const auto at = copyOf(layer);
    return at && attempt("open the package", file, [&] {
               const auto package = open(at->folder, file);
               // Both are opened before either is mounted, so an exception from the variant leaves
               // the layer unchanged.
               const auto variant = open(at->folder, variantOf(file));
               return package && mount(layer, virtualFolder, package) &&
                      (!variant || mount(layer, virtualFolder, variant));
           });
}

bool PackFs::createPackage(int layer, const std::string& file, std::string_view virtualFolder) {
    const auto at = copyOf(layer);
    return at && attempt("create the package", file, [&] {
               const auto relative = inside(file);
               // Thrown inside attempt(), so the refusal is logged and becomes false.
               if (at->readOnly || !relative) throw IOException("this layer may not be written there");
               Package::create(at->folder + '/' + *relative);
               return mount(layer, virtualFolder, open(at->folder, *relative));
           });
}

bool PackFs::flush(const Layer& layer) {
    bool done = true;
    // With &= the attempt runs even after an earlier one failed, so one bad package doesn't keep
    // the others from being flushed.
    for (const Mount& mount : layer.mounts)
        done &= attempt("flush the package of", mount.folder, [&] { return mount.package->flush(), true; });
    return done;
}

bool PackFs::flushLayer(int layer) {
    const auto at = copyOf(layer);
    return at && flush(*at);
}

void PackFs::closePackages() {
    std::vector<std::vector<Mount>> closed;
    for (int layer = 0; layer < layerCount(); ++layer) {
        flushLayer(layer);
        // The mounts are collected in `closed` and freed at the end, outside of the lock. Flushing
        // comes first, while the layer still lists them.
        change(layer, 0, [&](auto at) { closed.push_back(std::exchange(at->mounts, {})); });
    }
}

bool PackFs::hasPackagesOf(const std::string& folder) const {
    const std::shared_lock lock(m_mutex);
    std::error_code error;
    for (const Layer& layer : m_layers)
        for (const Mount& mount : layer.mounts)
            if (fs::equivalent(fs::path(mount.package->path()).parent_path(), folder, error)) return true;
    return false;
}

std::optional<std::string_view> PackFs::Mount::nameOf(std::string_view path) const {
    // The slash keeps a mount at "ui" from answering for "uix/a.png". For "ui/a.png" the name in
    // the package is "a.png", or the full path if the mount keeps it.
    if (!folder.empty() && !(path.starts_with(folder) && path.substr(folder.size()).starts_with('/')))
        return {};
    return keepsFullPath || folder.empty() ? path : path.substr(folder.size() + 1);
}

std::optional<PackedContent> PackFs::Layer::findPacked(std::string_view path) const {
    for (const Mount& mount : mounts)
        if (const auto name = mount.nameOf(path))
            if (auto content = mount.package->find(*name)) return content;
    return {};
}

std::optional<FoundFile> PackFs::findSeparate(const std::string& folder, std::string_view path) const {
    const auto relative = inside(withoutFolder(path, folder));
    if (!relative || relative->empty()) return {};
    // The folder may itself be an asset path, and then the numbered sources are asked instead of
    // the disk.
    if (folder.starts_with(AssetFiles::scheme)) return assets.find(folder + '/' + *relative);
    auto file = findLoose(folder, *relative);
    return file ? std::optional(FoundFile{std::move(*file)}) : std::nullopt;
}

std::optional<FoundFile> PackFs::search(std::string_view path) const {
    if (path.starts_with(AssetFiles::scheme)) return assets.find(path);
    // A path that can't be unified has no name in packages, but separate files are still tried.
    const auto name = unify(path);
    const std::shared_lock lock(m_mutex);
    std::optional<PackedContent> copy;
    for (const Layer& layer : m_layers) {
        // A separate file comes before the packages of its layer. A read-only layer whose folder
        // was missing is skipped without asking the disk; a writable one may have got its folder
        // since.
        if (layer.allowSeparateFiles && !(layer.readOnly && layer.missing))
            if (auto file = findSeparate(layer.folder, path)) return file;
        auto content = name ? layer.findPacked(*name) : std::nullopt;
        if (!content) continue;
        if (layer.isCache) {
            // A copy is only remembered, as a layer behind may hold newer content. One that is
            // known to be damaged is passed over.
            if (!m_damagedCopies.contains(*name)) copy = std::move(content);
        } else if (copy && copy->digest == content->digest && copy->size == content->size) {
            return FoundFile{{}, std::move(copy), std::move(content)};
        } else {
            return FoundFile{{}, std::move(content)};
        }
    }
    // Nothing behind the cache has the path, so the copy is returned without an original.
    return copy ? std::optional(FoundFile{{}, std::move(copy)}) : std::nullopt;
}

// A copy that turns out to be damaged is passed over from then on, until it is made again.
std::string PackFs::read(std::string_view path, const FoundFile& file) const {
    try {
        return file.read();
    } catch (const IOException& failure) {
        // Without an original there is nothing to fall back on, so the caller gets the failure.
        if (!file.original) throw;
        log(LogType::Warning, fmt::format("cannot read the cached copy of {}: {}", path, failure.what()));
    }
    {
        const std::lock_guard lock(m_mutex);
        m_damagedCopies.insert(*unify(path));
    }
    return file.original->read();
}

bool PackFs::exists(std::string_view path) const { return search(path).has_value(); }

std::optional<FoundFile> PackFs::find(std::string_view path) const {
    auto found = search(path);
    // exists() calls search() directly, so merely asking for a file doesn't record it.
    if (found && m_isRecording) {
        const std::lock_guard lock(m_recordMutex);
        m_recorded.insert(StringUtility::UnifyPath(std::string(path)));
    }
    return found;
}

std::optional<FileLocation> PackFs::locate(std::string_view path) const {
    auto found = find(path);
    if (!found) return {};
    if (!found->packed) return FileLocation{std::move(found->loose)};
    const FileRange& stored = found->packed->stored;
    // Offset and length are those of the stored bytes. For compressed content the length is
    // therefore not that of the file once unpacked.
    return FileLocation{stored.file->path(), stored.offset, stored.length, found->packed->compressed()};
}

std::optional<std::string> PackFs::readAll(std::string_view path) const {
    std::optional<std::string> content;
    attempt("read", path, [&] {
        // A missing file leaves `content` empty without a log entry, since the action still
        // returns true. A failed read is logged and gives nothing too.
        if (const auto found = find(path)) content = read(path, *found);
        return true;
    });
    return content;
}

bool PackFs::uncompressToLayer(std::string_view path, int layer) {
    const auto found = search(path);
    const auto at = copyOf(layer);
    if (!found || !at || at->readOnly) return false;
    // A loose file or one stored uncompressed needs no copy, so this is already a success.
    if (!found->packed || !found->packed->compressed()) return true;
    const auto name = unify(path);
    // The first mount whose folder covers the path takes the copy. Without such a mount the result
    // is false.
    for (const Mount& mount : at->mounts)
        if (const auto inMount = mount.nameOf(*name))
            return attempt("uncompress", path, [&] {
                mount.package->add(*inMount, found->packed->read(), false);
                // The lock is taken only after the slow add. The name leaves the damaged ones only
                // if that add didn't throw, and search() then uses the copy again.
                const std::lock_guard lock(m_mutex);
                m_damagedCopies.erase(*name);
                return true;
            });
    return false;
}

void PackFs::startRecording() {
    const std::lock_guard lock(m_recordMutex);
    m_recorded.clear();
    m_isRecording = true;
}

bool PackFs::finishRecording(const std::string& file) {
    std::string lines;
    {
        const std::lock_guard lock(m_recordMutex);
        m_isRecording = false;
        // The lines are gathered under the lock and written after it, so lookups that record don't
        // wait for the disk.
        for (const std::string& path : m_recorded) lines += path + '\n';
    }
    return attempt("write", file, [&] { return replaceFile(file, lines), true; });
}

} // namespace OrvelMobile
