#pragma once

#include "native/Package.h"

namespace OrvelMobile {

// The newest content of every file that has changed from one version to another: a package of one file, whose
// names begin with the package that they belong to.
class PatchPack {
public:
    struct Versions {
        std::int32_t from, to;

        std::string fileName() const;                                   // "110_120.pack"
        static std::optional<Versions> ofFile(const std::string& path); // nothing for another name
    };
    struct Entry {
        std::string name; // in its package
        PackedContent content;
    };

    explicit PatchPack(const std::string& path); // an IOException says why it is refused

    // Reads every content; a damaged one is an IOException. `checked` hears the size of each block, and may
    // throw to break off.
    void verify(const std::function<void(std::int64_t bytes)>& checked) const;

    // By the names of the packages, each in the order of the file.
    const std::map<std::string, std::vector<Entry>>& entries() const { return m_entries; }
    std::int64_t storedSize() const { return m_storedSize; } // of all contents
    std::int64_t indexSize() const { return m_indexSize; }

private:
    std::map<std::string, std::vector<Entry>> m_entries;
    std::int64_t m_storedSize = 0, m_indexSize = 0;
};

} // namespace OrvelMobile
