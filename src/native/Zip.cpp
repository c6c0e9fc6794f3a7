#include "native/Zip.h"

#include "native/File.h"
#include "native/NativeLog.h"
#include "native/Paths.h"
#include "util/Exceptions.h"
#include "util/Utf8.h"

#include <archive.h>
#include <archive_entry.h>
#include <filesystem>

namespace OrvelMobile {
namespace {

// Names come out in the thread's own character set, which cannot write them all.
class Utf8Names {
public:
    Utf8Names() : m_before(uselocale(utf8::characterRules())) {}
    Utf8Names(const Utf8Names&) = delete;
    ~Utf8Names() { uselocale(m_before); }

private:
    locale_t m_before;
};

[[noreturn]] void fail(archive* zip) {
    const char* reason = archive_error_string(zip);
    throw IOException(reason ? reason : "it is damaged");
}

bool hasNoFiles(const std::string& zipFile) {
    constexpr std::string_view endRecord = "PK\5\6";
    char start[endRecord.size()];
    return std::string_view(start, File(zipFile).read(start, sizeof start, 0)) == endRecord;
}

// False when it was stopped.
bool extract(archive* zip, archive_entry* entry, const std::string& folder, const std::stop_token& stop) {
    if (stop.stop_requested()) return false;
    const char* name = archive_entry_pathname(entry);
    const auto relative = inside(name ? name : "..");
    const auto type = archive_entry_filetype(entry);
    if (!relative || (type != AE_IFREG && type != AE_IFDIR))
        throw IOException(fmt::format("\"{}\" may not be unpacked", name ? name : ""));

    const std::filesystem::path path = folder + '/' + *relative;
    std::filesystem::create_directories(type == AE_IFDIR ? path : path.parent_path());
    if (type == AE_IFDIR) return true;
    FileReplacement replacement(path);
    const void* data;
    std::size_t size;
    std::int64_t offset;
    int result;
    while ((result = archive_read_data_block(zip, &data, &size, &offset)) == ARCHIVE_OK) {
        if (stop.stop_requested()) return false;
        replacement.file().write({static_cast<const char*>(data), size}, offset);
    }
    if (result != ARCHIVE_EOF) fail(zip);
    replacement.finish();
    return true;
}

} // namespace

bool exp_extractZipFile(const std::string& zipFile, const std::string& folder, std::stop_token stop) {
    return attempt("unpack", zipFile, [&] {
        if (zipFile.empty() || folder.empty()) // they would mean the standard input, and the root folder
            throw ArgumentException("a path is empty");
        const Utf8Names names;
        const std::unique_ptr<archive, decltype(&archive_read_free)> zip(archive_read_new(),
                                                                         archive_read_free);
        // By its directory only: the reader that goes from header to header skips a file that is lost.
        // But only that one knows an archive without files.
        archive_read_support_format_zip_seekable(zip.get());
        if (hasNoFiles(zipFile)) archive_read_support_format_zip_streamable(zip.get());
        archive_entry* entry;
        int result = archive_read_open_filename(zip.get(), zipFile.c_str(), 64 * 1024);
        while (result == ARCHIVE_OK && (result = archive_read_next_header(zip.get(), &entry)) == ARCHIVE_OK)
            if (!extract(zip.get(), entry, folder, stop)) return false;
        if (result != ARCHIVE_EOF) fail(zip.get());
        return true;
    });
}

} // namespace OrvelMobile
