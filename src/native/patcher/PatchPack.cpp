/*
 * Opens a pack of changed files and sorts its index by the package each file belongs to. The
 * constructor refuses the whole pack at the first bad name or range, and adds up the sizes on the
 * way. The contents themselves are checked only by verify(), which a caller has to run separately.
 */
#include "native/patcher/PatchPack.h"

#include "native/PackageNames.h"
#include "native/Paths.h"
#include "util/ParseNumber.h"

#include <algorithm>
#include <filesystem>
#include <fmt/format.h>

namespace OrvelMobile {

// Looks at the last part of the path alone. "110_120.pack" gives 110 and 120; "120_110.pack" gives
// nothing, since the second version must be the greater.
std::optional<PatchPack::Versions> PatchPack::Versions::ofFile(const std::string& path) {
    const std::filesystem::path file = path;
    const std::string stem = file.stem();
    const std::size_t bar = stem.find('_');
    if (file.extension() != ".pack" || bar == stem.npos) return {};
    const auto from = parseBareNumber<std::int32_t>(stem.substr(0, bar));
    const auto to = parseBareNumber<std::int32_t>(stem.substr(bar + 1));
    if (!from || !to || *from < 0 || *to <= *from) return {};
    return Versions{*from, *to};
}

std::string PatchPack::Versions::fileName() const { return fmt::format("{}_{}.pack", from, to); }

PatchPack::PatchPack(const std::string& path) {
    const FileRange file = FileRange::wholeOf(path);
    const Package pack(path, [&](const std::string& part) {
        return part == path ? file : throw IOException(fmt::format("\"{}\" is more than one file", path));
    });
    m_indexSize = pack.indexSize();
    for (const std::string& name : pack.names()) {
        const auto refusal = [&](const char* why) {
            return IOException(fmt::format("\"{}\" is refused: \"{}\" {}", path, name, why));
        };
        if (unify(name) != name) throw refusal("is no name of a file in a package");
        // The first slash divides: "p/a/b.txt" is "a/b.txt" in package "p". Without a slash,
        // substr takes the whole name, and the next check refuses it.
        const std::size_t slash = name.find('/');
        const std::string package = name.substr(0, slash);
        if (slash == name.npos || !PackageNames::isPackage(package)) throw refusal("belongs to no package");
        const auto content = pack.find(name);
        if (!content || content->stored.offset + content->stored.length > file.length)
            throw refusal("lies beyond its end");
        m_entries[package].push_back({name.substr(slash + 1), *content});
        m_storedSize += content->stored.length;
    }
    // In order of offset, verify() reads each package's contents forward through the file.
    for (auto& [package, entries] : m_entries)
        std::ranges::sort(entries, {}, [](const Entry& entry) { return entry.content.stored.offset; });
}

void PatchPack::verify(const std::function<void(std::int64_t)>& checked) const {
    for (const auto& [package, entries] : m_entries)
        for (const Entry& entry : entries) entry.content.verify(checked);
}

} // namespace OrvelMobile
