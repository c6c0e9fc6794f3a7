/*
 * Checks how a bundle header is read and written, and how ResourceLoader turns a path into a
 * bundle, from loose files and from a package, packed or as text. The fixture lays out a game
 * folder on disk, mounts it as package layer 0 and records the log entries. One helper sends a
 * path through the immediate call and the four asynchronous variants, stepping the engine until
 * the answers are in. The tests compare the results, the log lines and what a stop leaves behind.
 */
#include "assets/BundlePacking.h"
#include "assets/FileLoader.h"
#include "assets/ResourceManager.h"
#include "engine/Engine.h"
#include "engine/TextAsset.h"
#include "engine/bundles/Bundles.h"
#include "files/AFileWrapper.h"
#include "host/StopGameCleaner.h"
#include "host/tasks/MainThreadTask.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <future>
#include <regex>
#include <sstream>

using namespace AssetUtility;
using namespace OmbraEngine;
using namespace std::literals;
namespace fs = std::filesystem;

namespace {

// The header takes 22 bytes: four little-endian 32-bit numbers, of which the second is the special
// type, the third the option and the last the number of dependencies, then "a" and "a/b", each
// behind its length. The s suffix keeps the zero bytes, at which a plain C string would end.
TEST(BundleHeader, IsReadAsItIsWritten) {
    const std::string bytes = "\1\0\0\0\2\0\0\0\x08\0\0\0\1\0\0\0\1a\3a/b"s;
    std::istringstream stream(bytes + "rest");
    // 26 is the 22 header bytes and the four of "rest"; the stream must be left at 22, where the
    // contents begin.
    KZAssetBundleHeader header = KZAssetBundleHeader::Load(stream, 26);
    EXPECT_TRUE(header.specialType == KZAssetBundleHeader::BundleSpecialType::Texture && header.option == 8);
    EXPECT_TRUE(header.deps.at(0).name == "a" && header.deps[0].path == "a/b" && stream.tellg() == 22);
    EXPECT_EQ(header.Save(), bytes);
    // A length is written seven bits at a time, lowest first, with the high bit set while more
    // follow: 200 is 72 + 128, which gives 72 | 0x80 = 0xC8 and then 1.
    header.deps[0].name.resize(200, 'n');
    EXPECT_EQ(header.Save().substr(16, 2), "\xC8\1");
}

class LoaderTest : public testing::Test {
protected:
    // The listener holds this and Log::received() outlives the fixture, so the destructor has to
    // remove it by the id kept in heard.
    LoaderTest() : heard(Log::received().add([this](const LogEntry& entry) { log.push_back(entry.text); })) {
        Log::setSink([](const LogEntry&) {});
        MainThreadTask::Init();
        enginePart<Bundles>().classes = classes;
        // The tests share one path under TempDir, so what an earlier one wrote must go first.
        fs::remove_all(folder);
        fs::create_directories(folder / "game/loose");
        AFileWrapper::af_InitPackageLayer(0, folder / "game", true);
        TaskQueue::Instance().setTaskTimeLimit(1000);
    }
    ~LoaderTest() override {
        StopGameCleaner::ClearAll();
        // The threshold is static and would carry over into the next test.
        ResourceLoader::CreateImmidiateThreshold = 0;
        AFileWrapper::exp_af_CloseAllFilePackages();
        AFileWrapper::exp_af_RemoveAllPackageLayers();
        Log::received().remove(heard);
        Log::setSink(nullptr);
    }

    // A second write to the same name replaces the file. The name may climb out: "../../secret"
    // ends up beside the mounted game folder, not in it.
    void write(const std::string& name, std::string_view bytes) {
        std::ofstream(folder / "game/loose" / name, std::ios::binary) << bytes;
    }
    // root becomes further attributes of the bundle tag. file is looked up from where the bundle
    // lies: for data/sub/text, "../notes.txt" means data/notes.txt.
    static std::string text(std::string_view root = "", std::string_view file = "notes.txt") {
        return fmt::format(
            "<bundle {}><depends name='d' path='loose/d'/><asset class='TextAsset' bytes='{}'/></bundle>",
            root, file);
    }
    // The callback answers with notes whatever file the text names, so packing needs nothing on
    // disk.
    std::string packed(std::string_view text) const {
        return packBundle(text, classes, [this](const std::string&) { return notes; });
    }
    void play() {
        engine.Step(0);
        std::this_thread::yield();
    }

    // In each of the ways there are; all of them must come to the same, and say the same number of things.
    std::vector<LoadedBundle> loadInAllWays(const std::string& path) {
        // The callbacks write into this local by reference, so the function must not return before
        // the four of them have come.
        std::vector<LoadedBundle> results{ResourceLoader::LoadAssetBundleImmediate(path)};
        for (const bool syncIO : {false, true})
            for (const bool createImmediate : {false, true})
                ResourceLoader::AsyncLoadAssetBundle(
                    path, {syncIO, createImmediate},
                    [&](const LoadedBundle& loaded) { results.push_back(loaded); });
        while (results.size() < 5) play();
        // One more frame, to catch a callback that comes twice.
        play();
        EXPECT_EQ(results.size(), 5u) << path;
        return results;
    }

