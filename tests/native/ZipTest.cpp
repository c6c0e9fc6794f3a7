/*
 * Builds small zip archives with libarchive and checks both the result of exp_extractZipFile and
 * what it leaves on the disk. The fixture gives every test an empty folder and gathers the log in
 * zipLog, which the log callback can reach without a capture. A test packs an archive at one fixed
 * path, sometimes cuts or overwrites its bytes, and then extracts it.
 */
#include "native/Zip.h"
#include "native/File.h"
#include "native/NativeLog.h"

#include <archive.h>
#include <archive_entry.h>
#include <csignal>
#include <filesystem>
#include <gtest/gtest.h>
#include <sys/resource.h>

using namespace OrvelMobile;
namespace fs = std::filesystem;

namespace {

std::string zipLog;

struct ZipTest : testing::Test {
    const fs::path root = fs::path(testing::TempDir()) / "zip";
    const std::string zip = root / "a.zip";

    ZipTest() {
        fs::remove_all(root);
        fs::create_directories(root);
        zipLog.clear();
        exp_init_OmbraLog([](LogType, const std::string& text) { zipLog += text; });
    }
    ~ZipTest() override {
        exp_init_OmbraLog(nullptr);
        fs::remove_all(root);
    }
    // Writes two entries with the same text, first.txt and then the named one, replacing the
    // archive of an earlier call. With a link, only the named entry becomes a symlink. Passing
    // "first.txt" as the name gives an archive with that name twice.
    void pack(const char* name, const std::string& text, const char* link = nullptr) const {
        archive* made = archive_write_new();
        archive_write_set_format_zip(made);
        archive_write_set_options(made, "hdrcharset=UTF-8");
        archive_write_open_filename(made, zip.c_str());
        for (const char* each : {"first.txt", name}) {
            archive_entry* entry = archive_entry_new();
            archive_entry_set_pathname_utf8(entry, each);
            archive_entry_set_filetype(entry, link && each == name ? AE_IFLNK : AE_IFREG);
            if (link && each == name) archive_entry_set_symlink(entry, link);
            archive_entry_set_size(entry, link && each == name ? 0 : static_cast<std::int64_t>(text.size()));
            archive_write_header(made, entry);
            archive_write_data(made, text.data(), text.size());
            archive_entry_free(entry);
        }
        // Freeing also closes the archive, which writes the central directory at its end.
        archive_write_free(made);
    }
};

TEST_F(ZipTest, UnpacksIntoItsFolderOnly) {
    const std::string text(200'000, 'z');
    const std::string folder = root / "new/folder";
    pack("maps/gr\u00f6\u00dfe.txt", text);
    EXPECT_TRUE(exp_extractZipFile(zip, folder)) << zipLog;
    EXPECT_EQ(FileRange::wholeOf(folder + "/maps/gr\u00f6\u00dfe.txt").read(), text);
    // Here first.txt is already on the disk and also comes twice in the archive, and neither may
    // make it fail.
    pack("first.txt", "again");
    EXPECT_TRUE(exp_extractZipFile(zip, folder));
    EXPECT_EQ(FileRange::wholeOf(folder + "/first.txt").read(), "again");

    pack("../outside.txt", "x");
    EXPECT_FALSE(exp_extractZipFile(zip, folder));
    EXPECT_FALSE(fs::exists(root / "new/outside.txt"));
    pack("link", "", "/etc");
    EXPECT_FALSE(exp_extractZipFile(zip, folder));

    pack("long.txt", text);
    // The central directory lies at the end, so half of the file is sure to lack it.
    fs::resize_file(zip, fs::file_size(zip) / 2);
    for (const std::string& bad : {zip, zip + ".none", std::string("/dev/null")}) {
        zipLog.clear();
        EXPECT_FALSE(exp_extractZipFile(bad, folder)) << bad;
        EXPECT_TRUE(zipLog.starts_with("cannot unpack " + bad + ": ")) << zipLog;
    }
}

TEST_F(ZipTest, WhatIsNotAllUnpackedIsAFailure) {
    pack("second.txt", "text");
    // The stop is requested before the call, so even an intact archive has to give false.
    std::stop_source stop;
    stop.request_stop();
    EXPECT_FALSE(exp_extractZipFile(zip, root / "folder", stop.get_token()));

    const std::string bytes = FileRange::wholeOf(zip).read();
    // Cuts from the last local header to the first directory record, so the directory still lists
    // two entries while the content of only one is there.
    replaceFile(zip, bytes.substr(0, bytes.rfind("PK\3\4")) +
                         bytes.substr(bytes.find("PK\1\2"))); // one is cut out
    EXPECT_FALSE(exp_extractZipFile(zip, root / "folder"));
    replaceFile(zip, bytes);
    File(zip, File::Mode::Write).write("oops", bytes.rfind("PK\3\4")); // its header is damaged
    EXPECT_FALSE(exp_extractZipFile(zip, root / "folder"));
}

TEST_F(ZipTest, AFailureLeavesTheFileThatWasThere) {
    const std::string folder = root / "folder";
    pack("first.txt.new", "good");
    ASSERT_TRUE(exp_extractZipFile(zip, folder));
    const auto expectUntouched = [&](const char* after) {
        EXPECT_TRUE(FileRange::wholeOf(folder + "/first.txt").read() == "good") << after;
        EXPECT_TRUE(fs::exists(folder + "/first.txt.new")) << after;
        // Exactly the two files of the first archive may remain: a second.txt or a half-written
        // temporary file would make three.
        EXPECT_EQ(std::distance(fs::directory_iterator(folder), {}), 2) << after;
    };
    pack("second.txt", std::string(200'000, 'z'));

    // By default this signal ends the process. When it is ignored, a write beyond the limit fails
    // with an error that the extraction can report.
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit normal;
    getrlimit(RLIMIT_FSIZE, &normal);
    // Only the soft limit drops to 1000 bytes. The hard one stays, since an ordinary process
    // couldn't raise it again.
    const rlimit full{1000, normal.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    // The limit holds for the whole process, so the result is kept and checked once the limit is
    // lifted.
    const bool unpacked = exp_extractZipFile(zip, folder);
    setrlimit(RLIMIT_FSIZE, &normal);
    EXPECT_FALSE(unpacked);
    expectUntouched("a full disk");

    // The first file's checksum is noted behind its content, and in the directory.
    const std::string bytes = FileRange::wholeOf(zip).read();
    // The checksum follows the 4-byte signature in the data descriptor, and stands 16 bytes into
    // the directory record. Both are changed, so it doesn't matter which one a reader compares.
    for (const std::size_t at : {bytes.find("PK\7\10") + 4, bytes.find("PK\1\2") + 16})
        File(zip, File::Mode::Write).write("oops", at);
    EXPECT_FALSE(exp_extractZipFile(zip, folder));
    expectUntouched("a wrong checksum");
}

} // namespace
