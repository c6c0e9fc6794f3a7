/*
 * Brings the host up in two stretches. prepareHost runs straight through: settings and folders,
 * logs and the links between folders, the Lua state, the services. The routine start() then
 * spreads the rest over frames: expansion files, update, game packages, and the scripts' preload
 * and StartGame. m_step is set before each stage, so after a throw or an early end it still names
 * the stage that wasn't finished. A restart comes in again at openLua() and start(), without
 * prepareHost, so these two must bear being run more than once.
 */
#include "app/HostApplication.h"

#include "animation/AnimationClipList.h"
#include "app/Lists.h"
#include "assets/ResourceLoader.h"
#include "audio/FMODResourceManager.h"
#include "effects/materials/MaterialFxPlayer.h"
#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "engine/bundles/Bundles.h"
#include "engine/rendering/LightmapSettings.h"
#include "engine/rendering/RenderSettings.h"
#include "engine/text/Font.h"
#include "environment/map/CullingArea.h"
#include "environment/posteffects/PostEffectAssets.h"
#include "files/AFilePackageDiffUtility.h"
#include "files/AFileWrapper.h"
#include "files/ANativeRuntime.h"
#include "files/StreamingAssetHelper.h"
#include "game/KZGame.h"
#include "gameutil/GameUtil.h"
#include "host/PlatformConfig.h"
#include "host/input/ShakeDetector.h"
#include "host/log/KZDebug.h"
#include "host/lua/BaseFunctions.h"
#include "host/lua/LuaHost.h"
#include "host/lua/LuaState.h"
#include "host/scene/LayerDef.h"
#include "host/screen/HideSplashScreen.h"
#include "host/screen/Movies.h"
#include "host/screen/SleepTimeoutManager.h"
#include "host/tasks/MainThreadTask.h"
#include "native/AutoMove.h"
#include "net/KZGameSession.h"
#include "services/ToskelWrapper.h"
#include "services/assistant/VqGameAssistantHelper.h"
#include "services/assistant/VqGameAssistantInput.h"
#include "ui/controls/CoolDownComponet.h"
#include "ui/root/GUIRoot.h"
#include "ui/text/HyperText.h"
#include "ui/views/ModelView.h"
#include "ui/views/ModelViewManager.h"
#include "update/UpdateTemplates.h"
#include "update/VeskorLog.h"
#include "update/flow/UpdateFlow.h"
#include "update/program/ObbHelper.h"
#include "update/resources/Patcher.h"

#include <fmt/format.h>

using LuaInterface::setKey, LuaInterface::wLua;
using OmbraEngine::Engine;
using OmbraEngine::Log;
using OmbraEngine::nextFrame;
using OmbraEngine::Routine;
using VK::Veskor::LogStepLogReport;
using VQGameAssistant::VqGameAssistantHelper;

static void connectLogWithScripts() {
    // Both hooks look up wLua::L at each call and keep no copy, because a restart closes one state
    // and opens another. While there is none, this one answers false. The 2 is the number of
    // arguments pushed: the type, then the text.
    KZDebug::callOnOmbraLog = [](OmbraEngine::LogType type, const std::string& text) {
        return wLua::L && wLua::L->CallGlobal("OnOmbraLog", [&](lua_State* L) {
            lua_pushinteger(L, static_cast<int>(type));
            LuaInterface::pushText(L, text);
            return 2;
        });
    };
    // Without a state there is no stack to trace, and the text comes back as it was.
    KZDebug::addLuaTrace = [](const std::string& text) {
        return wLua::L ? LuaInterface::LuaStatic::GetTraceBack(wLua::L->L(), text) : text;
    };
}

static void addBuiltInAssets() {
    using namespace OmbraEngine;
    OmbraStandardAssets::CinematicEffects::PostEffectAssets::add();
    Font::addBuiltIn();
    UpdateTemplates::add();
    // Made while there is no runtime scene yet, so the template isn't in the scene that a stop
    // unloads.
    SceneNode* rectTemplate = SceneNode::Create("rectObjectTemplate");
    rectTemplate->AddComponent<RectTransform>();
    UI::HyperText::SetRectTemplate(rectTemplate);
}

