#include "update/program/ObbHelper.h"

#include "engine/Engine.h"
#include "files/AFileWrapper.h"
#include "files/StreamingAssetHelper.h"
#include "update/GameUpdateManager.h"
#include "update/UpdateHelpers.h"
#include "update/program/ObbDownloader.h"
#include "util/MD5Helper.h"
#include "util/StringUtility.h"

#include <filesystem>
#include <fmt/format.h>

using OmbraEngine::AndroidCall;
using OmbraEngine::Engine;
using OmbraEngine::Log;
using OmbraEngine::Routine;
namespace fs = std::filesystem;

namespace ObbHelper {
namespace {

struct ObbConfig {
    bool isGooglePlayPackage = false;
    std::vector<ObbFile> files;
    std::string obbDir, bundleId; // the folder is empty without a list
} obbConfig;

int clearingsUnderWay = 0;

ObbConfig ReadObbConfigFile(const std::string& text) {
    const Ref<XmlElement> root = XmlElement::Parse(text);
    ObbConfig config{ProgramUpdate::saysTrue(root->node, "isGooglePlayStorePackage")};
    for (const pugi::xml_node file : root->node.children("obb_file")) {
        if (config.isGooglePlayPackage && config.files.size() == 2)
            throw FormatException("obb file count can not be larger than 2");
        config.files.push_back({ProgramUpdate::requiredNumber<std::int32_t>(file, "versionCode"),
                                ProgramUpdate::requiredText(file, "md5"),
                                ProgramUpdate::requiredNumber<std::int64_t>(file, "size")});
        if (!MD5Helper::isDigest(config.files.back().md5) || config.files.back().size < 0)
            throw FormatException("obb_file needs an md5 of 32 hexadecimal digits, and a size");
    }
    return config;
}

std::string storeFolder() {
    const std::string folder =
        Engine::current().application.CallAndroid({AndroidCall::activity, "getObbDir"}).value_or("");
    return folder.empty() ? throw IOException("the folder of the store's expansion files can't be found")
                          : folder;
}

bool requestPermission() {
    AndroidCall call{"com.tarsin.sdk.QXPermission",
                     "GetPermission",
                     {"false", "android.permission.WRITE_EXTERNAL_STORAGE", "true"}};
    constexpr const char* dialogs[][3] = {
        {"request permission", "request external write permisson content", "confirm"},
        {"attention", "external write permisson attention content", "setting"},
        {"attention", "retry request external write permisson content", "select again"}};
    // Each is a QXPermission$AlterDialogStr: title, message, button, and an empty text.
    for (const auto& dialog : dialogs) {
        for (const char* text : dialog) call.arguments.push_back(GameUpdateManager::GetString(text));
        call.arguments.emplace_back();
    }
    return Engine::current().application.CallAndroid(call).has_value();
}

bool isListed(const fs::directory_entry& file, bool strict) {
    const std::string name = file.path().filename();
    for (std::size_t i = 0; i < obbConfig.files.size(); ++i)
        if (strict
                ? name == GetObbLocalFileName(i) && std::cmp_equal(file.file_size(), obbConfig.files[i].size)
                : name.starts_with(GetObbLocalFileName(i)))
            return true;
    return false;
}

std::string fileOnDevice(std::size_t index) { return GetObbDir() + '/' + GetObbLocalFileName(index); }

} // namespace

Routine Init() {
    while (clearingsUnderWay > 0) co_await OmbraEngine::nextFrame();
    InitConfig();
    if (GetObbDir().empty()) co_return;
    co_await EnsureObbPermission(obbConfig.obbDir);
    DeleteOldObbFile(GetObbDir(), true);
}

void InitConfig() {
    obbConfig = {};
    const auto text = StreamingAssetHelper::ReadFileText("config/obb_config.xml");
    if (!text) return;
    ObbConfig config = ReadObbConfigFile(*text);
    config.obbDir =
        config.isGooglePlayPackage ? storeFolder() : ProgramUpdate::startConfig().BaseAssetPath() + "/obb";
    config.bundleId = Engine::current().application.identifier;
    obbConfig = std::move(config);
}

const std::vector<ObbFile>& ObbFileList() { return obbConfig.files; }
bool IsGooglePlayerPackage() { return obbConfig.isGooglePlayPackage; }
std::string GetObbDir() { return obbConfig.obbDir; }
std::string GetObbTempDir() { return GetObbDir().empty() ? "" : GetObbDir() + "/temp"; }
std::string GetBundleId() { return obbConfig.bundleId; }

std::string GetObbLocalFileName(std::size_t index) {
    if (!IsGooglePlayerPackage()) return GetObbRemoteFileName(index);
    return fmt::format("{}.{}.{}.obb", index == 0 ? "main" : "patch", obbConfig.files.at(index).versionCode,
                       GetBundleId());
}

std::string GetObbRemoteFileName(std::size_t index) {
    const ObbFile& file = obbConfig.files.at(index);
    return fmt::format("obb.{}.part{}.{}.obb", file.versionCode, index + 1,
                       StringUtility::BetterToLower(file.md5));
}

// It is asked in every frame while the player decides, so a refusal is not logged.
bool CheckObbPermission(const std::string& folder) {
    std::error_code failure;
    if (folder.empty() || (fs::create_directories(folder, failure), failure)) return false;
    try {
        const std::string probe = folder + "/__obb.probe";
        OrvelMobile::File(probe, OrvelMobile::File::Mode::Create).write("1", 0);
        const bool isRead = OrvelMobile::FileRange::wholeOf(probe).read() == "1";
        OrvelMobile::deleteFile(probe);
        if (!isRead) Log::error("Obb Check Content Failed");
        return isRead;
    } catch (const IOException&) {
        return false;
    }
}

Routine EnsureObbPermission(std::string folder) {
    if (CheckObbPermission(folder)) co_return;
    if (!requestPermission()) throw IOException(fmt::format("\"{}\" can't be written", folder));
    Log::warning("After EnsureObbPermission RequestObbPermission");
    while (!CheckObbPermission(folder)) co_await OmbraEngine::nextFrame();
}

void DeleteOldObbFile(const std::string& folder, bool strict) {
    OmbraEngine::guarded("while deleting old expansion files", [&] {
        if (!fs::exists(folder)) return;
        const std::vector<fs::directory_entry> entries(fs::directory_iterator(folder), {});
        for (const fs::directory_entry& entry : entries)
            if (entry.is_directory() ? entry.path().filename() != "temp" : !isListed(entry, strict))
                fs::remove_all(entry);
    });
}

std::vector<std::size_t> ListObbToDownload() {
    std::vector<std::size_t> missing;
    std::error_code none;
    for (std::size_t i = 0; i < obbConfig.files.size(); ++i)
        if (!fs::exists(fileOnDevice(i), none)) missing.push_back(i);
    return missing;
}

Routine DownloadObbCoroutine(UIPanelUpdate& updatePanel) {
    ObbDownloader downloader;
    co_await downloader.executeCoroutine(updatePanel);
}

bool SetupAssetFILEWrapper() {
    bool allAreMounted = true;
    for (int layer = 1; layer <= std::ssize(obbConfig.files); ++layer)
        allAreMounted &= AFileWrapper::setupAssetFILEWrapperPackageLayer(fileOnDevice(layer - 1), layer);
    return allAreMounted;
}

void ClearAssetFILEWrapper() {
    for (int layer = 1; layer <= std::ssize(obbConfig.files); ++layer)
        AFileWrapper::removeAssetFILEWrapperLayer(layer);
}

Routine clearAfter(Routine lastReads) {
    const struct Clearing { // also when the engine ends first
        Clearing() { ++clearingsUnderWay; }
        ~Clearing() {
            if (--clearingsUnderWay == 0) ClearAssetFILEWrapper();
        }
    } clearing;
    co_await lastReads;
}

} // namespace ObbHelper
