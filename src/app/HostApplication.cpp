/*
 * Drives the game from the engine's calls. Awake prepares the host and begins the start as a
 * routine; while m_bInited is false, the frame does only the work that doesn't need the game's
 * scripts. The early update takes over the clock and begins an ending that waits, Update ticks
 * timers, game and scripts, and LateUpdate gives game and scripts a second turn. An exception in
 * one part of the frame is logged there, so the parts after it still run.
 */
#include "app/HostApplication.h"

#include "assets/ResourceManager.h"
#include "engine/Engine.h"
#include "engine/KeyCode.h"
#include "engine/SceneNode.h"
#include "game/KZGame.h"
#include "host/DeadLockDetector.h"
#include "host/lua/BaseFunctions.h"
#include "host/lua/OptionalGlobal.h"
#include "services/assistant/VqGameAssistantInput.h"

#include <fmt/format.h>

using LuaInterface::wLua;
using OmbraEngine::Engine;
using OmbraEngine::Log;
using OmbraEngine::Routine;
using VQGameAssistant::VqGameAssistantInput;

constinit TypeInfo HostApplication::Type{describe<HostApplication, EntryPoint>("HostApplication")};

namespace {

// Two small components beside the application, whose updates come before and after all others.
struct EntryPointEarlyUpdate final : OmbraEngine::ScriptBehaviour {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static constexpr FrameOrder frameOrder = FrameOrder::First;
    // The component is looked up on its own node and used unchecked, so it must sit beside a
    // HostApplication, where Awake puts it.
    void Update() override { sceneNode()->GetComponent<HostApplication>()->EarlyUpdate(); }
};
constinit TypeInfo EntryPointEarlyUpdate::Type{
    describe<EntryPointEarlyUpdate, OmbraEngine::ScriptBehaviour>("EntryPointEarlyUpdate")};

struct EntryPointLastUpdate final : OmbraEngine::ScriptBehaviour {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static constexpr FrameOrder frameOrder = FrameOrder::Last;
    void Update() override { sceneNode()->GetComponent<HostApplication>()->LastUpdate(); }
};
constinit TypeInfo EntryPointLastUpdate::Type{
    describe<EntryPointLastUpdate, OmbraEngine::ScriptBehaviour>("EntryPointLastUpdate")};

// Calls a function that every game has. Without it, that is an error in the log.
void callScript(const char* function, float deltaTime) {
    // There must be a Lua state by now, which is why the callers test m_bInited first. The
    // function is pushed before its argument, the order in which Lua expects them.
    lua_State* L = wLua::L->L();
    wLua::L->pushRequired(function);
    lua_pushnumber(L, deltaTime);
    wLua::L->Call(1);
}

// Runs one part of the frame. The Lua traceback says which script it came from.
template <class Part> void partOfFrame(Part part) {
    // What doesn't derive from std::exception passes through. The state is tested below because
    // the early update also runs parts before the game is up, and then the plain message is
    // logged.
    try {
        part();
    } catch (const std::exception& failure) {
        Log::error(wLua::L ? LuaInterface::LuaStatic::GetTraceBack(wLua::L->L(), failure.what())
                           : failure.what());
    }
}

} // namespace

void HostApplication::Awake() {
    sceneNode()->AddComponent<EntryPointEarlyUpdate>();
    sceneNode()->AddComponent<EntryPointLastUpdate>();
    DontDestroyOnLoad(sceneNode());
    prepareHost();
    run(start());
}

bool HostApplication::isBusy() const { return Engine::current().routines.running(m_underWay); }

void HostApplication::run(Routine routine) {
    // This ends whatever routines the component still runs, so a new start or stop never overlaps
    // the one before it. The new id is what isBusy asks about.
    StopAllRoutines();
    m_underWay = StartRoutine(std::move(routine));
}

// ---- The frame

void HostApplication::EarlyUpdate() {
    const OmbraEngine::Time& time = Engine::current().time;
    // The clock is copied before anything else in the frame, so that game, timers and scripts work
    // with the same numbers.
    FrameClock::CurTime = time.time;
    FrameClock::DeltaTime = time.deltaTime;
    FrameClock::FrameCount = time.frameCount;
    LuaInterface::LuaRegistryRef::releaseDropped();
    // The request is taken out before it is carried out, so it runs once, and one made meanwhile
    // is kept for the next frame.
    if (m_jobsEnding) end(*std::exchange(m_jobsEnding, std::nullopt));
    partOfFrame([] { VqGameAssistantInput::Instance().ProcessInputEveryFrame(); });
    if (m_bInited) partOfFrame([] { callScript("EarlyTickGame", FrameClock::DeltaTime); });
}

