#include "native/Package.h"

#include "native/NativeLog.h"
#include "native/Paths.h"
#include "util/Exceptions.h"
#include "util/ZlibWrapper.h"

#include <cstddef>
#include <cstring>
#include <filesystem>
#include <fmt/format.h>
#include <xxhash.h>
#include <zlib.h>

namespace OrvelMobile {
namespace {

constexpr std::string_view magic = "ORVELPCK";
constexpr std::uint32_t currentVersion = 1;
constexpr std::uint64_t secondHeaderAt = 4096; // not in the disk block of the first one
constexpr std::uint64_t firstContentAt = 8192;

// A size or position that an index states may be anything. No file reaches this far, and sums of them fit.
std::int64_t toSize(std::uint64_t stated) {
    return static_cast<std::int64_t>(std::min(stated, std::uint64_t{1} << 60));
}

std::string deflate(std::string_view content) {
    uLongf size = compressBound(content.size());
    std::string packed(size, '\0');
    if (compress(reinterpret_cast<Bytef*>(packed.data()), &size,
                 reinterpret_cast<const Bytef*>(content.data()), content.size()) != Z_OK)
        throw IOException("there is no memory to compress the data");
    packed.resize(size);
    return packed;
}

IOException damaged(const FileRange& stored) {
    return IOException(fmt::format("\"{}\" is damaged at byte {}", stored.file->path(), stored.offset));
}

} // namespace

std::string PackedContent::read() const {
    std::optional content = stored.read();
    if (compressed()) content = ZlibWrapper::uncompress(*content, size);
    if (!content || packageDigest(*content) != digest) throw damaged(stored);
    return std::move(*content);
}

void PackedContent::verify(const std::function<void(std::int64_t)>& checked) const {
    if (compressed()) {
        read();
        return checked(stored.length);
    }
    const std::unique_ptr<XXH3_state_t, decltype(&XXH3_freeState)> sum(XXH3_createState(), XXH3_freeState);
    if (!sum) throw std::bad_alloc();
    XXH3_64bits_reset(sum.get());
    stored.readBlocks([&](std::string_view block, std::int64_t) {
        XXH3_64bits_update(sum.get(), block.data(), block.size());
        checked(std::ssize(block));
    });
    if (XXH3_64bits_digest(sum.get()) != digest) throw damaged(stored);
}

std::string Package::partPath(const std::string& path, int part) {
    const std::filesystem::path first = path;
    return first.parent_path() / fmt::format("{}.pk{}.png", first.stem().string(), part);
}

void Package::create(const std::string& path, std::int64_t partSize) {
    const std::string index = PackageIndex::empty();
    Header header{.version = currentVersion,
                  .parts = 1,
                  .partSize = static_cast<std::uint64_t>(partSize),
                  .firstEnd = firstContentAt + index.size(),
                  .indexAt = firstContentAt,
                  .indexSize = index.size(),
                  .indexRoom = index.size(),
                  .indexDigest = packageDigest(index)};
    magic.copy(header.magic, sizeof header.magic);

    // Both the old and the new package stay locked until the old one's parts are gone.
    std::optional<File> old;
    if (std::filesystem::exists(path)) old.emplace(path).lock();
    FileReplacement replacement(path);
    replacement.file().lock();
    replacement.file().write(index, firstContentAt);
    writeHeader(replacement.file(), header);
    replacement.finish();
    for (int part = 1; std::filesystem::remove(partPath(path, part)); ++part) {
    }
}

// There are two copies of the header, so that one is always whole.
void Package::writeHeader(File& file, Header& header) {
    const std::string_view bytes(reinterpret_cast<const char*>(&header), sizeof header);
    header.digest = packageDigest(bytes.substr(0, offsetof(Header, digest)));
    file.sync();
    file.write(bytes, 0);
    file.sync();
    file.write(bytes, secondHeaderAt);
}

// A writer that was killed may have left the second header behind. It then points to where the next index
// goes, and could not stand in for the first one while that is replaced.
void Package::catchUpSecondHeader(File& file, const Header& header) {
    const std::string_view bytes(reinterpret_cast<const char*>(&header), sizeof header);
    std::string second(sizeof header, '\0');
    file.read(second.data(), second.size(), secondHeaderAt);
    if (second == bytes) return;
    file.sync(); // the first one may not have reached the disk either
    file.write(bytes, secondHeaderAt);
    file.sync();
}

Package::Header Package::readHeader(const FileRange& file) {
    std::optional<Header> newest;
    std::string_view problem = "is not a package";
    const std::string headers = file.read(0, std::min<std::int64_t>(file.length, firstContentAt));
    for (const std::size_t at : {std::size_t{0}, std::size_t{secondHeaderAt}}) {
        Header header;
        if (headers.size() < at + sizeof header) continue;
        const std::string_view bytes = std::string_view(headers).substr(at, sizeof header);
        std::memcpy(&header, bytes.data(), sizeof header);
        if (!bytes.starts_with(magic)) continue;
        if (packageDigest(bytes.substr(0, offsetof(Header, digest))) != header.digest || header.parts == 0)
            problem = "has a damaged header";
        else if (header.version != currentVersion)
            problem = "is a package of another version";
        else if (!newest || header.generation > newest->generation)
            newest = header;
    }
    if (!newest) throw IOException(fmt::format("\"{}\" {}", file.file->path(), problem));
    return *newest;
}

std::pair<Package::Header, Package::Contents> Package::load(const std::string& path, const Opener& open) {
    std::vector<FileRange> parts{open(path)};
    const Header header = readHeader(parts.front());
    std::string index = parts.front().read(header.indexAt, header.indexSize);
    if (packageDigest(index) != header.indexDigest)
        throw IOException(fmt::format("\"{}\" has a damaged index", path));
    for (std::uint32_t part = 1; part < header.parts; ++part) parts.push_back(open(partPath(path, part)));
    return {header, {std::move(parts), PackageIndex(std::move(index))}};
}

Package::Package(std::string path, const Opener& open)
    : m_path(std::move(path)), m_contents(load(m_path, open).second) {}

// Streams may go on reading the files for long.
Package::~Package() {
    if (!m_files.empty()) m_files.front()->unlock();
    if (!m_added.empty())
        log(LogType::Warning,
            fmt::format("what was added to \"{}\" is lost, because it was not flushed", m_path));
}

std::vector<std::string> Package::names() const {
    const std::shared_lock lock(m_mutex);
    return m_contents.index.names();
}

std::optional<PackedContent> Package::find(std::string_view unifiedName) const {
    const std::shared_lock lock(m_mutex);
    const auto added = m_added.find(unifiedName);
    const auto entry = added != m_added.end() ? added->second : m_contents.index.find(unifiedName);
    if (!entry || entry->part >= m_contents.parts.size()) return {};
    const FileRange& part = m_contents.parts[entry->part];
    return PackedContent{{part.file, part.offset + toSize(entry->offset), toSize(entry->storedSize)},
                         toSize(entry->size),
                         entry->digest};
}

std::int64_t Package::indexSize() const {
    const std::shared_lock lock(m_mutex);
    return static_cast<std::int64_t>(m_contents.index.size());
}

// Somebody else may have written the package since it was opened, so it is loaded again.
void Package::startWriting() {
    if (!m_files.empty()) return;
    std::vector<std::shared_ptr<File>> files;
    auto [header, contents] = load(m_path, [&](const std::string& path) {
        const auto file = std::make_shared<File>(path, File::Mode::Write);
        if (files.empty()) file->lock();
        files.push_back(file);
        return FileRange{file, 0, file->size()};
    });
    catchUpSecondHeader(*files.front(), header);
    const std::lock_guard lock(m_mutex);
    m_contents = std::move(contents);
    m_header = header;
    m_files = std::move(files);
}

void Package::add(std::string_view name, std::string_view content, bool compress) {
    const std::string packed = compress ? deflate(content) : std::string();
    const std::string_view stored = compress && packed.size() < content.size() ? packed : content;
    append(name, {.storedSize = stored.size(), .size = content.size(), .digest = packageDigest(content)},
           [&](File& file, std::int64_t at) { file.write(stored, at); });
}

void Package::addStored(std::string_view name, const PackedContent& content,
                        const std::function<void(std::int64_t)>& copied) {
    const FileRange& from = content.stored;
    const PackageEntry entry{.storedSize = static_cast<std::uint64_t>(from.length),
                             .size = static_cast<std::uint64_t>(content.size),
                             .digest = content.digest};
    append(name, entry, [&](File& file, std::int64_t at) {
        from.readBlocks([&](std::string_view block, std::int64_t blockAt) {
            file.write(block, at + blockAt);
            copied(std::ssize(block));
        });
    });
}

// Finds the entry its place, and has the content written there.
void Package::append(std::string_view name, PackageEntry entry,
                     const std::function<void(File&, std::int64_t)>& write) {
    auto unified = unify(name);
    if (!unified || unified->empty())
        throw ArgumentException(fmt::format("\"{}\" cannot be a name in a package", name));

    const std::lock_guard writing(m_writing);
    startWriting();
    std::uint64_t* end = m_files.size() == 1 ? &m_header.firstEnd : &m_header.lastEnd;
    if (*end > 0 && *end + entry.storedSize > m_header.partSize) {
        const std::string path = partPath(m_path, static_cast<int>(m_files.size()));
        std::filesystem::remove(path); // what an earlier, interrupted write left
        m_files.push_back(std::make_shared<File>(path, File::Mode::Create));
        end = &(m_header.lastEnd = 0);
        const std::lock_guard lock(m_mutex);
        m_contents.parts.push_back({m_files.back(), 0, 0});
    }
    write(*m_files.back(), static_cast<std::int64_t>(*end));
    entry.offset = *end;
    entry.part = static_cast<std::uint32_t>(m_files.size() - 1);
    *end += entry.storedSize;
    const std::lock_guard lock(m_mutex);
    m_added.insert_or_assign(std::move(*unified), entry);
}

void Package::flush() {
    const std::lock_guard writing(m_writing);
    if (m_added.empty()) return;
    std::string index = m_contents.index.with(m_added);

    Header header = m_header;
    ++header.generation;
    header.spareAt = m_header.indexAt, header.spareRoom = m_header.indexRoom;
    header.indexAt = m_header.spareAt, header.indexRoom = m_header.spareRoom;
    if (index.size() > header.indexRoom) {
        header.indexAt = m_header.firstEnd;
        header.indexRoom = 2 * index.size();
        header.firstEnd += header.indexRoom;
    }
    header.indexSize = index.size();
    header.indexDigest = packageDigest(index);
    m_files.front()->write(index, header.indexAt);
    for (std::size_t part = m_header.parts; part <= m_files.size(); ++part) m_files[part - 1]->sync();
    header.parts = static_cast<std::uint32_t>(m_files.size());

    // Should this fail, either header may be on the disk, so the next index spares both of theirs.
    m_header = header;
    m_header.spareRoom = 0;
    writeHeader(*m_files.front(), header);
    m_header = header;

    const std::lock_guard lock(m_mutex);
    m_contents.index = PackageIndex(std::move(index));
    m_added.clear();
}

} // namespace OrvelMobile
