/*
 * Checks reading files through PackFs, a stack of numbered layers in which the lowest number that
 * holds a path answers. Tests build loose files and packages below a temporary folder with write()
 * and pack(), add them as layers, open the packages under a path prefix, and compare what readAll,
 * exists and locate find. Log messages are collected in logged, where the tests on damaged files
 * look for them. The log callback calls back into the same PackFs, so a message written in the
 * middle of a call also tests that the call can be re-entered.
 */
#include "native/PackFs.h"
#include "native/NativeLog.h"
#include "util/Exceptions.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <sys/inotify.h>
#include <thread>
#include <unistd.h>

using namespace OrvelMobile;
namespace fs = std::filesystem;

namespace {

std::string logged;
PackFs* listener; // hears the log, and asks for files in its turn

struct PackFsTest : testing::Test {
    const fs::path root = fs::path(testing::TempDir()) / "packs";
    PackFs packs;

    PackFsTest() {
        // Files left by a run that broke off would otherwise answer in this one.
        fs::remove_all(root);
        logged.clear();
        // Must be set before the callback is installed, because the callback uses it.
        listener = &packs;
        exp_init_OmbraLog([](LogType, const std::string& text) {
            logged += text;
            listener->exists("config");
        });
    }
    ~PackFsTest() override {
        // Comes before packs is destroyed, since a message logged during its destruction would
        // call into it through listener.
        exp_init_OmbraLog(nullptr);
        fs::remove_all(root);
    }

