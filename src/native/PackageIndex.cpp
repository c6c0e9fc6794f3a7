#include "native/PackageIndex.h"

#include "util/Exceptions.h"
#include "util/LittleEndian.h"

#include <algorithm>
#include <bit>
#include <cstring>
#include <vector>
#include <xxhash.h>

namespace OrvelMobile {

static_assert(std::endian::native == std::endian::little, "packages are read as they are");

// An index is: the number of entries; for each of as many equal ranges of hashes, and for the end, where its
// first entry starts; the entries, sorted by the hash of their name, each followed by the name.
struct PackageIndex::Record {
    std::uint64_t nameHash;
    std::uint64_t offset, storedSize, size;
    std::uint64_t digest;
    std::uint32_t nameSize;
    std::uint32_t part;
};

namespace {

using Position = std::uint32_t; // counted from the first entry
constexpr std::size_t positionsAt = sizeof(std::uint64_t);

std::uint64_t rangeOf(std::uint64_t hash, std::uint64_t count) {
    __extension__ using Wide = unsigned __int128;
    return static_cast<std::uint64_t>(static_cast<Wide>(hash) * count >> 64);
}

} // namespace

std::uint64_t packageDigest(std::string_view data) { return XXH3_64bits(data.data(), data.size()); }

PackageIndex::PackageIndex(std::string bytes) : m_bytes(std::move(bytes)) {
    constexpr std::size_t least = positionsAt + sizeof(Position);
    if (m_bytes.size() >= least) {
        std::memcpy(&m_count, m_bytes.data(), sizeof m_count);
        m_entriesAt = least + m_count * sizeof(Position);
        if (m_count <= (m_bytes.size() - least) / (sizeof(Record) + sizeof(Position))) return;
    }
    throw IOException("the index of the package is malformed");
}

std::string PackageIndex::empty() { return std::string(positionsAt + sizeof(Position), '\0'); }

// The entry at a position, which moves on to the next one. False at the end.
bool PackageIndex::next(std::size_t& at, Record& record, std::string_view& name) const {
    const std::string_view rest = std::string_view(m_bytes).substr(std::min(at, m_bytes.size()));
    if (rest.size() < sizeof record) return false;
    std::memcpy(&record, rest.data(), sizeof record);
    name = rest.substr(sizeof record, record.nameSize);
    at += sizeof record + name.size();
    return true;
}

std::optional<PackageEntry> PackageIndex::find(std::string_view name) const {
    if (m_count == 0) return {};
    const std::uint64_t hash = packageDigest(name);
    Position range[2];
    std::memcpy(range, m_bytes.data() + positionsAt + rangeOf(hash, m_count) * sizeof(Position),
                sizeof range);
    Record record;
    std::string_view found;
    for (std::size_t at = m_entriesAt + range[0]; at < m_entriesAt + range[1] && next(at, record, found);)
        if (record.nameHash == hash && found == name)
            return PackageEntry{record.offset, record.storedSize, record.size, record.digest, record.part};
    return {};
}

std::vector<std::string> PackageIndex::names() const {
    std::vector<std::string> all;
    Record record;
    std::string_view name;
    for (std::size_t at = m_entriesAt; next(at, record, name);) all.emplace_back(name);
    return all;
}

std::string PackageIndex::with(const PackageEntries& more) const {
    std::vector<std::pair<Record, std::string_view>> entries;
    Record record;
    std::string_view name;
    for (std::size_t at = m_entriesAt; next(at, record, name);)
        if (!more.contains(name)) entries.emplace_back(record, name);
    for (const auto& [added, entry] : more)
        entries.emplace_back(Record{packageDigest(added), entry.offset, entry.storedSize, entry.size,
                                    entry.digest, static_cast<std::uint32_t>(added.size()), entry.part},
                             added);
    std::ranges::sort(entries, {}, [](const auto& entry) { return entry.first.nameHash; });

    std::string positions, bytes;
    std::uint64_t ranges = 0;
    const auto startRanges = [&](std::uint64_t upTo) {
        for (; ranges <= upTo; ++ranges) appendLittleEndian(positions, static_cast<Position>(bytes.size()));
    };
    for (const auto& [entry, entryName] : entries) {
        startRanges(rangeOf(entry.nameHash, entries.size()));
        appendLittleEndian(bytes, entry);
        bytes += entryName;
    }
    startRanges(entries.size());
    std::string index;
    appendLittleEndian(index, std::uint64_t{entries.size()});
    return index + positions + bytes;
}

} // namespace OrvelMobile
