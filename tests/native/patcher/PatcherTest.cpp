/*
 * Drives the patcher through its public functions on a real folder of packages: preparing it at
 * the start, choosing and applying packs, and coping with little room, files that don't open and a
 * stop. A test lays out the folder, calls init, runs one operation and compares the version and
 * the content that are left. The host's callbacks write into static members, and the tests read
 * from them what was asked and reported. Two system functions are replaced for the whole program
 * and do their usual work unless pretence says otherwise.
 */
#include "native/PackFs.h"
#include "native/PackageNames.h"
#include "native/patcher/PatcherApi.h"
#include "tests/support/TempFolder.h"
#include "util/Utf8.h"

#include <cstdarg>
#include <fcntl.h>
#include <fmt/format.h>
#include <sys/statvfs.h>

using namespace OrvelMobile;
namespace fs = std::filesystem;

namespace {

// What the system says instead of the truth: why files of one name don't open, and how much room there is.
struct Pretence {
    // Compared with the last part of a path, so it applies in every folder.
    std::string name;
    // With 0, files open as usual.
    int error = 0;
    std::optional<std::uint64_t> room;
} pretence;

} // namespace

// A definition in the program takes precedence over the C library's. The real work goes through
// openat, because calling open here would only lead back into this function.
extern "C" int open(const char* path, int flags, ...) {
    if (pretence.error && fs::path(path).filename() == pretence.name) {
        errno = pretence.error;
        return -1;
    }
    va_list more;
    va_start(more, flags);
    const int file = openat(AT_FDCWD, path, flags, va_arg(more, int));
    va_end(more);
    return file;
}

// Asks through a descriptor, since calling statvfs would recurse. O_PATH is enough for that and
// needs no right to read the folder.
extern "C" int statvfs(const char* path, struct statvfs* disk) noexcept {
    const int file = openat(AT_FDCWD, path, O_PATH);
    const int result = fstatvfs(file, disk);
    close(file);
    // The field counts blocks, not bytes: a room of 12 MiB is 3072 blocks of 4096 bytes.
    if (pretence.room) disk->f_bavail = *pretence.room / disk->f_frsize;
    return result;
}

namespace {

// The patcher, with a host that has no server and says no to everything.
class PatcherTest : public testing::Test {
protected:
    PatcherTest() {
        told.clear();
        Patcher_init_setTotalProgress([](double fraction) { progress = fraction; });
        Patcher_init_setCurrentProgress([](double) {});
        Patcher_init_setStatusText([](const char*) {});
        Patcher_init_setErrorText([](const char* text) { error = text; });
        // Notes the address and fails at once, so an update that gets as far as downloading ends
        // with a question, which the host then answers with no.
        Patcher_init_downloadFileResumable(
            [](const char* url, const char*, const char*, void*, PatcherDownloadCallback) {
                told += url;
                return false;
            });
        // The brackets keep questions apart from addresses: "a/p/0_130[again?]" is a download
        // followed by one question.
        Patcher_init_popMessageBox([](const char* message, std::int32_t) -> std::int32_t {
            told += fmt::format("[{}]", message);
            return PatcherAnswer_No;
        });
        // Sets canDownload to true and returns false: nothing needs confirming, and downloading is
        // allowed.
        Patcher_init_needConfirmWirelessDownloading([](bool* canDownload) { return !(*canDownload = true); });
        Patcher_init_setConfirmWirelessDownloadingResult([](bool) {});
    }
    // The pretence is global and would otherwise go on in the next test.
    ~PatcherTest() override {
        Patcher_release();
        pretence = {};
    }

    void init(int base, bool canDowngrade = false, const std::string& list = "", bool emptyBase = false) {
        // The record only points into these strings, so they have to live until Patcher_init
        // returns.
        const std::u16string assets = utf8::toUtf16(folder / "assets"), cache = assets + u"/cache",
                             versions = utf8::toUtf16(list);
        // The table translates just one message. So "again?" in told means a failed download,
        // while the question about room appears untranslated.
        const PatcherConfigRecord config{
            .minimumVersion = -1,
            .resBaseVersion = base,
            .emptyBaseRes = emptyBase,
            .resBaseCanDowngrade = canDowngrade,
            .resourcePath = assets.c_str(),
            .cachePath = cache.c_str(),
            .stringTableContent =
                u"\uFEFF<t><s origin='download failed, try again?' translation='again?'/></t>",
            .project = u"p",
            .addressArray = {u"a"},
            .newVersionFromDirInfo = versions.c_str()};
        Patcher_init(&config);
    }

