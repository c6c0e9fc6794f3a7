#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace OrvelMobile {

// Where the content of one name in a package lies.
struct PackageEntry {
    std::uint64_t offset, storedSize, size; // deflated when the two sizes differ
    std::uint64_t digest;                   // of the content
    std::uint32_t part;                     // the package's own file, then its continuations
};
using PackageEntries = std::map<std::string, PackageEntry, std::less<>>;

std::uint64_t packageDigest(std::string_view data);

// The names in a package, searched in the very bytes that are on the disk.
class PackageIndex {
public:
    explicit PackageIndex(std::string bytes); // an IOException when they are no index
    static std::string empty();

    std::optional<PackageEntry> find(std::string_view name) const;
    std::vector<std::string> names() const;
    std::size_t size() const { return m_bytes.size(); }

    // The bytes of an index that has these entries too, in place of those with the same name.
    std::string with(const PackageEntries& more) const;

private:
    struct Record;
    bool next(std::size_t& at, Record& record, std::string_view& name) const;

    std::string m_bytes;
    std::uint64_t m_count;
    std::size_t m_entriesAt;
};

} // namespace OrvelMobile
