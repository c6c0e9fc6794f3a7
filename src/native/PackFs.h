#pragma once

#include <cstdint>
#include <optional>
#include <shared_mutex>
#include <string>
#include <string_view>
#include <vector>

namespace OrvelMobile {

// Where a file lies on the disk, for those who open it there themselves.
struct FileLocation {
    std::string file;
    std::int64_t offset = 0;
    std::int64_t length = -1; // negative: a loose file, and all of it
    bool compressed = false;  // can only be read whole
};

// The game's files: an ordered list of layers, each of them a folder on the disk. The first layer that holds
// a path answers. Paths may be written in any letter case and with either slash; a path that starts with a
// layer's own folder is one inside it, and none leads out of it. All of this is safe on any thread.
class PackFs {
public:
    static PackFs& shared(); // the one that the game runs on

    // Layers are counted from 0, without gaps. Setting one up again empties it; inserting one moves those
    // behind it. False when there can be no such layer.
    bool initLayer(int layer, std::string folder, bool allowSeparateFiles);
    bool insertLayer(int layer, std::string folder, bool allowSeparateFiles);
    bool setReadOnly(int layer, bool readOnly);
    int layerCount() const;
    void removeLayers();

    bool exists(std::string_view path) const;
    std::optional<FileLocation> locate(std::string_view path) const;
    // Nothing when no layer holds the path, or when the file is damaged: the log then says why.
    std::optional<std::string> readAll(std::string_view path) const;

private:
    struct Layer {
        std::string folder;
        bool allowSeparateFiles;
        bool missing; // there was no such folder at set-up
        bool readOnly = false;
    };

    std::optional<FileLocation> find(std::string_view path) const;

    mutable std::shared_mutex m_mutex;
    std::vector<Layer> m_layers;
};

} // namespace OrvelMobile