    // Makes the package anew. In an update pack, a name starts with the package it is meant for:
    // "data/a" is the file a of data.
    void pack(const std::string& path, const std::map<std::string, std::string>& files,
              bool compress = true) {
        fs::create_directories(fs::path(folder / path).parent_path());
        Package::create(folder / path);
        Package package(folder / path);
        for (const auto& [name, content] : files) package.add(name, content, compress);
        package.flush();
    }

    // Version 120 over a base of 100, with one file.
    void install() {
        fs::remove_all(folder / "assets");
        folder.write("assets/package/version.xml", "<resources version='120' base='100'/>");
        // A required package that is missing counts as damage, so empty ones are made for all of
        // them.
        for (const std::string_view name : PackageNames::required)
            pack("assets/" + PackageNames::fileOf(name), {});
        pack("assets/package/data.png", {{"a", "installed"}});
    }
    // Opens the package from the disk each time, so it sees what was really written and nothing
    // that the patcher holds in memory.
    std::string file(const char* package = "data", const char* name = "a") {
        const auto content = Package(folder / ("assets/" + PackageNames::fileOf(package))).find(name);
        return content ? content->read() : "none";
    }
    // Overwrites the first byte of the first match and keeps the file's length. The content has to
    // occur in the file in plain form.
    void damage(const std::string& path, const std::string& content) {
        File(folder / path, File::Mode::Write)
            .write("#", static_cast<std::int64_t>(folder.read(path).find(content)));
    }
    // Announces a pack to 130, as if it had just been downloaded.
    void offer(const std::map<std::string, std::string>& files) {
        pack("assets/cache/patch/120_130.pack", files, false);
        // The download succeeds exactly if the file is already there, which stands in for a
        // finished download.
        Patcher_init_downloadFileResumable([](const char*, const char* path, const char*, void*,
                                              PatcherDownloadCallback) { return fs::exists(path); });
        // The list needs the pack's real size, so the pack is made first. The md5 is just a 1
        // padded to 32 digits, not a sum of the content.
        init(100, false,
             fmt::format("<versions newest='130'><pack from='120' size='{}' md5='{:032}'/></versions>",
                         fs::file_size(folder / "assets/cache/patch/120_130.pack"), 1));
    }
    // The two numbers are the start and the end of this step's share of the total progress, so a
    // finished update stands at 0.5.
    std::int32_t updateFrom(const std::string& name) {
        return Patcher_localupdate(utf8::toUtf16(folder / name).c_str(), 0.25, 0.5);
    }

