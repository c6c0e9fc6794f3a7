/*
 * Builds the one game object, stacks the layers of packed and loose files that it reads from, and
 * passes each tick on to input, clock and camera. Init mounts the layers before it starts the
 * resource cache. mountPackages records where the packed layers begin, and
 * OpenUncompressCachePackageLayer later needs that index to put its cache in front of them. The
 * constructor lends callbacks to KZGameSession and the destructor takes them back.
 * ClearStaticState closes the files and then destroys the object, after which Instance makes a
 * fresh one.
 */
#include "game/KZGame.h"

#include "assets/ResCacheMan.h"
#include "assets/ResourceManager.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "files/AFilePackageDiffUtility.h"
#include "files/AFileWrapper.h"
#include "host/StopGameCleaner.h"
#include "host/lua/LuaState.h"
#include "native/PackageNames.h"
#include "net/KZGameSession.h"
#include "world/camera/MainCamera.h"
#include "world/input/KZInputCtrl.h"

#include <algorithm>
#include <filesystem>
#include <fmt/format.h>
#include <memory>

using LuaInterface::wLua;
using OmbraEngine::Log;
namespace PackageNames = OrvelMobile::PackageNames;

namespace {

std::unique_ptr<KZGame> instance;

// A platform called "abc" gives "platabc". An empty result means that no patch is wanted, and
// mountPackages then leaves it out of its list.
std::string patchPackage(const StartConfig& config) {
    const std::string_view platform = config.platformName();
    return config.UsePlatformPatch && !platform.empty() ? fmt::format("plat{}", platform) : "";
}

// A path function among the services takes precedence over the path worked out from the config.
std::string resBasePath(const StartConfig& config) {
    return config.services.resBasePath
               ? config.services.resBasePath()
               : config.GetResBaseFullPath(ResBaseType::SteamingAssets, config.UsePrologueRes);
}

} // namespace

KZGame& KZGame::Instance() {
    // The static runs the registration once per process, however often the instance is dropped and
    // made again.
    [[maybe_unused]] static const bool registered = StopGameCleaner::Register(ClearStaticState);
    if (!instance) instance = std::make_unique<KZGame>();
    return *instance;
}

KZGame::KZGame() : InputCtrl(make<KZInputCtrl>()), MainCamera(make<::MainCamera>()) {
    // These lambdas capture this, so they may be called only until the destructor clears the
    // struct.
    KZGameSession::game = {&GenerateDeviceInfo, [this] { return AutoConnectTTL; },
                           [this](double recvTime, std::int32_t time, std::int32_t shutdownTime) {
                               TimeMgr.OnCmd_ServerTimeStamp(recvTime, time, shutdownTime);
                           },
                           [this] { return TimeMgr.GetSeverTimeStampDelta(); }};
}

KZGame::~KZGame() {
    // Withdrawn first, while the members that the callbacks read still exist.
    KZGameSession::game = {};
    ::MainCamera::setInstance(nullptr);
}

void KZGame::ClearStaticState() {
    // Without an instance nothing is closed either, so a repeated call does nothing.
    if (!instance) return;
    ResCacheMan::ClearStaticState();
    AFileWrapper::exp_af_CloseAllFilePackages();
    AFileWrapper::exp_af_RemoveAllPackageLayers();
    instance.reset();
}

bool KZGame::Init(const StartConfig& config) {
    if (!mountPackages(config)) {
        Log::error("Failed to initialize file packages");
        return false;
    }
    // Only a failed mount ends the start; without input control the game goes on.
    if (!InputCtrl->Init()) Log::warning("Failed to initialize input control");
    ::MainCamera::setInstance(MainCamera.get());
    ResCacheMan::Instance().Init();
    return true;
}

bool KZGame::AppendFilePackageLayer(const std::string& dir, bool allowSepFile, bool readOnly) {
    // Layers are numbered from 0, so the count is the next free number: behind layers 0 to 2 the
    // new one is 3.
    const int layer = AFileWrapper::PackageLayerCount();
    if (!AFileWrapper::af_InitPackageLayer(layer, dir, allowSepFile)) return false;
    AFileWrapper::exp_af_SetReadOnly(layer, readOnly);
    return true;
}

