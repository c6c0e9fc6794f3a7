/*
 * Loads a StartConfig from XML text and checks what it derives: switches, folders, whether the
 * prologue is shown, and the platform. Paths and file reading come from the services member, which
 * the tests fill by hand. Flags are real files, so that test works in a folder of its own under
 * the temporary directory.
 */
#include "host/StartConfig.h"

#include "util/Exceptions.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace {

StartConfig configFrom(const char* xml) {
    StartConfig config;
    config.services.dataPath = "/app";
    config.services.persistentDataPath = "/data";
    // The reader holds just the pointer; the text has to live until the load below is done, and no
    // later load may rely on it.
    config.services.readShippedFile = [xml](const std::string&) { return std::optional<std::string>(xml); };
    config.LoadConfigFromFile(true);
    return config;
}

TEST(StartConfig, OnlyTrueIsOnAndWhatIsMissingIsOff) {
    const StartConfig config =
        configFrom("<e DevMode='True' SkipMovie='true' WriteLogLevel=' 4 ' SimulatedPlatform='x'/>");
    EXPECT_TRUE(config.DevMode);
    EXPECT_FALSE(config.SkipMovie);
    EXPECT_FALSE(config.WriteLogFile);
    EXPECT_EQ(config.WriteLogLevel, 4);
    EXPECT_EQ(config.LuaCheckingLevel, 0);

    // An unclosed element doesn't throw: the config comes out with the log file on and a checking
    // level of 2. A file that is missing altogether does throw.
    const StartConfig broken = configFrom("<e DevMode='True'");
    EXPECT_TRUE(broken.WriteLogFile);
    EXPECT_EQ(broken.LuaCheckingLevel, 2);

    StartConfig missing;
    missing.services.readShippedFile = [](const std::string&) { return std::nullopt; };
    EXPECT_THROW(missing.LoadConfigFromFile(true), ArgumentException);
}

TEST(StartConfig, FoldersFollowFromTheRelativePath) {
    // An empty path leads to the persistent folder, a relative one is appended to the data path
    // without being tidied up, and an absolute one stands alone. The prologue adds its name twice,
    // once to the assets folder and once below res_base.
    const struct {
        const char* relative;
        bool prologue;
        const char* assets;
        const char* resBase;
    } cases[] = {
        {"", false, "/data", "/data/res_base"},
        {"./assets", false, "/app/./assets", "/app/./assets/res_base"},
        {"../game", true, "/app/../game/prologue", "/app/../game/prologue/res_base/prologue"},
        {"/sdcard/game", false, "/sdcard/game", "/sdcard/game/res_base"},
    };
    for (const auto& c : cases) {
        StartConfig config =
            configFrom(("<e RelativeAssetsPath='" + std::string(c.relative) + "'/>").c_str());
        // Set before the folders are determined, because AssetsPath depends on it.
        config.UsePrologueRes = c.prologue;
        config.DetermineRuntimeConfig();
        EXPECT_EQ(config.AssetsPath, c.assets);
        EXPECT_EQ(config.GetResBaseFullPath(ResBaseType::Assets, c.prologue), c.resBase);
    }
    EXPECT_EQ(StartConfig().GetResBaseFullPath(ResBaseType::SteamingAssets, false), "assets://res_base");
    EXPECT_THROW(StartConfig::GetResPathSuffix(true, true), ArgumentException);
}

TEST(StartConfig, FlagFilesDecideOnThePrologue) {
    using Flag = StartConfig::Flag;
    // Outside dev mode the prologue shows until its game resources are ready; in dev mode it has
    // to be forced. The fourth and the last case show it without using its resources.
    const struct {
        bool devMode;
        std::vector<std::string_view> flags;
        bool shown, usesItsResources;
    } cases[] = {
        {false, {}, true, true},
        {false, {Flag::PrologueGameResReady}, false, false},
        {false, {Flag::PrologueGameResReady, Flag::ForceShowPrologue}, true, true},
        {false, {Flag::OrvelFileLoadStats}, true, false},
        {true, {}, false, false},
        {true, {Flag::ForceShowPrologue, Flag::PrologueDevMode}, true, false},
    };
    const std::string folder = testing::TempDir() + "start_config_test";
    for (const auto& c : cases) {
        // A flag left by the case before would change this one. SetFileFlag must therefore cope
        // with a folder that doesn't exist yet.
        std::filesystem::remove_all(folder);
        StartConfig config;
        config.RelativeAssetsPath = folder;
        config.DevMode = c.devMode;
        for (const std::string_view flag : c.flags) config.SetFileFlag(flag, true);
        config.InitPrologueSettings();
        EXPECT_EQ(config.ShowPrologue, c.shown);
        EXPECT_EQ(config.UsePrologueRes, c.usesItsResources);
    }
    StartConfig config;
    config.RelativeAssetsPath = folder;
    config.SetFileFlag(Flag::GameRestarted, true);
    EXPECT_TRUE(config.CheckGameRestartedAndClear());
    // The first check removed the flag, so a restart is reported once.
    EXPECT_FALSE(config.CheckGameRestartedAndClear());
    std::filesystem::remove_all(folder);
}

TEST(StartConfig, ASimulatedPlatformWinsOverTheRealOne) {
    StartConfig config;
    config.services.enginePlatform = OmbraEngine::RuntimePlatform::IOS;
    // 0 simulates nothing, so the engine's platform counts.
    EXPECT_EQ(config.DeterminRuntimPlatform(0), VersionMode::IOS);
    EXPECT_EQ(config.DeterminRuntimPlatform(1), VersionMode::WINDOWS);
    config.services.enginePlatform = OmbraEngine::RuntimePlatform::Android;
    config.services.customisedAssistant = [] { return true; };
    // The customised assistant turns Android into WINDOWS even without a simulated platform.
    EXPECT_EQ(config.DeterminRuntimPlatform(0), VersionMode::WINDOWS);
}

} // namespace
