/*
 * Builds package files in a scratch assets folder and checks which of them a game reads: the base
 * ones, those of the preview, the prologue's files or the plain copies in a cache. Some tests
 * start a whole game and judge by its log, others mount packages through KZGame and read files
 * back. KZGame keeps static state, so it has to be cleared between one Init and the next, and
 * after each test.
 */
#include "tests/support/GameTest.h"

#include "files/AFileWrapper.h"
#include "game/KZGame.h"
#include "native/Package.h"

namespace {

class PackagesTest : public GameTest {
protected:
    ~PackagesTest() override { KZGame::ClearStaticState(); }

    // A package in that folder of the assets, with these files.
    void pack(const std::string& where, const std::string& name,
              const std::map<std::string, std::string>& files = {}) {
        const std::filesystem::path file = folder / "assets" / where / "package" / (name + ".png");
        std::filesystem::create_directories(file.parent_path());
        OrvelMobile::Package::create(file);
        OrvelMobile::Package package(file);
        for (const auto& [path, text] : files) package.add(path, text);
        package.flush();
    }

    // All that a game has; a file says where they are.
    void packAll(const std::string& where) {
        for (const char* name :
             {"3rd", "arts", "configs", "lua", "maps", "models", "scenes", "shaders", "sound", "surfaces"})
            pack(where, name);
        pack(where, "data", {{"where.txt", where}});
    }
};

TEST_F(PackagesTest, AGameStartsFromItsPackages) {
    write("shipped/entrypoint/standard.xml",
          "<entry SkipMovie='True' SkipPrologue='True' RelativeAssetsPath='./assets'/>");
    packAll("");
    // packAll makes an empty lua package, so the one with content has to be packed after it.
    pack("", "lua",
         {{"preload.lua", "function GetGameDataSendFilter() end function StartGame() print 'packed' end "
                          "return function() return true end"}});
    start({});
    EXPECT_TRUE(logged("LUA: packed"));
}

TEST_F(PackagesTest, ThePrologueIsPlayedInAFolderOfItsOwnUntilTheGameIsThere) {
    // Without SkipPrologue the game begins with the prologue.
    write("shipped/entrypoint/standard.xml", "<entry SkipMovie='True' RelativeAssetsPath='./assets'/>");
    // The print is part of the return list, so it runs as soon as preload is loaded and tells the
    // assets path of that very start.
    const std::string saysWhere = "function GetGameDataSendFilter() end return function() return true end, "
                                  "print(require('EntryPointConfig').AssetsPath)";
    write("assets/prologue/Lua/Types/Vector.lua", vectorScript);
    write("assets/prologue/Lua/Types/Rect.lua", "");
    write("assets/prologue/pck/Lua/preload.lua", saysWhere); // such a copy comes before all others
    start({});
    EXPECT_TRUE(logged("LUA: " + (folder / "./assets/prologue").string()));
    EXPECT_EQ(EntryPointParam::AssetsPath, application->config.AssetsPath);

    packAll("");
    pack("", "lua", {{"preload.lua", saysWhere}});
    // The log is emptied so that the last check sees only the second start, which must not mention
    // the prologue folder.
    log.clear();
    // The flag has to be set before the restart, which then picks the full game.
    application->config.SetFileFlag(StartConfig::Flag::PrologueGameResReady, true);
    application->RestartGame();
    playUntilStarted();
    EXPECT_TRUE(logged("LUA: " + (folder / "./assets").string()) && !logged("assets/prologue"));
}

TEST_F(PackagesTest, WhatThePrologueReadsIsWrittenDownAtTheRestart) {
    // Both flag files are empty: that they exist is enough, but they must be there before the
    // start.
    write("assets/prologuedevmode.flag", "");
    write("assets/orvelfileloadstats.flag", "");
    start({{"preload", "function GetGameDataSendFilter() end return function() return true end"}});
    // The list is written by the restart, so it can be read only afterwards.
    application->RestartGame();
    playUntilStarted();
    std::ifstream list(folder / "assets/prologueloadedrespaths.txt");
    const std::string text(std::istreambuf_iterator<char>(list), {});
    EXPECT_NE(text.find("lua/preload.lua"), text.npos) << text;
}

TEST_F(PackagesTest, WhatIsPlayedDecidesWhichPackagesAnswer) {
    StartConfig config;
    config.services.dataPath = folder;
    config.RelativeAssetsPath = "./assets";
    config.SimulatedPlatform = VersionMode::WINDOWS;
    config.UsePlatformPatch = true;
    for (const char* where : {"", "preview", "prologue"}) {
        packAll(where);
        pack(where, "platwin", {{"patch.txt", where}});
    }
    // Mounts the packages afresh for one mode. The old state is cleared first, and the runtime
    // values are worked out after the mode is set and before Init uses them. config is shared by
    // all calls, so both switches are set each time.
    const auto mount = [&](bool preview, bool prologue) {
        KZGame::ClearStaticState();
        config.services.previewMode = [=] { return preview; };
        config.UsePrologueRes = prologue;
        config.DetermineRuntimeConfig();
        return KZGame::Instance().Init(config);
    };
    const auto read = [](const char* path) {
        // A file that no mounted package holds reads as "nothing". Otherwise the text names the
        // folder whose package answered.
        return AFileWrapper::af_ReadFileAllBytes(path).value_or("nothing");
    };

    EXPECT_TRUE(mount(false, false));
    EXPECT_EQ(read("data/where.txt") + read("platwin/patch.txt"), "");
    EXPECT_TRUE(mount(true, false));
    EXPECT_EQ(read("data/where.txt") + read("platwin/patch.txt"), "previewpreview");
    EXPECT_TRUE(mount(false, true)); // its own packages are those of the base resources
    EXPECT_EQ(read("data/where.txt") + read("platwin/patch.txt"), "nothingnothing");

    // The base folder still has its maps package, but the preview does not fall back on it. The
    // base mounts as before until its own copy is removed too.
    std::filesystem::remove(folder / "assets/preview/package/maps.png");
    EXPECT_FALSE(mount(true, false));
    EXPECT_TRUE(logged("Failed to open preview package: package/maps.png"));
    EXPECT_TRUE(mount(false, false));
    std::filesystem::remove(folder / "assets/package/maps.png");
    EXPECT_FALSE(mount(false, false));
    EXPECT_TRUE(logged("Failed to open resource package: package/maps.png"));
}

TEST_F(PackagesTest, PlainCopiesAreKeptInALayerOfTheirOwn) {
    StartConfig config;
    config.services.persistentDataPath = folder / "assets";
    config.DetermineRuntimeConfig();
    packAll("");
    // A long run of one letter is stored compressed, which the checks below rely on.
    pack("", "data", {{"long.txt", std::string(5000, 'x')}});
    const std::string cache = folder / "cache", late = folder / "late";
    write("late/data/long.txt", "too late");
    EXPECT_FALSE(KZGame::Instance().OpenUncompressCachePackageLayer(cache, true)); // there is nothing to copy
    // The first round makes the cache and the second opens the one left on disk. So in the second
    // round the file is plain before anything is copied, and compressed equals isNew.
    for (const bool isNew : {true, false}) {
        ASSERT_TRUE(KZGame::Instance().Init(config));
        EXPECT_TRUE(AFileWrapper::exp_af_GetFileInfoInRealPckFile("data/long.txt")->compressed);
        ASSERT_TRUE(KZGame::Instance().OpenUncompressCachePackageLayer(cache, isNew));
        EXPECT_THROW(KZGame::Instance().OpenUncompressCachePackageLayer(cache, isNew),
                     InvalidOperationException);
        EXPECT_EQ(AFileWrapper::exp_af_GetFileInfoInRealPckFile("data/long.txt")->compressed, isNew);
        // This succeeds in both rounds, also when the plain copy is already there.
        EXPECT_TRUE(AFileWrapper::UncompressFileToCacheLayer("data/long.txt"));
        EXPECT_FALSE(AFileWrapper::exp_af_GetFileInfoInRealPckFile("data/long.txt")->compressed);
        EXPECT_TRUE(KZGame::Instance().AppendFilePackageLayer(late, true, true));
        // The folder appended last holds only the 8 bytes of "too late" for this path, so 5000
        // shows that earlier layers win.
        EXPECT_EQ(AFileWrapper::af_ReadFileAllBytes("data/long.txt")->size(), 5000u);
        // The next round calls Init again and needs a clean state; the cache on disk stays.
        KZGame::ClearStaticState();
    }
}

} // namespace