// The layers in the order in which they answer. In development mode the scripts and data are loose files, and
// no package is opened.
bool KZGame::mountPackages(const StartConfig& config) {
    AFileWrapper::exp_af_SetMaxStdio(2048);
    AFileWrapper::exp_af_SetAlgorithmID(161);
    const std::string patch = patchPackage(config); // may be missing
    AssetUtility::ResourceManager::Instance().SetPatchPackageName(patch);
    AFileWrapper::exp_af_SetFilePackageDiffName(AFilePackageDiffUtility::GetDiffName().value_or(""));
    AFileWrapper::exp_af_RemoveAllPackageLayers(); // those that the host started with
    AppendFilePackageLayer(AFileWrapper::PckDebugDir, true, true);

    const bool previewMode = config.services.previewMode && config.services.previewMode();
    // An index of -1 marks a layer that this mode doesn't have.
    int preview = -1, resources = -1, base = -1;
    if (previewMode) {
        preview = AFileWrapper::PackageLayerCount();
        AppendFilePackageLayer(config.GetAssetPath(false, true), true, true);
    }
    if (!config.DevMode) {
        resources = AFileWrapper::PackageLayerCount();
        AppendFilePackageLayer(config.AssetsPath, false, true);
        base = AFileWrapper::PackageLayerCount();
        AppendFilePackageLayer(resBasePath(config), false, true);
    }
    AppendFilePackageLayer(config.AssetsPath, true, false);
    if (config.DevMode) AppendFilePackageLayer(config.DevAssetsPath, true, false);
    // If each layer was accepted, the debug folder is 0. Preview mode then has preview 1,
    // resources 2 and base 3, which gives 1. Without a preview the resources are 1, which gives 1
    // too. Development mode without a preview leaves -1, and no cache layer can be put in later.
    m_firstPackedPackageLayer = preview >= 0 ? preview : resources;
    if (config.DevMode) return true;

    std::vector<std::string> all(std::begin(PackageNames::required), std::end(PackageNames::required));
    if (!patch.empty()) all.push_back(patch);
    // Stops at the first package that a layer must have and lacks, so later ones aren't opened.
    return std::ranges::all_of(all, [&](const std::string& package) {
        const std::string file = PackageNames::fileOf(package);
        const auto open = [&](int layer, const char* kind, bool isRequired) {
            // The opening is tried first in each case; only a failure asks whether the package may
            // be missing. The patch may be missing from any layer.
            if (AFileWrapper::af_OpenFilePackage(layer, file, package) || !isRequired || package == patch)
                return true;
            Log::error(fmt::format("Failed to open {} package: {}", kind, file));
            return false;
        };
        // The prologue comes before any update, so on a new device the preview has no packages yet.
        return (!previewMode || open(preview, "preview", !config.ShowPrologue)) &&
               (config.UsePrologueRes || open(resources, "resource", true)) && open(base, "base", false);
    });
}

// It goes before the packages, which move up by one.
bool KZGame::OpenUncompressCachePackageLayer(const std::string& dir, bool createNew) {
    if (AFileWrapper::UncompressCachePackageLayer >= 0)
        throw InvalidOperationException("should not open uncompress cache package layer more than once");
    const int layer = m_firstPackedPackageLayer;
    // Inserting at the index of the first packed layer makes the cache answer before it. The
    // member isn't moved along, so from here on it is the index of the cache layer.
    if (layer < 0 || !AFileWrapper::af_InsertPackageLayer(layer, dir, false)) return false;
    AFileWrapper::useAsCacheLayer(layer);
    for (const std::string_view package : PackageNames::required) {
        const std::string file = PackageNames::fileOf(package), folder(package);
        // The file's name may contain a folder, which has to exist before the package can be
        // created in it.
        if (createNew) CreateDirectoryNoException((std::filesystem::path(dir) / file).parent_path().string());
        const bool open = createNew ? AFileWrapper::af_CreateFilePackage(layer, file, folder)
                                    : AFileWrapper::af_OpenFilePackage(layer, file, folder);
        // One package that fails costs only its own cache: the loop goes on and the result is
        // still true.
        if (!open) Log::warning(fmt::format("Failed to open uncompress cache package: {}", file));
    }
    return true;
}

void KZGame::CreateDirectoryNoException(const std::string& dir) {
    // With an error_code the call reports failures here instead of throwing, and a directory that
    // already exists is no failure.
    std::error_code failure;
    std::filesystem::create_directories(dir, failure);
    if (failure) Log::warning(fmt::format("failed to create directory '{}': {}", dir, failure.message()));
}

void KZGame::Tick(float deltaTime) {
    // A false from the input is only logged, and the clock advances all the same.
    if (!InputCtrl->Tick(deltaTime)) Log::info("Failed to tick input control");
    TimeMgr.Tick(deltaTime);
}

void KZGame::LateTick(float deltaTime) { MainCamera->LateTick(deltaTime); }

void KZGame::InitAutoConnect() {
    AutoConnectChecker.Restart();
    AutoConnectChecker.SetLoop(true);
}

void KZGame::UpdateAutoConnect() {
    const double now = OmbraEngine::Engine::current().time.realtimeSinceStartup();
    const double last = std::exchange(m_fLastRealtimeSinceStartup, now);
    // The first call finds 0 and counts no time, instead of all the time since startup. Later,
    // 10.0 followed by 10.5 gives 0.5, which takes a TTL of 2 down to 1.5 and one of 0.3 to 0, not
    // below.
    const float elapsed = last == 0 ? 0 : static_cast<float>(now - last);
    AutoConnectTTL = std::max(AutoConnectTTL - elapsed, 0.f);
    AutoConnectChecker.Tick(elapsed);
}

std::string KZGame::GenerateDeviceInfo() {
    const std::string unknown = "<unknown>";
    if (!wLua::L) {
        Log::error("LuaError: try to GenerateDeviceInfo when lua state not initialized");
        return unknown;
    }
    lua_State* L = wLua::L->L();
    const LuaInterface::StackGuard stack(L);
    wLua::L->pushRequired("GenerateDeviceInfo");
    // lua_isstring holds for numbers as well, so a number also counts as an answer. A failed call
    // gives the placeholder.
    if (!wLua::L->Call(0, 1) || !lua_isstring(L, -1)) return unknown;
    // The text belongs to Lua, so it is copied while its value is still on the stack.
    return std::string(LuaInterface::textAt(L, -1));
}
