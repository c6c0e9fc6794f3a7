#include "native/PackFs.h"

#include "native/NativeLog.h"
#include "native/Paths.h"
#include "util/Exceptions.h"
#include "util/StringUtility.h"

#include <filesystem>
#include <fmt/format.h>

namespace OrvelMobile {
namespace {

namespace fs = std::filesystem;

std::string_view withoutFolder(std::string_view path, std::string_view folder) {
    if (folder.ends_with('/')) folder.remove_suffix(1);
    const bool isFull = path.size() > folder.size() && path[folder.size()] == '/' && path.starts_with(folder);
    return isFull ? path.substr(folder.size()) : path;
}

} // namespace

PackFs& PackFs::shared() {
    static PackFs packs;
    return packs;
}

PackFs::Layer PackFs::makeLayer(std::string folder, bool allowSeparateFiles) {
    std::error_code error;
    const bool missing = !folder.starts_with(AssetFiles::scheme) && !fs::is_directory(folder, error);
    return {std::move(folder), allowSeparateFiles, missing};
}

bool PackFs::initLayer(int layer, std::string folder, bool allowSeparateFiles) {
    Layer made = makeLayer(std::move(folder), allowSeparateFiles);
    const std::lock_guard lock(m_mutex);
    if (layer < 0 || layer > static_cast<int>(m_layers.size())) return false;
    if (layer == static_cast<int>(m_layers.size())) m_layers.emplace_back();
    m_layers[layer] = std::move(made);
    return true;
}

bool PackFs::insertLayer(int layer, std::string folder, bool allowSeparateFiles) {
    Layer made = makeLayer(std::move(folder), allowSeparateFiles);
    const std::lock_guard lock(m_mutex);
    if (layer < 0 || layer > static_cast<int>(m_layers.size())) return false;
    m_layers.insert(m_layers.begin() + layer, std::move(made));
    return true;
}

bool PackFs::setReadOnly(int layer, bool readOnly) {
    const std::lock_guard lock(m_mutex);
    if (layer < 0 || layer >= static_cast<int>(m_layers.size())) return false;
    m_layers[layer].readOnly = readOnly;
    return true;
}

bool PackFs::setKeepFullPath(int layer, bool keep) {
    const std::lock_guard lock(m_mutex);
    if (layer < 0 || layer >= static_cast<int>(m_layers.size())) return false;
    m_layers[layer].keepsFullPath = keep;
    return true;
}

int PackFs::layerCount() const {
    const std::shared_lock lock(m_mutex);
    return static_cast<int>(m_layers.size());
}

void PackFs::removeLayers() {
    const std::lock_guard lock(m_mutex);
    m_layers.clear();
}

std::optional<PackFs::Layer> PackFs::layerAt(int layer) const {
    const std::shared_lock lock(m_mutex);
    if (layer < 0 || layer >= static_cast<int>(m_layers.size())) return {};
    return m_layers[layer];
}

void PackFs::setVariant(std::string name) {
    const std::lock_guard lock(m_mutex);
    m_variant = std::move(name);
}

std::string PackFs::variantOf(const std::string& file) const {
    const std::shared_lock lock(m_mutex);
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
    return std::make_shared<Package>(*path, [this](const std::string& part) {
        const auto found = assets.find(part);
        return found ? found->open() : throw IOException(fmt::format("\"{}\" is missing", part));
    });
}

bool PackFs::mount(int layer, std::string_view virtualFolder, std::shared_ptr<Package> package) {
    const auto folder = unify(virtualFolder);
    const std::lock_guard lock(m_mutex);
    if (!folder || layer >= static_cast<int>(m_layers.size())) return false;
    std::vector<Mount>& mounts = m_layers[layer].mounts;
    mounts.insert(mounts.begin(), {*folder, m_layers[layer].keepsFullPath, std::move(package)});
    return true;
}

bool PackFs::openPackage(int layer, const std::string& file, std::string_view virtualFolder) {
    const auto at = layerAt(layer);
    return at && attempt("open the package", file, [&] {
               const auto package = open(at->folder, file);
               const auto variant = open(at->folder, variantOf(file));
               return package && mount(layer, virtualFolder, package) &&
                      (!variant || mount(layer, virtualFolder, variant));
           });
}

bool PackFs::createPackage(int layer, const std::string& file, std::string_view virtualFolder) {
    const auto at = layerAt(layer);
    return at && attempt("create the package", file, [&] {
               const auto relative = inside(file);
               if (at->readOnly || !relative) throw IOException("this layer may not be written there");
               Package::create(at->folder + '/' + *relative);
               return mount(layer, virtualFolder, open(at->folder, *relative));
           });
}

bool PackFs::flush(const Layer& layer) {
    bool done = true;
    for (const Mount& mount : layer.mounts)
        done &= attempt("flush the package of", mount.folder, [&] { return mount.package->flush(), true; });
    return done;
}

bool PackFs::flushLayer(int layer) {
    const auto at = layerAt(layer);
    return at && flush(*at);
}

void PackFs::closePackages() {
    for (int layer = 0; layer < layerCount(); ++layer) flushLayer(layer);
    const std::lock_guard lock(m_mutex);
    for (Layer& layer : m_layers) layer.mounts.clear();
}

std::optional<std::string_view> PackFs::Mount::nameOf(std::string_view path) const {
    if (!folder.empty() && !(path.starts_with(folder) && path.substr(folder.size()).starts_with('/')))
        return {};
    return keepsFullPath || folder.empty() ? path : path.substr(folder.size() + 1);
}

std::optional<FoundFile> PackFs::findSeparate(const std::string& folder, std::string_view path) const {
    const auto relative = inside(withoutFolder(path, folder));
    if (!relative || relative->empty()) return {};
    if (folder.starts_with(AssetFiles::scheme)) return assets.find(folder + '/' + *relative);
    auto file = findLoose(folder, *relative);
    return file ? std::optional(FoundFile{std::move(*file)}) : std::nullopt;
}

std::optional<FoundFile> PackFs::search(std::string_view path) const {
    if (path.starts_with(AssetFiles::scheme)) return assets.find(path);
    const auto name = unify(path);
    const std::shared_lock lock(m_mutex);
    for (const Layer& layer : m_layers) {
        if (layer.allowSeparateFiles && !(layer.readOnly && layer.missing))
            if (auto file = findSeparate(layer.folder, path)) return file;
        for (const Mount& mount : layer.mounts)
            if (const auto inMount = name ? mount.nameOf(*name) : std::nullopt)
                if (auto content = mount.package->find(*inMount)) return FoundFile{{}, std::move(content)};
    }
    return {};
}

bool PackFs::exists(std::string_view path) const { return search(path).has_value(); }

std::optional<FoundFile> PackFs::find(std::string_view path) const {
    auto found = search(path);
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
    return FileLocation{stored.file->path(), stored.offset, stored.length, found->packed->compressed()};
}

std::optional<std::string> PackFs::readAll(std::string_view path) const {
    std::optional<std::string> content;
    attempt("read", path, [&] {
        if (const auto found = find(path)) content = found->read();
        return true;
    });
    return content;
}

bool PackFs::uncompressToLayer(std::string_view path, int layer) {
    const auto found = search(path);
    const auto at = layerAt(layer);
    if (!found || !at || at->readOnly) return false;
    if (!found->packed || !found->packed->compressed()) return true;
    const auto name = unify(path);
    for (const Mount& mount : at->mounts)
        if (const auto inMount = mount.nameOf(*name))
            return attempt("uncompress", path, [&] {
                mount.package->add(*inMount, found->packed->read(), false);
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
    const std::lock_guard lock(m_recordMutex);
    m_isRecording = false;
    return attempt("write", file, [&] {
        std::string lines;
        for (const std::string& path : m_recorded) lines += path + '\n';
        replaceFile(file, lines);
        return true;
    });
}

} // namespace OrvelMobile
