#pragma once

#include "engine/bundles/BundleText.h"

#include <istream>
#include <map>
#include <mutex>

namespace OmbraEngine {

// The packed data of a bundle (docs/bundles.md): its text, and its files, which are read where they lie. Any
// thread may use it. Bad data is a FormatException, and what can't be read an IOException.
//
// A packed bundle begins with its KZAssetBundleHeader: the version, which nobody looks at, `special`,
// `options` and the number of dependencies, an i32 each; then the name and the path of each dependency, both
// behind a length of seven bits a byte, the low ones first. This data follows. All is little-endian.
//
//     8 bytes  "OMBUNDLE"
//     u32      the version, 1
//     u32      the length of the text; then the text, as it was written
//     u32      the number of files; for each a u32 length and its name, and the u64 length of its content
//              the contents, in the same order
class BundleData {
public:
    using ReadFile = std::function<std::string(const std::string& name)>; // throws when it can't
    static std::string pack(std::string_view text, const StoredClasses& classes, const ReadFile& readFile);

    explicit BundleData(std::shared_ptr<std::istream> stream); // from where it stands to its end

    pugi::xml_node root() const { return m_text->root(); }
    std::vector<std::uint8_t> readFile(std::string_view name) const;

private:
    struct Place {
        std::uint64_t offset, length;
    };

    std::optional<BundleText> m_text;
    std::map<std::string, Place, std::less<>> m_files;
    std::shared_ptr<std::istream> m_stream;
    mutable std::mutex m_streamLock;
};

} // namespace OmbraEngine