// The classes that have a switch of their own for a quiet log, a line each.
static void suppressLogs(bool suppress) {
    // Plain flags, not counters: with two calls of true and one of false, the logs are on again.
    OmbraAssist::AnimationClipList::isSuppressLog = suppress;
    CullingArea::isSuppressLog = suppress;
    FMODHelper::FMODResourceManager::isSuppressLog = suppress; // events that aren't found
}

// What they need from the folders above them.
static void connectLowerFolders() {
    using namespace OmbraEngine;
    enginePart<Bundles>().classes = StoredClasses(Lists::storedClasses());
    Renderer::cleanOwnMaterial = &MaterialFxPlayer::takeOffPassing;
    KZDebug::suppressElsewhere = &suppressLogs;
    // A function and not a reference, so that KZGame::Instance() is touched only when somebody
    // asks for the time.
    CoolDownComponet::timeManager = []() -> const KZTimeManager& { return KZGame::Instance().TimeMgr; };
    LuaInterface::LuaStatic::setScriptReader(&AFileWrapper::af_ReadFileAllBytes);
    SceneManager& scenes = Engine::current().scenes;
    // The name is read when the scene changes, not now. The scene manager is captured by
    // reference, and has to outlive this handler.
    scenes.activeSceneChanged.add([&scenes] { AutoMove::useMapOf(scenes.GetActiveScene().name()); });
}

// What has to be there before the first script can run. It throws at whatever is missing, and nothing starts
// then.
void HostApplication::prepareHost() {
    const Engine& engine = Engine::current();
    m_step = Step::Settings;
    ANativeRuntime::Init();
    // The services are filled in before the first load of the configuration, so that it runs with
    // these paths, the platform and the reader in place.
    config.services.dataPath = engine.application.dataPath;
    config.services.persistentDataPath = engine.application.persistentDataPath;
    config.services.enginePlatform = engine.application.platform;
    config.services.readShippedFile = &StreamingAssetHelper::ReadFileText;
    UpdateFlow::connect(config.services);
    config.services.customisedAssistant = &VqGameAssistantHelper::IsRunningCustomizedVersionInAssistant;
    config.LoadConfigFromFile(true);
    // The assets folder may hold another start-up file, for everything but the folder itself.
    StreamingAssetHelper::SetDebugBaseDir(config.BaseAssetPath());
    // The order counts: the first load gives BaseAssetPath(), that path redirects the helper, and
    // only then does the second load run. The folders are worked out last, from the result of
    // both.
    config.LoadConfigFromFile(false);
    determineFolders();

    m_step = Step::Host;
    // The log file takes the configuration, so it can't be made before the settings are complete.
    m_logFile = std::make_unique<KZLogFile>(config);
    KZDebug::attachTo(*sceneNode());
    connectLogWithScripts();
    UpdateFlow::startTelemetry();
    MainThreadTask::Init();
    PlatformConfig::Init(&StreamingAssetHelper::ReadFileText);
    AFilePackageDiffUtility::Init(config);
    OmbraAssist::LayerHelper::Check();
    addBuiltInAssets();
    connectLowerFolders();
    ShakeDetector::Init().RaiseShakeEvent = [] {
        if (wLua::L) wLua::L->CallGlobal("OnShake");
    };

    // Not earlier: the script reader is set in connectLowerFolders(), and the hooks for the log
    // should be in place before a script can fail.
    openLua();
    startServices();
}

// Shared by the first start and each restart. What GameUtil registers lives in the state and goes
// with it when it closes, so a new state needs it again.
void HostApplication::openLua() {
    m_step = Step::LuaState;
    LuaInterface::openLua(Lists::modules());
    GameUtil::Register(wLua::L->L());
}

// Belongs to prepareHost alone: a restart leaves the services as they are.
void HostApplication::startServices() {
    m_step = Step::Services;
    ToskelWrapper::initFromSettings();
    ToskelWrapper::SetEvent(ToskelWrapper::ToskelEventItem::toskelEventStart, true, "success");
    if (VqGameAssistantHelper::IsRunningCustomizedVersionInAssistant())
        VQGameAssistant::VqGameAssistantInput::Instance().Start();
}

// Two statics get a copy of the folder, so this must run again whenever the settings may have
// changed it, or they would go on naming the old one. With an AssetsPath of "data", PckDebugDir
// becomes "data/pck".
void HostApplication::determineFolders() {
    config.DetermineRuntimeConfig();
    AFileWrapper::PckDebugDir = config.AssetsPath + "/pck";
    EntryPointParam::AssetsPath = config.AssetsPath;
}