    std::string folder(const char* name) const { return (root / name).string(); }
    void write(const char* path, std::string_view text) const {
        fs::create_directories((root / path).parent_path());
        std::ofstream(root / path, std::ios::binary) << text;
    }
    void pack(const char* path, const std::map<std::string, std::string>& files) const {
        fs::create_directories((root / path).parent_path());
        Package::create(root / path);
        Package package(root / path);
        // Until the flush, somebody who opens the file does not see what was added. The Package
        // then closes at the end of this function, so that a test can open the file for writing
        // itself.
        for (const auto& [name, text] : files) package.add(name, text);
        package.flush();
    }
};

TEST_F(PackFsTest, TheFirstLayerThatHoldsAPathAnswers) {
    write("low/a.txt", "low a");
    write("low/b.txt", "low b");
    write("high/b.txt", "high b");
    write("packed/a.txt", "hidden");
    // With false the loose files of the folder do not answer, just the packages opened in it, so
    // packed/a.txt stays hidden.
    ASSERT_TRUE(packs.initLayer(0, folder("packed"), false));
    ASSERT_TRUE(packs.initLayer(1, folder("low"), true));
    EXPECT_EQ(packs.readAll("b.txt"), "low b");
    // Pushes the layer for low from 1 to 2, and high now answers first for b.txt.
    ASSERT_TRUE(packs.insertLayer(1, folder("high"), true));
    EXPECT_EQ(packs.readAll("a.txt"), "low a");
    EXPECT_EQ(packs.readAll("b.txt"), "high b");
    EXPECT_EQ(packs.readAll("c.txt"), std::nullopt);

    // An index in use replaces that layer: high is gone, the count stays 3, and b.txt comes from
    // low again.
    ASSERT_TRUE(packs.initLayer(1, folder("packed"), false));
    EXPECT_EQ(packs.layerCount(), 3);
    EXPECT_EQ(packs.readAll("b.txt"), "low b");
    // With three layers, 3 would append one; 4 would leave a gap and is refused.
    EXPECT_FALSE(packs.initLayer(4, folder("low"), true));
    EXPECT_FALSE(packs.insertLayer(-1, folder("low"), true));
    packs.removeLayers();
    EXPECT_FALSE(packs.exists("a.txt"));
    packs.initLayer(0, "", true); // the current folder, not the root of the disk
    EXPECT_FALSE(packs.exists("etc/passwd"));
}

TEST_F(PackFsTest, LooseFilesMatchWhateverTheirLetterCase) {
    write("game/Lua/UI/Main.lua", "main");
    write("game/lua/ui/other.lua", "lower"); // a second folder that differs in case only
    write("secret.txt", "outside");
    packs.initLayer(0, folder("game"), true);

    const auto location = packs.locate("Lua\\UI\\Main.lua");
    ASSERT_TRUE(location);
    EXPECT_EQ(location->file, folder("game") + "/Lua/UI/Main.lua");
    // A negative length marks a whole loose file, as opposed to a range inside a package.
    EXPECT_LT(location->length, 0);
    // The last of these matches the folder lua/ui exactly, but Main.lua lies in Lua/UI. A search
    // that stopped at the first matching folder would miss it.
    for (const char* path : {"LUA/ui/MAIN.lua", "lua//./x/../UI/main.lua", "lua/ui/main.lua"})
        EXPECT_EQ(packs.readAll(path), "main") << path;
    EXPECT_EQ(packs.readAll("LUA/UI/OTHER.LUA"), "lower");
    // A full path works too as long as it leads into the layer's folder; the one to secret.txt
    // below does not.
    EXPECT_EQ(packs.readAll(folder("game") + "/Lua/UI/main.lua"), "main");

    // These climb out of the folder, or name a folder or nothing at all. The first parent step in
    // lua/../../secret.txt is still inside, the second is not.
    for (const std::string path : {"../secret.txt", "lua/../../secret.txt", "..\\secret.txt", "", "lua", "/"})
        EXPECT_FALSE(packs.exists(path)) << path;
    EXPECT_FALSE(packs.exists(folder("secret.txt")));
}

TEST_F(PackFsTest, AFolderIsListedAgainOnlyWhenItHasChanged) {
    write("game/First.txt", "first");
    packs.initLayer(0, folder("game"), true);
    // Listing a folder opens it, which gives an IN_OPEN event. Without IN_NONBLOCK the read below
    // would hang when there is none, and no event is just what the test hopes to see.
    const int watcher = inotify_init1(IN_NONBLOCK);
    ASSERT_GE(inotify_add_watch(watcher, folder("game").c_str(), IN_OPEN), 0);
    const auto aMissLists = [&] {
        EXPECT_FALSE(packs.exists("none.txt"));
        char events[4096];
        return read(watcher, events, sizeof events) > 0;
    };
    // While the folder has just changed, its time stamp cannot rule out another change in the same
    // tick, so it is listed at each miss. The loop gives it up to 150 times 20 ms, or 3 s.
    for (int wait = 0; wait < 150 && aMissLists(); ++wait) // until the folder's time stamp is old enough
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    EXPECT_FALSE(aMissLists());
    close(watcher);

    EXPECT_TRUE(packs.exists("FIRST.txt"));
    for (int i = 0; i < 50; ++i) { // many of them within one tick of the disk's clock
        const std::string name = std::to_string(i);
        // This miss leaves a fresh listing without the file. The file then appears with its ending
        // in capitals, so it can be found through a new listing but not by opening the path as it
        // was asked for.
        EXPECT_FALSE(packs.exists(name + ".txt"));
        write(("game/" + name + ".TXT").c_str(), "new");
        EXPECT_TRUE(packs.exists(name + ".txt")) << name;
    }
}

const std::string large(100'000, 'x'); // worth compressing

// What the game does: a debug folder, the updated packages, those it came with, and its own loose files. Then
// a cache in front of the packages.
TEST_F(PackFsTest, LayersOfPackagesAndLooseFilesWithACache) {
    pack("base/package/data.png", {{"old.txt", "base"}, {"patched.txt", "base"}, {"Large.bin", large}});
    pack("assets/package/data.png", {{"patched.txt", "patch"}});
    // Holds just old.txt. With the variant set, check() still expects "patch" for patched.txt, so
    // this package must be opened in addition to data.png and not in its place.
    pack("assets/package/data.hd.png", {{"old.txt", "hd"}});
    write("assets/data/own.txt", "own");
    write("assets/data/patched.txt", "shadowed");
    fs::create_directories(root / "cache/package");

    const auto start = [&](bool createCache) {
        ASSERT_TRUE(packs.initLayer(0, folder("debug"), true) && packs.setReadOnly(0, true));
        ASSERT_TRUE(packs.initLayer(1, folder("assets"), false) && packs.setReadOnly(1, true));
        ASSERT_TRUE(packs.initLayer(2, folder("base"), false) && packs.setReadOnly(2, true));
        ASSERT_TRUE(packs.initLayer(3, folder("assets"), true));
        // The numbers are those before the cache goes in. From then on the order is debug, cache,
        // packages of assets, packages of base, and loose files of assets, so
        // assets/data/patched.txt is shadowed by the package.
        for (const int layer : {1, 2}) ASSERT_TRUE(packs.openPackage(layer, "package/data.png", "data"));
        EXPECT_FALSE(packs.openPackage(1, "package/none.png", "none"));
        // The file exists, but the path leaves the layer's folder.
        EXPECT_FALSE(packs.openPackage(1, "../base/package/data.png", "data"));
        EXPECT_FALSE(packs.createPackage(1, "package/new.png", "new")); // read-only
        ASSERT_TRUE(packs.insertLayer(1, folder("cache"), false));
        ASSERT_TRUE(createCache ? packs.createPackage(1, "package/data.png", "data")
                                : packs.openPackage(1, "package/data.png", "data"));
    };
    const auto check = [&](const char* old) {
        EXPECT_EQ(packs.readAll("DATA/old.txt"), old);
        EXPECT_EQ(packs.readAll("data/patched.txt"), "patch");
        EXPECT_EQ(packs.readAll("Data\\own.txt"), "own");
        EXPECT_EQ(packs.readAll("data/large.bin"), large);
        EXPECT_FALSE(packs.exists("old.txt"));
        // The prefix has to match a whole part of the path: "data" does not cover "database".
        EXPECT_FALSE(packs.exists("database/old.txt"));
    };
    start(true);
    check("base");
    EXPECT_TRUE(packs.locate("data/large.bin")->compressed);
    // Layer 2 is the packages of assets by now, because the cache was inserted in front of them.
    EXPECT_FALSE(packs.uncompressToLayer("data/large.bin", 2)); // read-only
    EXPECT_TRUE(packs.uncompressToLayer("data/large.bin", 1));
    const auto cached = [&] {
        const auto location = packs.locate("data/large.bin");
        EXPECT_EQ(location->file, folder("cache/package/data.png"));
        EXPECT_FALSE(location->compressed);
        // Reads the raw range from the file, which gives the right text just because the copy is
        // stored uncompressed.
        return FileRange::wholeOf(location->file).read(location->offset, location->length);
    };
    EXPECT_EQ(cached(), large);
    check("base");

    packs.closePackages();
    packs.removeLayers();
    EXPECT_EQ(packs.layerCount(), 0);
    packs.setVariant("hd");
    start(false);
    check("hd");
    // The copy was made before the packages were closed, without a flush by the test, and has to
    // be there when the cache is opened again.
    EXPECT_EQ(cached(), large);
}

TEST_F(PackFsTest, ABadCopyInTheCacheHidesNothing) {
    // Has the same length as the real file, so comparing sizes would not show that it is outdated.
    pack("cache/data.png", {{"outdated", std::string(large.size(), 'o')}});
    pack("game/data.png", {{"outdated", large}, {"damaged", large}});
    ASSERT_TRUE(packs.initLayer(0, folder("cache"), false) && packs.makeCache(0));
    ASSERT_TRUE(packs.initLayer(1, folder("game"), false));
    for (const int layer : {0, 1}) ASSERT_TRUE(packs.openPackage(layer, "data.png", "data"));
    ASSERT_TRUE(packs.uncompressToLayer("data/damaged", 0));
    const auto copy = *packs.locate("data/damaged");
    // Overwrites five bytes of the copy behind the back of PackFs; the package in game keeps the
    // right contents.
    File(copy.file, File::Mode::Write).write("wrong", copy.offset);

    EXPECT_EQ(packs.readAll("data/damaged"), large);
    EXPECT_NE(logged.find("cached copy of data/damaged"), std::string::npos) << logged;
    // A bad copy is passed over at first. Uncompressing again replaces it, and from then on the
    // cache answers.
    for (const char* path : {"data/outdated", "data/damaged"}) {
        EXPECT_EQ(packs.locate(path)->file, folder("game/data.png")) << path;
        EXPECT_TRUE(packs.uncompressToLayer(path, 0));
        EXPECT_EQ(packs.locate(path)->file, folder("cache/data.png")) << path;
        EXPECT_EQ(packs.find(path)->open().read(), large) << path;
    }
    packs.closePackages();
}

TEST_F(PackFsTest, FilesThatCameWithTheApplication) {
    pack("data.png", {{"a.txt", "packed twice"}});
    Package::create(root / "main.obb");
    Package expansion(root / "main.obb");
    // Stored without compression, so the bytes of the inner package lie in main.obb as they are
    // and it can be opened in place.
    expansion.add("res_base/package/data.png", FileRange::wholeOf(root / "data.png").read(), false);
    expansion.add("config/a.xml", large);
    expansion.flush();
    write("shipped/Config/a.xml", "shadowed");
    write("shipped/config/b.xml", "loose");

    packs.assets.setFolder(0, folder("shipped"));
    packs.assets.setPackage(1, folder("main.obb"));
    // Among the assets the higher number wins, the reverse of the layers: the package at 1 hides
    // Config/a.xml in the folder at 0.
    EXPECT_EQ(packs.readAll("assets://config/A.xml"), large);
    EXPECT_EQ(packs.readAll("assets://Config/b.xml"), "loose");
    EXPECT_FALSE(packs.exists("assets://../data.png"));
    // The package holds this file deflated, so there is no range of plain bytes to open.
    EXPECT_THROW(packs.assets.find("assets://config/a.xml")->open(), IOException);

    packs.initLayer(0, "assets://res_base", true);
    EXPECT_TRUE(packs.openPackage(0, "package/data.png", "data"));
    EXPECT_EQ(packs.readAll("data/a.txt"), "packed twice");
    EXPECT_TRUE(packs.assets.remove(1));
    EXPECT_EQ(packs.readAll("assets://config/a.xml"), "shadowed");
    EXPECT_EQ(packs.readAll("data/a.txt"), "packed twice"); // still open
}

TEST_F(PackFsTest, SaysWhatIsDamaged) {
    pack("game/data.png", {{"a.txt", "right"}});
    packs.initLayer(0, folder("game"), false);
    ASSERT_TRUE(packs.openPackage(0, "data.png", "data"));
    const auto location = *packs.locate("data/a.txt");
    // As long as the text it replaces, so the contents are all that gives the damage away.
    File(location.file, File::Mode::Write).write("wrong", location.offset);
    EXPECT_EQ(packs.readAll("data/a.txt"), std::nullopt);
    EXPECT_NE(logged.find("cannot read data/a.txt: "), std::string::npos) << logged;

    write("game/data.png", "no package");
    EXPECT_FALSE(packs.openPackage(0, "data.png", "data"));
    EXPECT_NE(logged.find("is not a package"), std::string::npos) << logged;
}

TEST_F(PackFsTest, RecordsWhatIsRead) {
    write("game/A.txt", "a");
    write("game/b.txt", "b");
    packs.initLayer(0, folder("game"), true);
    packs.readAll("b.txt");
    packs.startRecording();
    for (const char* path : {"b.txt", "A.txt", "a.txt", "none"}) packs.readAll(path);
    packs.exists("b.txt");
    ASSERT_TRUE(packs.finishRecording(folder("read.txt")));
    packs.readAll("b.txt");
    // Just successful reads between start and finish count. The two spellings of a.txt give one
    // line in lower case, and the lines are sorted, not in the order of reading; none and the call
    // to exists leave no trace.
    EXPECT_EQ(FileRange::wholeOf(folder("read.txt")).read(), "a.txt\nb.txt\n");
}

TEST_F(PackFsTest, ThreadsReadWhileTheCacheGrows) {
    std::map<std::string, std::string> files;
    for (int i = 0; i < 40; ++i)
        files[std::to_string(i)] = std::string(2000 + i, static_cast<char>('a' + i % 26));
    pack("game/data.png", files);
    packs.initLayer(0, folder("cache"), false);
    packs.initLayer(1, folder("game"), false);
    fs::create_directories(folder("cache"));
    ASSERT_TRUE(packs.createPackage(0, "data.png", "data") && packs.openPackage(1, "data.png", "data"));
    {
        std::vector<std::jthread> readers;
        for (int reader = 0; reader < 3; ++reader)
            readers.emplace_back([&](std::stop_token stop) {
                for (std::size_t i = 0; !stop.stop_requested(); ++i)
                    EXPECT_EQ(packs.readAll("data/" + std::to_string(i % 40)), files[std::to_string(i % 40)]);
            });
        for (const auto& [name, text] : files) {
            EXPECT_TRUE(packs.uncompressToLayer("data/" + name, 0));
            // The flush runs when the size divides by 8, as 2000, 2008 and so on up to 2032 do:
            // five times in 40 copies.
            EXPECT_TRUE(text.size() % 8 || packs.flushLayer(0));
        }
        // Moves the layers the readers are searching. At the end of this block the jthreads are
        // asked to stop and joined.
        packs.insertLayer(0, folder("other"), true);
    }
    EXPECT_FALSE(packs.locate("data/7")->compressed);
}

} // namespace
