#pragma once

#include "native/File.h"
#include "native/PackageIndex.h"

#include <functional>
#include <mutex>
#include <shared_mutex>
#include <vector>

namespace OrvelMobile {

// What a package holds under one name.
struct PackedContent {
    FileRange stored;
    std::int64_t size;
    std::uint64_t digest;

    bool compressed() const { return stored.length != size; }
    std::string read() const; // checked: the right bytes, or an IOException
    // The same check, block by block unless it is compressed. `checked` hears the size of each, and may throw
    // to break off.
    void verify(const std::function<void(std::int64_t bytes)>& checked) const;
};

// Many named files in one; docs/packages.md describes the format. What is added can be read at once, and is
// part of the package on the disk after the next flush: a crash at any moment leaves it as the last one did.
// Safe on any thread. What fails is an IOException that names the file.
class Package {
public:
    static constexpr std::int64_t defaultPartSize = 1 << 30;

    // Makes an empty package, in place of any that was there, unless that one is being written. It grows into
    // another file beside the first, and so on, rather than beyond the part size.
    static void create(const std::string& path, std::int64_t partSize = defaultPartSize);
    static std::string partPath(const std::string& path, int part); // a/data.png: a/data.pk1.png ...

    using Opener = std::function<FileRange(const std::string& path)>;
    explicit Package(std::string path, const Opener& open = FileRange::wholeOf);
    Package(const Package&) = delete;
    ~Package();

    const std::string& path() const { return m_path; }
    std::vector<std::string> names() const; // as of the last flush, in no order
    std::optional<PackedContent> find(std::string_view unifiedName) const;
    std::int64_t indexSize() const; // a flush writes it anew

    void add(std::string_view name, std::string_view content, bool compress = true);
    // Takes over a content of another package as it is stored there, unchecked. `copied` hears the size of
    // each block, and may throw: then nothing is added.
    void addStored(std::string_view name, const PackedContent& content,
                   const std::function<void(std::int64_t bytes)>& copied);
    void flush();

private:
    struct Header {
        char magic[8];
        std::uint32_t version;
        std::uint32_t parts;
        std::uint64_t generation;
        std::uint64_t partSize;
        std::uint64_t firstEnd, lastEnd; // where the next content goes: in the first and the last other file
        std::uint64_t indexAt, indexSize, indexRoom, indexDigest;
        std::uint64_t spareAt, spareRoom; // where the index before this one was: the next one may go there
        std::uint64_t digest;             // of all before it
    };
    struct Contents {
        std::vector<FileRange> parts;
        PackageIndex index;
    };

    static Header readHeader(const FileRange& file);
    static void writeHeader(File& file, Header& header);
    static void catchUpSecondHeader(File& file, const Header& header);
    static std::pair<Header, Contents> load(const std::string& path, const Opener& open);
    void startWriting();
    void append(std::string_view name, PackageEntry entry,
                const std::function<void(File&, std::int64_t at)>& write);

    const std::string m_path;
    mutable std::shared_mutex m_mutex; // guards what readers look into
    Contents m_contents;
    PackageEntries m_added;

    // Only the thread that holds this one writes, and changes any of this.
    std::mutex m_writing;
    std::vector<std::shared_ptr<File>> m_files; // the parts, once they are open for writing
    Header m_header;                            // for the next flush
};

} // namespace OrvelMobile