// Some time after the start, which may still be going on.
static Routine letScreenSleep(std::int32_t controller) {
    co_await OmbraEngine::seconds(30);
    SleepTimeoutManager::Instance().removeController(controller);
}

// Each co_await hands control back to the engine, so frames pass in between and a half-started
// game is seen by whatever runs in them. m_bInited stays false until the very end for that reason
// among others: tearDown() goes by it.
Routine HostApplication::start() {
    m_step = Step::ExpansionFiles;
    co_await ObbHelper::Init();
    m_step = Step::Update;
    config.InitPrologueSettings();
    determineFolders(); // the prologue has its own
    co_await createRuntimeScene();
    GUIRoot::Init();
    SleepTimeoutManager& sleep = SleepTimeoutManager::Instance(); // the screen stays on while the game starts
    const std::int32_t awake = sleep.addController();
    sleep.setController(awake, SleepTimeoutManager::Update, -1);
    // RestartGame() leaves the flag GameRestarted behind, so that the films don't come again after
    // a restart. With SkipMovie set, the flag isn't asked for at all.
    if (!config.SkipMovie && !config.CheckGameRestartedAndClear()) {
        co_await Movies::PlayFullScreenMovies(Movies::opening);
        LogStepLogReport(VeskorLog::STEP_GAME_PLAY_TITLE_VIDEO);
    }
    GameUpdateManager::Instance().CreateBackgroundDialog();
    OmbraEngine::UI::ModelView::newUIModelViewNodeFunc =
        &OmbraEngine::UI::ModelViewManager::GetNewUIModelNode;
    // The dialog gets a frame of its own before the splash screen that covers the start is taken
    // away.
    co_await nextFrame();
    HideSplashScreen::Execute();
    co_await UpdateFlow::UpdateRoutine();
    ObbHelper::SetupAssetFILEWrapper();
    co_await nextFrame();
    co_await nextFrame();
    // Started and not awaited: its 30 seconds run beside the rest of the start instead of holding
    // it up.
    StartRoutine(letScreenSleep(awake));
    co_await startAfterUpdate();
}

// Does nothing while the scene is valid. tearDown() unloads it and empties m_runtimeScene, which
// is why a restart gets a fresh one.
Routine HostApplication::createRuntimeScene() {
    OmbraEngine::SceneManager& scenes = Engine::current().scenes;
    if (m_runtimeScene.IsValid()) co_return;
    m_runtimeScene = scenes.CreateScene("runtime");
    scenes.SetActiveScene(m_runtimeScene);
    co_await nextFrame();
    // No sky, fog or lightmap is left of a former game.
    OmbraEngine::enginePart<OmbraEngine::RenderSettings>() = {};
    OmbraEngine::enginePart<OmbraEngine::LightmapSettings>() = {};
    // Global keywords are in neither of the two parts reset above, so they are switched off by
    // name.
    for (const char* keyword : {"TEV_ALTITUDE_FOG_ON", "TEV_ALTITUDE_FOG_OFF"})
        OmbraEngine::Shader::globals().DisableKeyword(keyword);
}

