#pragma once

#include "engine/Scene.h"
#include "host/log/KZLogFile.h"
#include "host/lua/EntryPoint.h"

#include <memory>

// The application itself. It prepares the host, starts the game, drives its scripts in every frame, passes
// them what happens to the application, stops the game and starts it anew.
class HostApplication final : public EntryPoint {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    void StopGame() override;
    void RestartGame(std::function<void()> onFinish = {}) override;
    void KillGame() override;
    void SetReleaseAllFlag() override { m_bReleaseAllFlag = true; }

    bool isBusy() const; // a start, a stop or a restart is under way

    // What the last start was at. It stays there when the start ends early, and tells what to look at then.
    enum class Step {
        Settings,
        Host,
        LuaState,
        Services,
        ExpansionFiles,
        Update,
        Packages,
        VectorModules,
        Preload,
        SendFilter,
        StartGame,
        Done
    };
    Step step() const { return m_step; }

    // The engine's calls.
    void Awake() override;
    void EarlyUpdate(); // before all other components
    void Update() override;
    void LastUpdate(); // after all of them
    void LateUpdate() override;
    void OnApplicationPause(bool paused) override;
    void OnApplicationQuit() override;
    void OnDestroy() override;

private:
    // Start.cpp
    void prepareHost();
    void openLua();
    void startServices();
    void determineFolders();
    OmbraEngine::Routine start();
    OmbraEngine::Routine startAfterUpdate();
    OmbraEngine::Routine createRuntimeScene();
    void publishConfig();
    bool addSendFilters();

    // Stop.cpp
    struct Ending { // as the scripts ask for it
        bool startsAnew = false;
        std::function<void()> onFinish;
    };
    void end(Ending ending);
    OmbraEngine::Routine endAndGoOn();
    OmbraEngine::Routine stop();
    Ref<OmbraEngine::AsyncOperation> tearDown(); // what still goes on after it: unused assets are freed
    static OmbraEngine::Routine tearDownLater(Ref<HostApplication> application);

    void provideEventsToLua();
    void run(OmbraEngine::Routine routine); // in place of the one that is under way

    std::unique_ptr<KZLogFile> m_logFile;
    Step m_step = Step::Settings;
    OmbraEngine::RoutineId m_underWay = 0;
    Ending m_ending;                    // the last one asked for
    std::optional<Ending> m_jobsEnding; // the job's, which has Lua but not the engine: from the next frame on
    OmbraEngine::Scene m_runtimeScene;
    bool m_bReleaseAllFlag = false;
    bool m_tearDownIsDue = false; // the game is to end, and has not yet
    int m_lastScreenWidth = -1, m_lastScreenHeight = -1;
};