    TempFolder folder;
    // Static, because the callbacks capture nothing.
    static inline std::string told, error;
    static inline double progress;
};

TEST_F(PatcherTest, WhatItFindsDecidesHowItPreparesTheFolder) {
    // Gives back a function that does the damage later, once install has made the file. It copies
    // the pointer, as the parameter is gone by then.
    const auto spoil = [&](const char* file) {
        return [this, file] { folder.write(std::string("assets/package/") + file, "junk"); };
    };
    const auto leavePack = [&] { pack("assets/package/120_130.pack", {{"data/a", "patched"}}); };
    // The base decides most cases. 110 lies between the folder's own base, 100, and its version,
    // 120, so the folder stays. 121 is newer than the version, so empty packages are made at 121.
    // 99 is older than the folder's base: the files stay but count as version 0, unless a
    // downgrade is allowed. With no base to start from, damaged packages also stay and count as 0.
    const struct {
        const char* what;
        std::function<void()> change;
        int base;
        const char* expected; // the version on the disk, the one that counts, and the file
        bool canDowngrade = false, emptyBase = false;
    } cases[] = {
        {"all is well", [] {}, 110, "120 120 installed"},
        {"nothing is there", [&] { fs::remove_all(folder / "assets"); }, 100, "100 100 none"},
        {"no version, no base", spoil("version.xml"), 0, "0 0 installed"},
        {"a damaged package, no base", spoil("lua.png"), 0, "0 0 installed"},
        {"a damaged variant, no base", spoil("lua.hd.png"), 0, "0 0 installed"},
        {"no version", spoil("version.xml"), 100, "100 100 none"},
        {"a missing package", [&] { fs::remove(folder / "assets/package/maps.png"); }, 100, "100 100 none"},
        {"a newer base", [] {}, 121, "121 121 none"},
        {"an older base", [] {}, 99, "120 0 installed"},
        {"an older base that may be", [] {}, 99, "99 99 none", true},
        {"no base, where an older one may be", [] {}, 0, "120 0 installed", true},
        {"a base that is empty", [] {}, 200, "120 0 installed", false, true},
        {"a pack", leavePack, 100, "130 130 patched"},
        {"a pack, and a base newer still", leavePack, 131, "131 131 none"},
        {"a pack that doesn't open", spoil("120_130.pack"), 100, "100 100 none"},
        {"a pack with a damaged content",
         [&] { leavePack(), damage("assets/package/120_130.pack", "patched"); }, 100, "100 100 none"},
        {"a pack without a version", [&] { leavePack(), spoil("version.xml")(); }, 0, "0 0 installed"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        install();
        c.change();
        init(c.base, c.canDowngrade, "", c.emptyBase);
        ASSERT_EQ(Patcher_initresource(), Patcher_OK) << error;
        EXPECT_EQ(fmt::format("{} {} {}", Patcher_loadLocalVersion(), Patcher_getLocalVersion(), file()),
                  c.expected);
        // The pack is gone in every case, whether it was applied, useless or overtaken by a newer
        // base.
        EXPECT_FALSE(folder.has("assets/package/120_130.pack"));
        EXPECT_EQ(Patcher_fullcheck(), Patcher_OK) << error;
    }
    Patcher_release();
    EXPECT_EQ(Patcher_loadLocalVersion(), -1);
}

TEST_F(PatcherTest, ItTakesTheSmallestPackThatFits) {
    const auto entry = [](int from, const char* size) {
        return fmt::format("<pack from='{}' size='{}' md5='{:032}'/>", from, size, 1);
    };
    const auto list = [](const std::string& packs, int newest = 130) {
        return fmt::format("<versions newest='{}'><other/>{}</versions>", newest, packs);
    };
    // The version is 120, so a pack from 121 doesn't fit however small it is, and the tie at size
    // 5 goes to 110. A whole pack from 0 wins if it is smaller, 4 against 5. With base 99 the
    // folder counts as version 0, and only the pack from 0 fits. The largest 64-bit size has to
    // end as too little room and not overflow. The last four lists have no pack that fits, or
    // can't be read.
    const struct {
        std::string list;
        PatcherResult result;
        const char* told;
        int base = 100;
    } cases[] = {
        {"", Patcher_OK, ""},
        {list(entry(0, "9"), 120), Patcher_OK, ""},
        {list(entry(0, "9") + entry(121, "1") + entry(110, "5") + entry(120, "5")), Patcher_Cancel,
         "a/p/110_130[again?]"},
        {list(entry(0, "4") + entry(120, "5")), Patcher_Cancel, "a/p/0_130[again?]"},
        {list(entry(0, "9") + entry(120, "5")), Patcher_Cancel, "a/p/0_130[again?]", 99},
        {list(entry(0, "9223372036854775807")), Patcher_Cancel, "[not enough room, try again?]"},
        {list(entry(121, "1")), Patcher_Fail, ""},
        {list(entry(0, "-1")), Patcher_Fail, ""},
        {list("<pack from='0' size='1' md5='abc'/>"), Patcher_Fail, ""},
        {"<versions", Patcher_Fail, ""},
    };
    // Once is enough, as no case gets as far as applying a pack.
    install();
    for (const auto& c : cases) {
        told.clear();
        init(c.base, false, c.list);
        EXPECT_EQ(Patcher_autoupdate(), c.result) << c.list;
        EXPECT_EQ(told, c.told);
        EXPECT_EQ(error.empty(), c.result != Patcher_Fail) << error;
    }
}

TEST_F(PatcherTest, WhatAnEarlierStartHasDownloadedNeedsNoRoomAgain) {
    install();
    // Two thirds of the free room: enough for this size once, but not for the pack and as much
    // again for what it adds.
    const std::uintmax_t size = fs::space(folder / "assets").available / 3 * 2;
    init(100, false,
         fmt::format("<versions newest='130'><pack from='0' size='{}' md5='{:032}'/></versions>", size, 1));
    Patcher_autoupdate();
    // Empties told as well, so the next check sees only what is said after it.
    EXPECT_EQ(std::exchange(told, ""), "[not enough room, try again?]");

    folder.write("assets/cache/patch/0_130.pack", "");
    fs::resize_file(folder / "assets/cache/patch/0_130.pack", size); // a hole, which takes no room
    Patcher_autoupdate();
    EXPECT_EQ(told, "a/p/0_130[again?]");
}

TEST_F(PatcherTest, ItAsksAgainWhenAPackAddsMoreThanItsOwnSize) {
    // Gives 300 more names to one content, in an index behind the old one.
    const auto share = [this](const std::string& path, const std::string& name) {
        std::string bytes = folder.read(path);
        // Gives access to an 8-byte field of the header. 48 and 56 hold the position and size of
        // the index, 72 its digest, and 96 the digest of the 96 bytes before it.
        const auto header = [&](std::size_t at) {
            return reinterpret_cast<std::uint64_t*>(bytes.data() + at);
        };
        const PackageIndex old(bytes.substr(*header(48), *header(56)));
        PackageEntries more;
        for (int i = 0; i < 300; ++i) more[fmt::format("{}{}", name, i)] = *old.find(name);
        // The index goes to the end of the file, so its position is the present size. The header's
        // own digest has to come last, because it covers the three fields changed before it.
        const std::string index = old.with(more);
        *header(48) = bytes.size(), *header(56) = index.size(), *header(72) = packageDigest(index);
        *header(96) = packageDigest(bytes.substr(0, 96));
        // The same 104 header bytes are also written at 4096, so both places agree.
        folder.write(path, bytes.replace(4096, 104, bytes.substr(0, 104)) + index);
    };
    // Two ways to need more than the pack's size. First, data.png has a name of 12 MiB in its
    // index, which alone fills the room. Then 301 names share one content of 100,000 bytes, which
    // comes to about 30 MB if each name is counted.
    for (const bool hasLargeIndex : {true, false}) {
        install();
        if (hasLargeIndex)
            pack("assets/package/data.png", {{"a", "installed"}, {std::string(12 << 20, 'n'), ""}});
        offer({{"data/a", "patched"}, {"lua/b", std::string(100'000, 'b')}});
        if (!hasLargeIndex) share("assets/cache/patch/120_130.pack", "lua/b");
        pretence.room = 12 << 20;
        EXPECT_EQ(Patcher_autoupdate(), Patcher_Cancel) << error;
        EXPECT_EQ(std::exchange(told, ""), "[not enough room, try again?]");
        // The refusal must have left the installed files as they were.
        EXPECT_EQ(Patcher_initresource(), Patcher_OK);
        EXPECT_EQ(fmt::format("{} {}", Patcher_getLocalVersion(), file()), "120 installed");

        pretence.room.reset();
        // The pack from before is still in the cache, so more room is all that it takes.
        EXPECT_EQ(Patcher_autoupdate(), Patcher_OK) << error;
        EXPECT_EQ(fmt::format("{} {}", Patcher_getLocalVersion(), file()), "130 patched");
    }
}

TEST_F(PatcherTest, OnlyAnErrorOfTheDiskItselfCountsAsDamage) {
    for (const char* name : {"version.xml", "lua.png", "120_130.pack"})
        for (const int reason : {EMFILE, ENOMEM, EACCES, EIO}) {
            SCOPED_TRACE(fmt::format("{} {}", name, strerror(reason)));
            install();
            pack("assets/package/120_130.pack", {{"data/a", "patched"}});
            init(100);
            // Set only now, because install and pack open files of the same names.
            pretence = {name, reason};
            EXPECT_EQ(Patcher_initresource(), reason == EIO ? Patcher_OK : Patcher_Fail);
            if (name == std::string("version.xml")) {
                EXPECT_EQ(Patcher_loadLocalVersion(), -1);
            }
            pretence = {};
            EXPECT_EQ(Patcher_initresource(), Patcher_OK) << error;
            // After EIO the folder was made anew from base 100, without the file. After the other
            // errors the pack was still there and is applied at the second try.
            EXPECT_EQ(file(), reason == EIO ? "none" : "patched");
        }

    install();
    offer({{"data/a", "patched"}});
    pretence = {"120_130.pack", EMFILE};
    EXPECT_EQ(Patcher_autoupdate(), Patcher_Fail);
    pretence = {};
    EXPECT_EQ(Patcher_autoupdate(), Patcher_OK) << error; // what was downloaded is still there
    EXPECT_EQ(file(), "patched");
}

TEST_F(PatcherTest, AStopDoesNotWaitUntilAWholePackIsChecked) {
    install();
    pack("assets/package/120_130.pack", {{"data/a", "patched"}, {"lua/z", "never reached"}});
    damage("assets/package/120_130.pack", "never reached");
    init(100);
    // Stops from inside the operation, at its first status text. Had the check gone on to the
    // damaged content, the pack would have been dropped and the result would be OK.
    Patcher_init_setStatusText([](const char*) { Patcher_cancelOperation(); });
    EXPECT_EQ(Patcher_initresource(), Patcher_Cancel);
    EXPECT_TRUE(folder.has("assets/package/120_130.pack"));
}

TEST_F(PatcherTest, APackAddsOnlyWhatIsNewAndMakesThePackagesThatItNeeds) {
    install();
    init(100);
    const std::string large(700'000, 'x');
    pack("0_130.pack", {{"data/a", "installed"}, {"data.hd/a", "sharp"}, {"platios.hd/b", large}});
    fs::copy(folder / "0_130.pack", folder / "121_130.pack");
    // The content is the same as in the other pack, but the name says that it starts from 121, and
    // the folder is at 120.
    EXPECT_EQ(updateFrom("121_130.pack"), Patcher_Fail);
    const std::string before = folder.read("assets/package/data.png");
    ASSERT_EQ(updateFrom("0_130.pack"), Patcher_OK) << error;
    EXPECT_EQ(progress, 0.5);
    // What data already holds isn't written again, so its package stays the same to the byte. The
    // pack was handed in from outside and isn't deleted.
    EXPECT_TRUE(folder.read("assets/package/data.png") == before && folder.has("0_130.pack"));
    EXPECT_EQ(file("data.hd") + file("platios", "b"), "sharpnone");
    EXPECT_TRUE(file("platios.hd", "b") == large);
    // A pack from 0 also sets the base to 0.
    EXPECT_EQ(folder.read("assets/package/version.xml"), "<resources version=\"130\" base=\"0\"/>\n");

    damage("assets/package/data.hd.png", "sharp");
    // The check fails, but it also puts the folder back to base 100, where data.hd doesn't exist.
    EXPECT_EQ(Patcher_fullcheck(), Patcher_Fail);
    EXPECT_EQ(Patcher_loadLocalVersion(), 100);
    EXPECT_FALSE(folder.has("assets/package/data.hd.png"));
}

TEST_F(PatcherTest, PackagesThatAreBeingPlayedAreNeverMadeAnew) {
    install();
    PackFs& played = PackFs::shared();
    // The "./" spells the same folder differently, and the patcher has to recognize it all the
    // same.
    ASSERT_TRUE(played.initLayer(0, folder / "./assets", false) &&
                played.openPackage(0, "package/data.png", "data"));
    // 125 is newer than the installed 120, so the packages would be made anew. While they are open
    // they stay and count as version 0, and it happens at the next start after the layers are
    // gone.
    init(125);
    EXPECT_EQ(Patcher_initresource(), Patcher_OK);
    EXPECT_EQ(fmt::format("{} {}", Patcher_getLocalVersion(), file()), "0 installed");
    played.removeLayers();
    EXPECT_EQ(Patcher_initresource(), Patcher_OK);
    EXPECT_EQ(fmt::format("{} {}", Patcher_getLocalVersion(), file()), "125 none");
}

} // namespace
