#pragma once

#include "engine/Application.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>

// For those who want nothing of the settings but the game's folder. Empty before the application has started.
struct EntryPointParam {
    static inline std::string AssetsPath;
};

struct VersionMode {
    enum Platform { DEFAULT, WINDOWS, IOS, ANDROID };
    static inline bool ForceEvaluationMode = false;
    static inline Platform ForcedPlatform = DEFAULT;
    static inline int RealPlatform = ANDROID; // what it runs on, once the start has looked
    static int DeterminRuntimPlatform(int platform) { return platform != DEFAULT ? platform : RealPlatform; }
};

enum class ResBaseType { SteamingAssets, Assets }; // shipped with the application, or in the assets folder

// How the application starts: the settings of its start-up file, the folders that follow from them, and the
// flag files that change a later start.
class StartConfig {
public:
    // What it asks of those above it. Tests answer themselves; an empty function means no.
    struct Services {
        std::function<std::optional<std::string>(const std::string& path)> readShippedFile;
        std::function<bool()> previewMode;         // the game of a preview server is played
        std::function<bool()> previewFlag;         // the flag file asks for that; first asked at the start
        std::function<bool()> evaluation;          // the version is one for evaluation
        std::function<bool()> evaluationUpdate;    // which may be updated all the same
        std::function<bool()> customisedAssistant; // it runs as the desktop assistant's own build
        std::function<std::string()> resBasePath;  // the packages that lie below those of the updates
        std::string dataPath;                      // where the application is installed
        std::string persistentDataPath;            // where it may write
        OmbraEngine::RuntimePlatform enginePlatform = OmbraEngine::RuntimePlatform::Linux;
    } services;

    // The start-up file's attributes. Where one is missing, the value is off, 0 or empty, not the one given
    // here: these hold as long as no file could be read.
    bool DevMode = false; // scripts are loose files, and nothing is updated
    bool CheckoutDevAssets = false;
    std::string DevAssetsSVN;
    bool NoProgramUpdate = false;
    bool NoResourceUpdate = false;
    bool EmptyBaseRes = false;
    std::string RelativeAssetsPath; // only the shipped file sets it
    bool ForceGuest = false;
    bool ForceEvaluation = false;
    bool WriteLogFile = true;
    int WriteLogLevel = 3;
    bool CreateConsole = false;
    bool SkipMovie = false;
    int LuaCheckingLevel = 2; // for the scripts alone
    int SimulatedPlatform = 0;
    bool UsePlatformPatch = false;
    bool SkipPrologue = false;

    // Derived by the operations below.
    std::string AssetsPath;
    std::string DevAssetsPath;
    int Platform = 0;
    bool ShowPrologue = false;
    bool UsePrologueRes = false; // the prologue has resources of its own

    // A missing file throws; one that is no XML changes nothing.
    void LoadConfigFromFile(bool writeAssetsPath);
    void DetermineRuntimeConfig();
    void InitPrologueSettings();

    // Folders.
    std::string GetAssetPath(bool usePrologueRes, bool previewMode) const;
    std::string GetAssetPath(bool usePrologueRes) const;
    std::string BaseAssetPath() const { return GetAssetPath(false, false); } // where flags and logs are
    static std::string GetResPathSuffix(bool usePrologueRes, bool previewMode);
    static std::string GetResBaseRelativePath(bool usePrologueRes);
    std::string GetResBaseFullPath(ResBaseType type, bool usePrologueRes) const;
    std::string GetDevAssetFolderName() const;
    std::string GetRealDevAssetSVN() const;
    std::string GetOrvelPrologueStatFilePath() const;

    // Flags: empty files in the base assets folder. They are on while they exist.
    void SetFileFlag(std::string_view flag, bool on) const;
    bool IsFileFlagOn(std::string_view flag) const;
    bool CheckGameRestartedAndClear() const;

    struct Flag {
        static constexpr std::string_view
            PrologueGameResReady = "prologuegameresready", // it needn't be shown again
            ForceShowPrologue = "forceshowprologue",
            PrologueDevMode = "prologuedevmode", // in development mode, played on the game's own resources
            PrologueResAutoStat = "prologueresautostat",
            OrvelFileLoadStats = "orvelfileloadstats", // collect which files the prologue loads
            RunAsNormalVersionOnVQGA = "RunAsNormalVersionOnVQGA", GameCGPlayed = "gamecgplayed",
            GameRestarted = "gamerestarted"; // the next start skips the movies, once
    };

    bool IsEvaluation() const;
    bool IsNoResourceUpdate() const;
    bool CollectsFileLoadStats() const; // of what the prologue reads, until a restart writes them down
    int DeterminRuntimPlatform(int simulated) const;
    std::string_view platformName() const; // as scripts know it
};
