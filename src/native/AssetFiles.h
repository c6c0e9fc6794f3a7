#pragma once

#include "native/Package.h"

namespace OrvelMobile {

// A file that was found: a loose one on the disk, or the content of a package.
struct FoundFile {
    std::string loose;
    std::optional<PackedContent> packed;
    std::optional<PackedContent> original; // when the packed content is a copy in a cache

    std::string read() const; // all of it
    FileRange open() const;   // its bytes on the disk; an IOException when they are compressed
};

// The files that came with the application, known as "assets://X". They lie in its expansion files, which are
// packages, and in folders. The one with the highest number that holds a path answers. Safe on any thread.
class AssetFiles {
public:
    static constexpr std::string_view scheme = "assets://";

    void setPackage(int number, const std::string& file); // an IOException when it is none
    void setFolder(int number, std::string folder);
    bool remove(int number);

    // Any file, by its path on the disk or its "assets://" path.
    std::optional<FoundFile> find(std::string_view path) const;

private:
    struct Source {
        std::string folder;
        std::shared_ptr<const Package> package; // or this
    };
    mutable std::shared_mutex m_mutex;
    std::map<int, Source, std::greater<>> m_sources;
};

} // namespace OrvelMobile
