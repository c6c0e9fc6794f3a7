#include "app/HostApplication.h"
#include "assets/ResourceManager.h"
#include "engine/Engine.h"
#include "files/AFileWrapper.h"
#include "host/StopGameCleaner.h"
#include "host/lua/LuaHost.h"
#include "host/lua/LuaOmbraEventHandler.h"
#include "host/lua/LuaState.h"
#include "host/tasks/MainThreadTask.h"
#include "update/program/ObbHelper.h"

using LuaInterface::LuaState;
using LuaInterface::wLua;
using OmbraEngine::Engine;
using OmbraEngine::guarded;
using OmbraEngine::nextFrame;
using OmbraEngine::Routine;

void HostApplication::StopGame() { end({}); }

void HostApplication::RestartGame(std::function<void()> onFinish) {
    config.SetFileFlag(StartConfig::Flag::GameRestarted, true);
    end({.startsAnew = true, .onFinish = std::move(onFinish)});
}

// The last one who asks says what comes next, but doesn't put off the end: a script may ask in every frame.
void HostApplication::end(Ending ending) {
    if (!MainThreadTask::IsMainThread()) {
        m_jobsEnding = std::move(ending);
        return;
    }
    m_ending = std::move(ending);
    if (std::exchange(m_tearDownIsDue, true) && !m_isQuiting) return;
    run(endAndGoOn());
}

Routine HostApplication::endAndGoOn() {
    co_await stop();
    const Ending ending = std::exchange(m_ending, {});
    if (!ending.startsAnew) co_return;
    if (config.CollectsFileLoadStats())
        AFileWrapper::exp_af_finish_res_loading_stats(config.GetOrvelPrologueStatFilePath());
    openLua();
    co_await start();
    if (ending.onFinish) ending.onFinish();
}

Routine HostApplication::stop() {
    if (!m_isQuiting)
        co_await nextFrame();
    else if (LuaState::isCalling()) // a script asked for it: its state can't close under it
        co_await OmbraEngine::endOfFrame();
    if (!m_tearDownIsDue) co_return; // the application has quit meanwhile
    const Ref<OmbraEngine::AsyncOperation> unloading = tearDown();
    if (!m_isQuiting) co_await OmbraEngine::finished(*unloading);
}

// One failing step must not keep the others from running, or a half-stopped game would be ticked.
Ref<OmbraEngine::AsyncOperation> HostApplication::tearDown() {
    m_tearDownIsDue = false;
    ThreadJobForLua::ClearRequest();
    if (m_bInited) {
        LuaOmbraEventHandler::ClearAllInstance(); // what is released now tells no script
        guarded("ReleaseGame", [] {
            wLua::L->pushRequired("ReleaseGame");
            wLua::L->Call(0);
        });
        AssetUtility::ResourceManager::Instance().UnloadAllResources();
    }
    guarded("while the game is stopped", [] { StopGameCleaner::ClearAll(); });
    if (m_runtimeScene.IsValid()) Engine::current().scenes.UnloadScene(m_runtimeScene);
    m_runtimeScene = {};
    if (wLua::L) OmbraEngine::Log::info("lua_close");
    guarded("while Lua is closed", [] { LuaInterface::closeLua(); });
    m_TimerList.Clear(); // only now: closing Lua runs scripts once more
    m_LateTimerList.Clear();
    m_bInited = false;
    // On no component: a later stop must not end it.
    Engine::current().routines.Start(
        nullptr, ObbHelper::clearAfter(AssetUtility::ResourceLoader::ReleaseLoadingAssetBundles()));
    return Engine::current().resources.UnloadUnusedAssets();
}

Routine HostApplication::tearDownLater(Ref<HostApplication> application) {
    co_await OmbraEngine::endOfFrame();
    application->tearDown();
}

void HostApplication::OnDestroy() {
    if (LuaState::isCalling()) // a script did it
        Engine::current().routines.Start(nullptr, tearDownLater(this));
    else
        tearDown();
}
