/*
 * Checks reading from packages and loose files, copying what is shipped, choosing a package
 * variant and passing native messages to the log. FilesTest makes a folder with shipped and assets
 * in it, points the engine and the config there and gathers log lines in logged. mount writes a
 * package of three files and opens it as data in a given layer, after which names such as data/a
 * can be opened. Layers, packages and the log sink belong to no object of the fixture, so the
 * destructor takes them down before it removes the folder.
 */
#include "engine/Engine.h"
#include "files/AFilePackageDiffUtility.h"
#include "files/AFileStream.h"
#include "files/AFileWrapper.h"
#include "files/ANativeRuntime.h"
#include "files/StreamingAssetHelper.h"
#include "host/StartConfig.h"
#include "host/log/KZDebug.h"
#include "host/tasks/MainThreadTask.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <thread>

using OmbraEngine::Log;
using OrvelMobile::Package;
namespace fs = std::filesystem;

namespace {

const std::string large(20'000, 'x');
std::string logged;

// A game folder with what is shipped, and the assets folder.
struct FilesTest : testing::Test {
    const fs::path root = fs::path(testing::TempDir()) / "files";
    OmbraEngine::Engine engine;
    StartConfig config;

    FilesTest() {
        fs::remove_all(root);
        fs::create_directories(root / "assets/package");
        fs::create_directories(root / "shipped/config");
        engine.application.streamingAssetsPath = root / "shipped";
        config.AssetsPath = root / "assets";
        logged.clear();
        // The sink is set before the Init calls so that what they log is gathered too.
        Log::setSink([](const OmbraEngine::LogEntry& entry) {
            logged += fmt::format("{} {}\n", static_cast<int>(entry.type), entry.text);
        });
        ANativeRuntime::Init();
        AFilePackageDiffUtility::Init(config);
    }
    ~FilesTest() override {
        AFileWrapper::exp_af_CloseAllFilePackages();
        AFileWrapper::exp_af_RemoveAllPackageLayers();
        Log::setSink(nullptr);
        OrvelMobile::exp_init_OmbraLog(nullptr);
        fs::remove_all(root);
    }

    // The folder has to exist: a stream that can't open its file drops the text without an error.
    void write(const char* path, std::string_view text) const {
        std::ofstream(root / path, std::ios::binary) << text;
    }
    // a and b are stored as they are, 10 bytes each, and large is compressed. The flush has to
    // come before the package is opened through the wrapper, or its files might not be on disk
    // yet. An ASSERT that fails here leaves only mount, not the test that called it.
    void mount(int layer) const {
        Package::create(root / "assets/package/data.png");
        Package package(root / "assets/package/data.png");
        package.add("a", "0123456789", false);
        package.add("b", "abcdefghij", false);
        package.add("large", large);
        package.flush();
        ASSERT_TRUE(AFileWrapper::af_InitPackageLayer(layer, root / "assets", true));
        ASSERT_TRUE(AFileWrapper::af_OpenFilePackage(layer, "package/data.png", "data"));
    }
    // Reads from the stream's buffer directly, so whitespace is kept and no end flag is set on the
    // stream.
    static std::string rest(std::istream& stream) { return {std::istreambuf_iterator(stream), {}}; }
};

TEST_F(FilesTest, StreamsReadWhereTheBytesLie) {
    mount(0);
    write("assets/loose", large + "end");
    const auto a = AFileStream::Open("data/a"), b = AFileStream::Open("Data/B"),
               loose = AFileStream::Open("loose"), copy = AFileStream::Open("data/large");
    std::string mixed;
    // Both streams read the same package file, so each has to keep a place of its own.
    for (int i = 0; i < 5; ++i) mixed += {static_cast<char>(a->get()), static_cast<char>(b->get())};
    EXPECT_EQ(mixed, "0a1b2c3d4e");
    EXPECT_EQ(a->FileName(), root / "assets/package/data.png");
    EXPECT_EQ(b->FileOffset(), a->FileOffset() + 10);
    a->seekg(-2, std::ios::end);
    EXPECT_EQ(a->tellg(), 8);
    EXPECT_EQ(rest(*a), "89");
    a->clear();
    a->seekg(20);
    EXPECT_EQ(a->get(), std::char_traits<char>::eof());

    // loose has 20,003 bytes. After one get, 20,002 are left for a read of 20,010, so the read
    // meets the end and gcount tells how many came.
    std::string text(large.size() + 10, '\0');
    loose->get();
    loose->read(text.data(), text.size()); // buffered bytes, the rest at once, and then the end
    EXPECT_EQ(text.substr(0, loose->gcount()), large.substr(1) + "end");
    EXPECT_TRUE(loose->isSepFile() && !loose->isCompressed());
    EXPECT_EQ(rest(*copy), large);
    EXPECT_TRUE(copy->isCompressed() && copy->FileName().empty());

    // Windows nest: 6 bytes from 2 of b are cdefgh, and 4 from 1 of those are defg. The inner
    // stream is a temporary that is gone after this line, so the outer one can't lean on it.
    AFileStream window(AFileStream(*b, 2, 6), 1, 4);
    EXPECT_EQ(rest(window), "defg");
    AFileStream end(*copy, copy->Length() - 3, 3);
    EXPECT_EQ(rest(end), "xxx");
    // 2 + 9 is 11, one more than b has.
    EXPECT_THROW(AFileStream(*b, 2, 9), ArgumentOutOfRangeException);
    EXPECT_THROW(AFileStream(*b, -1, 1), ArgumentOutOfRangeException);
    try {
        AFileStream::Open("data/none");
        FAIL();
    } catch (const IOException& failure) {
        EXPECT_EQ(failure.message(), "failed to call exp_af_GetFileInfoInRealPckFile: data/none");
    }
}

// The scripts open a cache layer in front of the packages, and append another one. After a restart they do so
// again.
TEST_F(FilesTest, TheCacheLayerCanBeOpenedAgain) {
    fs::create_directories(root / "cache/package");
    fs::create_directories(root / "more");
    write("more/c", "appended");
    // The first round creates the cache package and the second opens what it left. Both begin
    // without a cache layer, so the calls to uncompress and to flush return false.
    for (const bool restarted : {false, true}) {
        ASSERT_EQ(AFileWrapper::UncompressCachePackageLayer, -1);
        EXPECT_FALSE(AFileWrapper::UncompressFileToCacheLayer("data/large"));
        EXPECT_FALSE(AFileWrapper::FlushAllPackagesOfLayer());
        AFileWrapper::af_SetBaseDir(root / "pck");
        mount(1);
        ASSERT_TRUE(AFileWrapper::af_InsertPackageLayer(1, root / "cache", false));
        AFileWrapper::useAsCacheLayer(1);
        ASSERT_TRUE((restarted ? AFileWrapper::af_OpenFilePackage
                               : AFileWrapper::af_CreateFilePackage)(1, "package/data.png", "data"));
        ASSERT_TRUE(
            AFileWrapper::af_InitPackageLayer(AFileWrapper::PackageLayerCount(), root / "more", true));
        EXPECT_EQ(AFileWrapper::af_ReadAllText("c"), "appended");
        EXPECT_EQ(AFileWrapper::af_ReadAllText("data/a"), "0123456789");

        // In the first round data/large comes compressed from the mounted package.
        // OpenAsUncompressed then puts a plain copy into the cache, which Open finds in the second
        // round.
        EXPECT_EQ(AFileStream::Open("data/large")->isCompressed(), !restarted);
        const auto stream = AFileStream::OpenAsUncompressed("data/large");
        EXPECT_EQ(stream->FileName(), root / "cache/package/data.png");
        EXPECT_EQ(rest(*stream), large);
        EXPECT_TRUE(AFileWrapper::FlushAllPackagesOfLayer());
        AFileWrapper::exp_af_CloseAllFilePackages();
        AFileWrapper::exp_af_RemoveAllPackageLayers();
    }
}

TEST_F(FilesTest, ShippedPackagesAreCopiedPartByPart) {
    fs::create_directories(root / "shipped/res_base");
    // With 9000 given here, the 20,000 bytes of a lie whole in data.pk1.png, and there is no
    // data.pk2.png.
    Package::create(root / "shipped/res_base/data.png", 9000);
    {
        Package package(root / "shipped/res_base/data.png");
        package.add("a", large, false);
        package.flush();
    }
    EXPECT_EQ(AFileWrapper::exp_GetPackageFileLength("assets://res_base/data.pk1.png"), 20'000);
    EXPECT_EQ(AFileWrapper::exp_GetPackageFileLength("assets://res_base/data.pk2.png"), std::nullopt);
    for (const std::string part : {"data.png", "data.pk1.png"})
        EXPECT_TRUE(AFileWrapper::exp_CopyPackageFile("assets://res_base/" + part, root / "assets" / part));
    EXPECT_EQ(Package(root / "assets/data.png").find("a")->read(), large);
    // A missing source is told by false alone; a target that can't be written, as in the next
    // copy, is logged as well.
    EXPECT_FALSE(AFileWrapper::exp_CopyPackageFile("assets://none", root / "assets/none"));
    EXPECT_EQ(logged, "");
    EXPECT_FALSE(AFileWrapper::exp_CopyPackageFile("assets://res_base/data.png", root / "none/data.png"));
    EXPECT_TRUE(logged.starts_with("0 cannot copy assets://res_base/data.png: ")) << logged;

    EXPECT_GT(AFileWrapper::exp_af_GetDiskFreeSpace(root / "not/yet/there"), 0);
}

TEST_F(FilesTest, ShippedFilesCanBeReplacedByOthers) {
    // The byte FF can't occur in UTF-8: ReadFileText puts U+FFFD in its place, while ReadFileBytes
    // hands it on.
    write("shipped/a.txt", "a \xFF");
    EXPECT_EQ(StreamingAssetHelper::ReadFileText("a.txt"), "a \uFFFD");
    fs::create_directories(root / "assets/streamingassets");
    // The folder holds no a.txt yet, so the shipped one is still read; the replacement counts once
    // it is written.
    StreamingAssetHelper::SetDebugBaseDir(root / "assets");
    EXPECT_EQ(StreamingAssetHelper::ReadFileBytes("a.txt"), "a \xFF");
    write("assets/streamingassets/a.txt", "instead");
    EXPECT_EQ(StreamingAssetHelper::ReadFileBytes("a.txt"), "instead");
    EXPECT_EQ(StreamingAssetHelper::ReadFileText("none.txt"), std::nullopt);
    EXPECT_EQ(StreamingAssetHelper::ReadFileText("config"), std::nullopt); // a folder
}

TEST_F(FilesTest, WorkerThreadsHaveShippedFoldersCopied) {
    write("shipped/config/a.txt", "a");
    MainThreadTask::Init();
    // The main thread keeps stepping the engine until the worker sets this, as tasks meant for the
    // main thread need it to go on running. It is set last, so the copy is there when the loop
    // ends.
    std::atomic<bool> finished = false;
    std::jthread worker([&] {
        EXPECT_TRUE(
            StreamingAssetHelper::CopyAssetDirectoryInThread("config", root / "assets/copy", "title"));
        EXPECT_FALSE(StreamingAssetHelper::CopyAssetDirectoryInThread("none", root / "assets/copy", "title"));
        finished = true;
    });
    while (!finished) engine.Step(0.01f);
    EXPECT_EQ(StreamingAssetHelper::TryReadAllBytes(root / "assets/copy/a.txt"), "a");
}

TEST_F(FilesTest, ChoosesThePackageVariant) {
    constexpr const char* defaults = "shipped/config/afile_default_diff_name_config.xml";
    constexpr const char* stored = "assets/afile_diff_name.xml";
    const auto next = [] { return AFilePackageDiffUtility::GetDiffNameForNextRun(); };
    EXPECT_EQ(next(), "");
    EXPECT_EQ(AFilePackageDiffUtility::GetEvaluationDiffName(), "");

    // The match ignores case, english for English, and an unknown language is logged and passed
    // over. Language 14 has no entry here, so the default name applies.
    write(defaults, "<c default_diff_name='other' evaluation_diff_name='trial'>"
                    "<system_langauage language_name='Klingon' diff_name='k'/><x language_name='English'/>"
                    "<system_langauage language_name='english' diff_name='en'/></c>");
    EXPECT_EQ(next(), "en");
    EXPECT_NE(logged.find("Klingon"), std::string::npos);
    engine.application.systemLanguage = 14;
    EXPECT_EQ(next(), "other");

    write(stored, "<afile_diff_name/>");
    // A stored file without a name gives nullopt, and one that can't be parsed gives an empty
    // name. Neither falls back to the default, other.
    EXPECT_EQ(next(), std::nullopt);
    EXPECT_EQ(AFilePackageDiffUtility::GetDiffName(), std::nullopt);
    write(stored, "no XML");
    EXPECT_EQ(next(), "");
    // Quotes and & have a meaning in XML, so this name shows that writing and reading keep them.
    AFilePackageDiffUtility::SetDiffNameForNextRun("\"h&d\"");
    EXPECT_EQ(next(), "\"h&d\"");
    EXPECT_EQ(AFilePackageDiffUtility::GetDiffName(), "\"h&d\"");
    // Once GetDiffName has returned a name it stays with it, whatever is set for the next run; the
    // nullopt above wasn't kept.
    AFilePackageDiffUtility::SetDiffNameForNextRun("later");
    EXPECT_EQ(AFilePackageDiffUtility::GetDiffName(), "\"h&d\"");

    // The utility looks at this same config object, not at a copy made by Init, so clearing the
    // path reaches it.
    config.AssetsPath.clear();
    EXPECT_THROW(next(), InvalidOperationException);
}

TEST_F(FilesTest, NativeMessagesReachTheLog) {
    using enum OrvelMobile::LogType;
    // Error, Assert and Exception come out as type 0 in both rounds; Warning and Info, 2 and 3,
    // are dropped while suppressed. That makes five lines and then three.
    for (const bool suppressed : {false, true}) {
        debugSwitches.IsSuppressLog = suppressed;
        for (const auto type : {Error, Assert, Warning, Info, Exception}) OrvelMobile::log(type, "m");
    }
    debugSwitches.IsSuppressLog = false;
    EXPECT_EQ(logged, "0 m\n0 m\n2 m\n3 m\n0 m\n0 m\n0 m\n0 m\n");
}

} // namespace