    Engine engine;
    const StoredClasses classes{std::array{&TextAsset::Type}};
    const fs::path folder = fs::path(testing::TempDir()) / "loader";
    std::string notes = std::string(100, 'n');
    std::vector<std::string> log;
    Signal<const LogEntry&>::Id heard;
};

TEST_F(LoaderTest, MakesTheSameBundleWhereverItLies) {
    const std::string bytes = packed(text());
    write("packed", bytes);
    write("text", text());
    write("notes.txt", notes);
    OrvelMobile::Package::create(folder / "game/data.png");
    {
        // The inner scope ends the package's life before af_OpenFilePackage opens the same file
        // for reading.
        OrvelMobile::Package package(folder / "game/data.png");
        package.add("stored", bytes, false);
        package.add("deflated", bytes);
        package.add("texture", packed(text("special='2'")));
        package.add("sub/text", "<?xml version='1.0'?>" + text("", "../notes.txt"));
        package.add("notes.txt", notes);
        package.flush();
    }
    AFileWrapper::af_OpenFilePackage(0, "data.png", "data");

    // A packed bundle that lies uncompressed is used straight from its file and a deflated one
    // through a stream; the texts and the one with special='2' keep neither.
    const struct {
        const char* path;
        bool fromFile, fromStream;
    } places[]{{"loose/packed", true, false},  {"loose/text", false, false},
               {"data/stored", true, false},   {"data/deflated", false, true},
               {"data/texture", false, false}, {"data/sub/text", false, false}};
    for (const auto& [path, fromFile, fromStream] : places) {
        for (const LoadedBundle& loaded : loadInAllWays(path)) {
            ASSERT_TRUE(loaded.bundle) << path << log.at(0);
            EXPECT_EQ(as<TextAsset>(loaded.bundle->LoadAllAssets().at(0).get())->text(), notes) << path;
            EXPECT_EQ(loaded.header.deps.at(0).path, "loose/d") << path;
            EXPECT_TRUE(loaded.fileInfo.createFromFile == fromFile &&
                        loaded.fileInfo.hasSourceStream == fromStream)
                << path;
        }
    }
    FileLoader::EnableLog(true);
    // 26 is the packed header: 16 bytes of numbers, 2 for "d" and 8 for "loose/d" with their
    // lengths. A text reports the same length as its packed form.
    for (const char* path : {"data/stored", "loose/text"})
        EXPECT_EQ(ResourceLoader::LoadAssetBundleImmediate(path).fileInfo.fileLength, std::ssize(bytes) - 26);
    EXPECT_TRUE(log.empty());
    // The failed load must leave no line in the I/O log: the pattern has to match the whole of it,
    // and a dot matches no newline.
    ResourceLoader::LoadAssetBundleImmediate("none");
    EXPECT_TRUE(std::regex_match(
        FileLoader::GetLog(),
        std::regex("=+iolog=+\ndata/stored @ .+ ms\nloose/text @ .+ ms\ntotal time: .+ ms\n")));
}

TEST_F(LoaderTest, OnlyASmallFileIsMadeInOneStepAndNoneBesideALargeTemplate) {
    const std::string bytes = packed(text());
    write("packed", bytes);
    const auto comesAtOnce = [&](std::ptrdiff_t threshold) {
        ResourceLoader::CreateImmidiateThreshold = static_cast<int>(threshold);
        // Shared, because the callback may come after this lambda has returned.
        const auto came = std::make_shared<bool>();
        ResourceLoader::AsyncLoadAssetBundle("loose/packed", {true, false, TaskQueuePriority::RealTime},
                                             [came](const auto&) { *came = true; });
        return *came;
    };
    // The threshold is exclusive: a file of n bytes comes at once under n + 1 but not under n.
    EXPECT_TRUE(comesAtOnce(std::ssize(bytes) + 1));
    EXPECT_FALSE(comesAtOnce(std::ssize(bytes)));
    ASSERT_TRUE(ResourceLoader::LargePrefabLock.TryLockExclusive());
    EXPECT_FALSE(comesAtOnce(std::ssize(bytes) + 1));
}

TEST_F(LoaderTest, WhatIsBadGivesOneNullAndOneLine) {
    // Keeps the bundle short, as each of its truncations is loaded in five ways below.
    notes = "n";
    const std::string bytes = packed(text());
    write("../../secret", "outside");
    std::vector<std::string> bad{text("", "none.txt"), text("", "../../secret"), text("special='x'"),
                                 "<bundle", "<b/>"};
    for (std::size_t size = 0; size < bytes.size(); ++size) bad.push_back(bytes.substr(0, size));
    // Read as little-endian numbers these are 2147483647 and, if signed, -1. Offset 12 holds the
    // number of dependencies and 16 the length of the first name; 38 already lies behind the 26
    // header bytes.
    for (const std::string lie : {"\xff\xff\xff\x7f", "\xff\xff\xff\xff"})
        for (const std::size_t at : {std::size_t{12}, std::size_t{16}, std::size_t{38}, bytes.size() - 26,
                                     bytes.size() - 22, bytes.size() - 9, bytes.size() - 5})
            bad.push_back(std::string(bytes).replace(at, 4, lie));

    for (const std::string& file : bad) {
        write("bad", file);
        log.clear();
        for (const LoadedBundle& loaded : loadInAllWays("loose/bad")) EXPECT_FALSE(loaded.bundle) << file;
        // One line for each of the five loads, so a failure is neither silent nor told twice.
        EXPECT_EQ(log.size(), 5u) << file;
        for (const std::string& line : log) EXPECT_NE(line.find(": loose/bad\n"), line.npos) << line;
    }
    for (const LoadedBundle& loaded : loadInAllWays("loose/none")) EXPECT_FALSE(loaded.bundle);
}

TEST_F(LoaderTest, ABadTextSaysWhereToLook) {
    for (const auto& [file, advice] : {std::pair{" " + text(), "it must begin with <b"},
                                       {"<bundle>\n<asset/>\n<asset name=lamp/>\n</bundle>", "in line 3"}}) {
        write("bad", file);
        loadInAllWays("loose/bad");
        EXPECT_NE(log.back().find(advice), std::string::npos) << log.back();
    }
}

TEST_F(LoaderTest, AWarningTellsTheFileOfABundleWithoutAName) {
    write("odd", "<bundle><lamp/><asset class='TextAsset' watt='3'/></bundle>");
    for (const LoadedBundle& loaded : loadInAllWays("loose/odd")) loaded.bundle->LoadAllAssets();
    // Two lines for each of the five loads; the bundle has no name attribute, so they must show
    // its path instead.
    EXPECT_EQ(log.size(), 10u);
    for (const std::string& line : log) EXPECT_TRUE(line.starts_with("bundle \"loose/odd\"")) << line;
}

using LoaderThreadsTest = LoaderTest;

TEST_F(LoaderThreadsTest, NothingOfALoadOutlastsAStop) {
    notes.resize(300'000);
    write("a", packed(text()));
    write("b", text());
    write("d", packed("<bundle><asset class='TextAsset' bytes='notes.txt'/></bundle>"));
    write("notes.txt", notes);
    // The iterator's own descriptor is counted both before and after, so it cancels out.
    const auto openFiles = [] { return std::distance(fs::directory_iterator("/proc/self/fd"), {}); };
    const auto filesBefore = openFiles();

    int answers = 0;
    // The stop comes after round / 2 frames, and so meets the loads at ever later stages, while
    // the threshold and syncIO alternate with periods of two and three rounds.
    for (int round = 0; answers < 200; ++round) { // ever later, until the loads have had time to end
        TaskQueue::Instance().setTaskTimeLimit(1000);
        ResourceLoader::CreateImmidiateThreshold = round % 2 ? 0 : INT32_MAX;
        // Each callback holds a copy, so a use count of one after the stop proves that the
        // callbacks have been destroyed, whether they were called or not.
        const auto game = std::make_shared<int>();
        for (const char* path : {"loose/a", "loose/b", "loose/none", "loose/d"})
            ResourceManager::Instance().AsyncLoadResourceManually(
                path, {.syncIO = round % 3 == 0}, [&, game](int, EngineObject*) { ++answers; });
        for (int frame = 0; frame < round / 2; ++frame) play();

        StopGameCleaner::ClearAll();
        engine.routines.Start(nullptr, ResourceLoader::ReleaseLoadingAssetBundles());
        ASSERT_EQ(game.use_count(), 1) << "a callback is still held after round " << round;
    }

    // Waits until the worker has come to a task added after the loads, before counting what is
    // left.
    std::promise<void> idle;
    enginePart<Bundles>().worker.AddTask([&] { idle.set_value(); });
    idle.get_future().wait();
    engine.resources.UnloadUnusedAssets();
    for (int frame = 0; frame < 3; ++frame) play();
    EXPECT_TRUE(EngineObject::FindObjectsOfTypeAll(&AssetBundle::Type).empty());
    EXPECT_TRUE(EngineObject::FindObjectsOfTypeAll(&TextAsset::Type).empty());
    EXPECT_EQ(openFiles(), filesBefore);
    EXPECT_TRUE(ResourceLoader::LargePrefabLock.TryLockExclusive());
}

} // namespace
