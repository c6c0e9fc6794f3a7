#include "native/PackFs.h"

#include "native/File.h"
#include "native/NativeLog.h"
#include "native/Paths.h"

#include <filesystem>
#include <mutex>

namespace OrvelMobile {
namespace {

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

bool PackFs::initLayer(int layer, std::string folder, bool allowSeparateFiles) {
    std::error_code error;
    const bool missing = !std::filesystem::is_directory(folder, error);
    const std::lock_guard lock(m_mutex);
    if (layer < 0 || layer > static_cast<int>(m_layers.size())) return false;
    if (layer == static_cast<int>(m_layers.size())) m_layers.emplace_back();
    m_layers[layer] = {std::move(folder), allowSeparateFiles, missing};
    return true;
}

bool PackFs::insertLayer(int layer, std::string folder, bool allowSeparateFiles) {
    std::error_code error;
    const bool missing = !std::filesystem::is_directory(folder, error);
    const std::lock_guard lock(m_mutex);
    if (layer < 0 || layer > static_cast<int>(m_layers.size())) return false;
    m_layers.insert(m_layers.begin() + layer, {std::move(folder), allowSeparateFiles, missing});
    return true;
}

bool PackFs::setReadOnly(int layer, bool readOnly) {
    const std::lock_guard lock(m_mutex);
    if (layer < 0 || layer >= static_cast<int>(m_layers.size())) return false;
    m_layers[layer].readOnly = readOnly;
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

std::optional<FileLocation> PackFs::find(std::string_view path) const {
    for (const Layer& layer : m_layers) {
        if (!layer.allowSeparateFiles || (layer.readOnly && layer.missing)) continue;
        const auto relative = inside(withoutFolder(path, layer.folder));
        if (!relative || relative->empty()) continue;
        if (auto file = findLoose(layer.folder, *relative)) return FileLocation{std::move(*file)};
    }
    return {};
}

bool PackFs::exists(std::string_view path) const {
    const std::shared_lock lock(m_mutex);
    return find(path).has_value();
}

std::optional<FileLocation> PackFs::locate(std::string_view path) const {
    const std::shared_lock lock(m_mutex);
    return find(path);
}

std::optional<std::string> PackFs::readAll(std::string_view path) const {
    const auto location = locate(path);
    if (!location) return {};
    try {
        return File(location->file).readAll();
    } catch (const std::exception& failure) {
        log(LogType::Error, failure.what());
        return {};
    }
}

} // namespace OrvelMobile
