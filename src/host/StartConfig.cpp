/*
 * Turns the start-up file's attributes, the flag files and the answers of `services` into the
 * settings, folders and platform of this run. The services must be filled in first, then
 * LoadConfigFromFile reads the attributes. InitPrologueSettings comes next, as it decides
 * UsePrologueRes, and DetermineRuntimeConfig last, as its folders depend on that. Flag files lie
 * in the base assets folder, whose place follows from RelativeAssetsPath, so they too can only be
 * asked for once the file is loaded.
 */
#include "host/StartConfig.h"

#include "engine/Log.h"
#include "host/XmlElement.h"

#include <fmt/format.h>

#include <filesystem>
#include <fstream>

using OmbraEngine::Log;
using OmbraEngine::RuntimePlatform;
namespace fs = std::filesystem;

namespace {

constexpr const char* startUpFile = "entrypoint/standard.xml";

bool ask(const std::function<bool()>& question) { return question && question(); }

// An empty second part is left out, since appending it to a path would add a trailing slash.
std::string join(const std::string& first, std::string_view second) {
    return second.empty() ? first : (fs::path(first) / second).string();
}

// "True" alone is on.
void read(pugi::xml_node root, const char* name, bool& value) {
    value = std::string_view(root.attribute(name).value()) == "True";
}
void read(pugi::xml_node root, const char* name, std::string& value) { value = root.attribute(name).value(); }
void read(pugi::xml_node root, const char* name, int& value) {
    // Missing, malformed and out-of-range numbers all become 0, which for SimulatedPlatform means
    // DEFAULT.
    value = strToInt(root.attribute(name).value()).value_or(0);
}

} // namespace

void StartConfig::LoadConfigFromFile(bool writeAssetsPath) {
    const auto text = services.readShippedFile ? services.readShippedFile(startUpFile) : std::nullopt;
    if (!text)
        throw ArgumentException(
            fmt::format("the start-up file {} is missing among the shipped files", startUpFile));
    pugi::xml_document document;
    if (!document.load_buffer(text->data(), text->size(), pugi::parse_default, pugi::encoding_utf8)) {
        Log::warning(fmt::format("the start-up file {} is no XML, and is ignored", startUpFile));
        return;
    }
    const pugi::xml_node root = document.document_element();
    read(root, "DevMode", DevMode);
    read(root, "CheckoutDevAssets", CheckoutDevAssets);
    read(root, "DevAssetsSVN", DevAssetsSVN);
    read(root, "NoProgramUpdate", NoProgramUpdate);
    read(root, "NoResourceUpdate", NoResourceUpdate);
    read(root, "EmptyBaseRes", EmptyBaseRes);
    // Without writeAssetsPath the present folder stays, whatever the file says.
    if (writeAssetsPath) read(root, "RelativeAssetsPath", RelativeAssetsPath);
    read(root, "ForceGuest", ForceGuest);
    read(root, "ForceEvaluation", ForceEvaluation);
    read(root, "WriteLogFile", WriteLogFile);
    read(root, "WriteLogLevel", WriteLogLevel);
    read(root, "CreateConsole", CreateConsole);
    read(root, "SkipMovie", SkipMovie);
    read(root, "LuaCheckingLevel", LuaCheckingLevel);
    read(root, "SimulatedPlatform", SimulatedPlatform);
    read(root, "UsePlatformPatch", UsePlatformPatch);
    read(root, "SkipPrologue", SkipPrologue);
}

void StartConfig::DetermineRuntimeConfig() {
    // Passing DEFAULT leaves the simulation out. With SimulatedPlatform 1 on an iOS engine,
    // RealPlatform is IOS while Platform becomes WINDOWS.
    VersionMode::RealPlatform = DeterminRuntimPlatform(VersionMode::DEFAULT);
    Platform = DeterminRuntimPlatform(SimulatedPlatform);
    // Preview mode is passed as false, so this is the plain or the prologue folder even when a
    // preview is played; the preview flag is merely logged here.
    AssetsPath = GetAssetPath(UsePrologueRes, false);
    Log::info(fmt::format("AssetsPath: {}, PreviewFlag: {}", AssetsPath,
                          ask(services.previewFlag) ? "True" : "False"));
    Log::info("LuaPath: Lua");
    // The folder lies beside the base assets folder: "/data/files" gives
    // "/data/files/../devassets", with the ".." left in the text.
    DevAssetsPath = join(BaseAssetPath() + "/..", GetDevAssetFolderName());
    if (DevMode) Log::info("DevAssetsPath: " + DevAssetsPath);
}

void StartConfig::InitPrologueSettings() {
    // The steps below override each other, so their order counts. This first one is the normal
    // case: a player who gets updates and whose game resources aren't ready yet.
    ShowPrologue =
        !DevMode && !NoResourceUpdate && !SkipPrologue && !IsFileFlagOn(Flag::PrologueGameResReady);
    // The force flag wins over all four conditions, development mode included.
    if (IsFileFlagOn(Flag::ForceShowPrologue)) ShowPrologue = true;
    UsePrologueRes = ShowPrologue;
    // Runs after UsePrologueRes was copied from ShowPrologue, so that here the two can differ: the
    // prologue is shown, but on the game's own resources.
    if (DevMode && IsFileFlagOn(Flag::PrologueDevMode)) {
        ShowPrologue = true;
        UsePrologueRes = false;
    }
    // Has to follow the final value of ShowPrologue, which CollectsFileLoadStats reads.
    if (CollectsFileLoadStats()) UsePrologueRes = false;
    if (UsePrologueRes) Log::info("prologue res mode enabled");
}