// Ends early where the scripts can't go on: the log says why, and step() how far it came.
Routine HostApplication::startAfterUpdate() {
    const auto logTime = [](const char* what) {
        Log::info(fmt::format("{}{}", what, Engine::current().time.realtimeSinceStartup()));
    };
    logTime("EntryPoint.StartGame_PostUpdate: ");
    LogVersionInfoAfterUpdate(PatcherSpace::Patcher::instance().loadLocalVersion().ToString());
    VersionMode::ForceEvaluationMode = config.IsEvaluation();
    VersionMode::ForcedPlatform = static_cast<VersionMode::Platform>(config.SimulatedPlatform);

    m_step = Step::Packages;
    LogStepLogReport(VeskorLog::STR_GAME_INIT);
    AssetUtility::ResourceLoader::CreateImmidiateThreshold = 102400;
    // The early ends below are plain returns, not exceptions: whoever awaits start() goes on as
    // after a success, and a restart still calls its onFinish. Only m_step and m_bInited tell the
    // difference.
    if (!KZGame::Instance().Init(config)) {
        Log::error("Failed to initialize game");
        co_return;
    }
    // The counterpart is in endAndGoOn(), which finishes the statistics when the game is
    // restarted.
    if (config.CollectsFileLoadStats()) AFileWrapper::exp_af_start_res_loading_stats();
    co_await nextFrame();

    m_step = Step::VectorModules;
    LogStepLogReport(VeskorLog::STR_GAME_INIT_1);
    const auto pictures = OmbraEngine::UI::PictureLoader::ofResourceManager();
    OmbraEngine::UI::HyperText::SetResourceLoader(pictures.load.get(), pictures.unload.get());
    LuaInterface::LuaStatic::setBaseDir("Lua");
    if (!wLua::L->Preload()) co_return;
    co_await nextFrame();

    m_step = Step::Preload;
    LogStepLogReport(VeskorLog::STR_GAME_INIT_2);
    // Before the preload script runs, so that it and all it requires can already read the
    // settings.
    publishConfig();
    GameUtil::Register(wLua::L->L()); // once more: the modules above may have replaced some of it
    {
        lua_State* L = wLua::L->L();
        luaL_loadstring(L, "return require [[preload]]");
        if (!wLua::L->Call(0, 1)) co_return;
        // The module's result is a function that is called once a frame. It is kept in the
        // registry because the stack is used by others in the frames between.
        const LuaInterface::LuaRegistryRef preload = LuaInterface::LuaRegistryRef::CreateRef(L);
        // One call a frame until the function returns something true: false, false, true takes
        // three calls and three frames. In Lua only nil and false are untrue, so a returned 0 ends
        // the loop too. The result is popped before the wait, or the stack would grow with each
        // frame.
        for (bool done = false; !done;) {
            preload.PushValue(L);
            if (!wLua::L->Call(0, 1)) co_return;
            done = lua_toboolean(L, -1);
            lua_pop(L, 1);
            co_await nextFrame();
        }
    }
    logTime("After require preload: ");

    m_step = Step::SendFilter;
    LogStepLogReport(VeskorLog::STR_GAME_INIT_3);
    if (!addSendFilters()) co_return;
    co_await nextFrame();

    m_step = Step::StartGame;
    wLua::L->pushRequired("StartGame");
    wLua::L->Call(0); // its errors are in the log, and the game goes on
    // Set even when StartGame failed. From here on a stop calls the scripts' ReleaseGame and
    // unloads all resources, which it leaves out after an earlier end.
    m_bInited = true;
    m_step = Step::Done;
    LogStepLogReport(VeskorLog::STR_GAME_INIT_4);
}

// Puts a table straight into package.loaded, so that require "EntryPointConfig" finds it without
// looking for a file. The values are those of this moment: later changes of the configuration
// don't reach the scripts.
void HostApplication::publishConfig() {
    lua_State* L = wLua::L->L();
    const LuaInterface::StackGuard stack(L);
    lua_getglobal(L, "package");
    lua_getfield(L, -1, "loaded");
    lua_newtable(L);
    setKey(L, "LuaCheckingLevel", config.LuaCheckingLevel);
    setKey(L, "DevMode", config.DevMode);
    setKey(L, "AssetsPath", config.AssetsPath);
    setKey(L, "LuaPath", std::string("Lua"));
    setKey(L, "CreateConsole", config.CreateConsole);
    setKey(L, "CheckoutDevAssets", config.CheckoutDevAssets);
    setKey(L, "ShowPrologue", config.ShowPrologue);
    setKey(L, "Platform", config.platformName());
    // The stack holds package, loaded and the new table, so -2 is loaded. The call pops the table.
    lua_setfield(L, -2, "EntryPointConfig");
}

// The game commands that the scripts decode themselves.
bool HostApplication::addSendFilters() {
    lua_State* L = wLua::L->L();
    wLua::L->pushRequired("GetGameDataSendFilter");
    if (!wLua::L->Call(0, 1)) return false;
    // Emptied only after the script has succeeded, so a failed call leaves the former list alone.
    // A result that is no table leaves it empty, and that counts as success.
    KZGameSession::GameDataSendFilterList.clear();
    if (lua_istable(L, -1))
        for (const int type : LuaInterface::LuaValue<std::vector<int>>::read(L, -1))
            KZGameSession::GameDataSendFilterList.insert(type);
    lua_pop(L, 1);
    return true;
}
