#pragma once

#include "native/AssetFiles.h"

#include <atomic>
#include <set>

namespace OrvelMobile {

// Where a file lies on the disk, for those who open it there themselves.
struct FileLocation {
    std::string file;
    std::int64_t offset = 0;
    std::int64_t length = -1; // negative: a loose file, and all of it
    bool compressed = false;  // can only be read whole
};

// The game's files: an ordered list of layers, each of them a folder on the disk with packages and, where the
// layer allows it, loose files. The first layer that holds a path answers; in a layer a loose file comes
// first.
//
// Paths may be written in any letter case and with either slash. None leads out of its layer, and one that
// starts with a layer's own folder is the loose file there. "assets://X" is a file that came with the
// application, also as the folder of a layer.
//
// All of this is safe on any thread. What fails gives false or nothing, and unless the file is just not there
// the log says why.
class PackFs {
public:
    static PackFs& shared(); // the one that the game runs on

    // Layers are counted from 0, without gaps. Setting one up again empties it; inserting one moves those
    // behind it.
    bool initLayer(int layer, std::string folder, bool allowSeparateFiles);
    bool insertLayer(int layer, std::string folder, bool allowSeparateFiles);
    bool setReadOnly(int layer, bool readOnly);
    bool setKeepFullPath(int layer, bool keep); // names in its next packages include the virtual folder
    bool makeCache(int layer); // its packages hold copies, which answer only while they are good
    int layerCount() const;
    void removeLayers();

    // A package holds files of one virtual folder; of several for one folder, the last one opened answers
    // first. With the variant "hd", what is in data.hd.png beside data.png comes before that.
    void setVariant(std::string name); // for the packages opened from now on
    bool openPackage(int layer, const std::string& file, std::string_view virtualFolder);
    bool createPackage(int layer, const std::string& file, std::string_view virtualFolder);
    bool flushLayer(int layer);
    void closePackages();                                // flushes them first
    bool hasPackagesOf(const std::string& folder) const; // one that lies in this folder of the disk is open

    bool exists(std::string_view path) const;
    std::optional<FoundFile> find(std::string_view path) const;
    std::optional<FileLocation> locate(std::string_view path) const;
    std::optional<std::string> readAll(std::string_view path) const;

    // Puts a plain copy of a compressed file into a layer, so that from then on it can be read in place.
    bool uncompressToLayer(std::string_view path, int layer);

    // Notes the path of every file that is found to be read, and writes them to a text file, one a line.
    void startRecording();
    bool finishRecording(const std::string& file);

    AssetFiles assets;

private:
    struct Mount {
        std::string folder; // unified
        bool keepsFullPath;
        std::shared_ptr<Package> package;

        std::optional<std::string_view> nameOf(std::string_view unifiedPath) const;
    };
    struct Layer {
        std::string folder;
        bool allowSeparateFiles;
        bool missing; // there was no such folder at set-up
        bool readOnly = false;
        bool keepsFullPath = false;
        bool isCache = false;
        std::vector<Mount> mounts;

        std::optional<PackedContent> findPacked(std::string_view unifiedPath) const;
    };

    static Layer makeLayer(std::string folder, bool allowSeparateFiles);
    template <class Change> bool change(int layer, int more, Change change);
    std::optional<Layer> copyOf(int layer);
    std::string variantOf(const std::string& file) const; // empty when there is none
    std::shared_ptr<Package> open(const std::string& folder, std::string_view file) const;
    bool mount(int layer, std::string_view virtualFolder, std::shared_ptr<Package> package);
    static bool flush(const Layer& layer);
    std::optional<FoundFile> findSeparate(const std::string& folder, std::string_view path) const;
    std::optional<FoundFile> search(std::string_view path) const;
    std::string read(std::string_view path, const FoundFile& file) const;

    mutable std::shared_mutex m_mutex;
    std::vector<Layer> m_layers;
    std::string m_variant;
    mutable std::set<std::string> m_damagedCopies; // unified paths

    std::atomic<bool> m_isRecording = false;
    mutable std::mutex m_recordMutex;
    mutable std::set<std::string, std::less<>> m_recorded;
};

} // namespace OrvelMobile