void HostApplication::Update() {
    // These two come before the test of m_bInited and so also run while the game is starting or
    // stopped.
    DeadLockDetector::Update();
    EntryPointCache::Update();
    if (!m_bInited) return;
    if (m_bReleaseAllFlag) {
        OnApplicationQuit();
        setEnabled(false); // no late update comes before it is destroyed
        Destroy(sceneNode());
        // m_bInited is tested again because the quit above may have stopped the game.
        if (m_bInited)
            AssetUtility::ResourceManager::Instance().UnloadAllResources(); // else the stop has done it
        Engine::current().resources.UnloadUnusedAssets();
        return;
    }
    // The events have a part of their own, so a failure in them doesn't cost the ticks. Within the
    // next part, a timer that throws does skip the game and TickGame for this frame.
    partOfFrame([this] { provideEventsToLua(); });
    partOfFrame([this] {
        m_TimerList.Tick();
        KZGame::Instance().Tick(FrameClock::DeltaTime);
        callScript("TickGame", FrameClock::DeltaTime);
    });
}

void HostApplication::LastUpdate() { m_lastUpdateFrameCount = FrameClock::FrameCount; }

void HostApplication::LateUpdate() {
    if (!m_bInited) return;
    partOfFrame([this] {
        KZGame::Instance().LateTick(FrameClock::DeltaTime);
        callScript("LateTickGame", FrameClock::DeltaTime);
        // Here the timers come after the scripts, while in Update they come before them.
        m_LateTimerList.Tick();
    });
}

void HostApplication::provideEventsToLua() {
    const Engine& engine = Engine::current();
    // Each exchange stores the new size and hands back the old one. The first frame gets -1 and
    // reports nothing; a later change from 1280x720 to 1920x1080 calls the script with 1280, 720,
    // 1920, 1080.
    const int width = std::exchange(m_lastScreenWidth, engine.screen.width);
    const int height = std::exchange(m_lastScreenHeight, engine.screen.height);
    if (width >= 0 && (width != engine.screen.width || height != engine.screen.height)) {
        wLua::L->protect([&](lua_State* L) {
            LuaInterface::pushGlobal(L, "OnScreenSizeChange");
            // The handler is optional: a game without it is not an error, unlike with callScript.
            if (!lua_isfunction(L, -1)) return;
            for (const int size : {width, height, engine.screen.width, engine.screen.height})
                lua_pushinteger(L, size);
            if (lua_pcall(L, 4, 0, 0))
                OmbraEngine::Log::error("LuaError: failed to call OnScreenSizeChange: " +
                                        std::string(LuaInterface::textAt(L, -1)));
        });
    }
    const bool down = engine.input.GetKeyDown(OmbraEngine::KeyCode::Escape);
    if (down || engine.input.GetKeyUp(OmbraEngine::KeyCode::Escape)) {
        // The scripts get true for a press and false for a release.
        wLua::L->CallGlobal("OnEscapeKey", [down](lua_State* L) {
            lua_pushboolean(L, down);
            return 1;
        });
    }
}

// ---- The application's own events

void HostApplication::OnApplicationPause(bool paused) {
    DeadLockDetector::setApplicationPause(paused);
    VqGameAssistantInput::Instance().OnApplicationPause(paused);
    if (!m_bInited) return;
    wLua::L->CallGlobal("OnApplicationPause", [paused](lua_State* L) {
        lua_pushboolean(L, paused);
        return 1;
    });
}

// The scripts decide how the game ends. Without any, the process does.
void HostApplication::OnApplicationQuit() {
    m_isQuiting = true;
    VqGameAssistantInput::Instance().Stop();
    if (!wLua::L || !wLua::L->CallGlobal("OnApplicationQuit")) KillGame();
    // The flag is cleared as it is read, so a second quit doesn't tear down again.
    if (std::exchange(m_tearDownIsDue, false)) tearDown();
}

void HostApplication::KillGame() { Engine::current().application.kill(); }