// ---- Folders

std::string StartConfig::GetResPathSuffix(bool usePrologueRes, bool previewMode) {
    if (usePrologueRes && previewMode)
        throw ArgumentException("bUsePrologueRes and previewMode can not be set at the same time");
    return usePrologueRes ? "prologue" : previewMode ? "preview" : "";
}

std::string StartConfig::GetAssetPath(bool usePrologueRes, bool previewMode) const {
    // Empty means the writable folder. Only "./" and "../" are taken from the installation folder:
    // with dataPath "/app", "../res" becomes "/app/../res", while "res" or "/res" stays as it is.
    std::string base = RelativeAssetsPath;
    if (base.empty())
        base = services.persistentDataPath;
    else if (base.starts_with("./") || base.starts_with("../"))
        base = services.dataPath + "/" + base;
    return join(base, GetResPathSuffix(usePrologueRes, previewMode));
}

std::string StartConfig::GetAssetPath(bool usePrologueRes) const {
    // Asking for prologue resources while a preview is played throws, as the two suffixes exclude
    // each other.
    return GetAssetPath(usePrologueRes, ask(services.previewMode));
}

std::string StartConfig::GetResBaseRelativePath(bool usePrologueRes) {
    return join("res_base", GetResPathSuffix(usePrologueRes, false));
}

std::string StartConfig::GetResBaseFullPath(ResBaseType type, bool usePrologueRes) const {
    switch (type) {
    case ResBaseType::SteamingAssets:
        return "assets://" + GetResBaseRelativePath(usePrologueRes);
    case ResBaseType::Assets:
        // The suffix comes twice for the prologue, once for each folder:
        // "/data/prologue/res_base/prologue".
        return join(GetAssetPath(usePrologueRes, false), GetResBaseRelativePath(usePrologueRes));
    }
    throw ArgumentException("invalid resBaseType");
}

std::string StartConfig::GetDevAssetFolderName() const {
    return UsePrologueRes ? "devassets_prologue" : "devassets";
}

std::string StartConfig::GetRealDevAssetSVN() const {
    if (!DevMode || !UsePrologueRes) return DevAssetsSVN;
    // "svn/trunk/assets" becomes "svn/trunk_prologue/assets". What follows the last "/assets" is
    // dropped; without one, rfind gives npos and the whole text is kept in front.
    return DevAssetsSVN.substr(0, DevAssetsSVN.rfind("/assets")) + "_prologue/assets";
}

std::string StartConfig::GetOrvelPrologueStatFilePath() const {
    return join(BaseAssetPath(), "prologueloadedrespaths.txt");
}

// ---- Flags

void StartConfig::SetFileFlag(std::string_view flag, bool on) const {
    const fs::path file = fs::path(BaseAssetPath()) / fmt::format("{}.flag", flag);
    if (!on) {
        // Removing a flag that isn't there is no error, but one that can't be removed throws.
        fs::remove(file);
    } else if (!fs::exists(file)) {
        fs::create_directories(file.parent_path());
        // The temporary stream creates the empty file and closes it at once; its state tells
        // whether that worked.
        if (!std::ofstream(file)) throw IOException("can't create " + file.string());
    }
}

bool StartConfig::IsFileFlagOn(std::string_view flag) const {
    std::error_code ignored; // a folder that can't be read has no flags
    return fs::exists(fs::path(BaseAssetPath()) / fmt::format("{}.flag", flag), ignored);
}

bool StartConfig::CheckGameRestartedAndClear() const {
    const bool restarted = IsFileFlagOn(Flag::GameRestarted);
    // Cleared as it is read, so a second call answers false until the flag is set again.
    if (restarted) SetFileFlag(Flag::GameRestarted, false);
    return restarted;
}

// ---- Queries

bool StartConfig::IsEvaluation() const { return ForceEvaluation || ask(services.evaluation); }

bool StartConfig::CollectsFileLoadStats() const {
    return ShowPrologue && IsFileFlagOn(Flag::OrvelFileLoadStats);
}

bool StartConfig::IsNoResourceUpdate() const {
    // Evaluation versions aren't updated unless evaluationUpdate says yes; development mode and
    // the setting itself can't be overruled by it.
    return NoResourceUpdate || DevMode || (IsEvaluation() && !ask(services.evaluationUpdate));
}

// A simulated platform is returned as it is, without a check that it is one of the enum's values.
int StartConfig::DeterminRuntimPlatform(int simulated) const {
    if (simulated != VersionMode::DEFAULT) return simulated;
    switch (services.enginePlatform) {
    case RuntimePlatform::IOS:
        return VersionMode::IOS;
    case RuntimePlatform::Windows:
        return VersionMode::WINDOWS;
    case RuntimePlatform::Android:
        return ask(services.customisedAssistant) ? VersionMode::WINDOWS : VersionMode::ANDROID;
    // Engines without a case of their own, such as the Linux default of the services, count as
    // Android.
    default:
        return VersionMode::ANDROID;
    }
}

std::string_view StartConfig::platformName() const {
    // Empty while Platform is still DEFAULT, as it is before DetermineRuntimeConfig.
    switch (Platform) {
    case VersionMode::WINDOWS:
        return "win";
    case VersionMode::IOS:
        return "ios";
    case VersionMode::ANDROID:
        return "android";
    default:
        return "";
    }
}
