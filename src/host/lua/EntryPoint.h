#pragma once

#include "engine/ScriptBehaviour.h"
#include "host/FrameClock.h"
#include "host/StartConfig.h"
#include "host/lua/KZTimerList.h"

#include <functional>

// The application's component, as the folders below the start see it. It stands in the first scene, survives
// all others, and drives the scripts.
class EntryPoint : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    static EntryPoint* Instance(); // null before the application has started

    StartConfig config;

    bool IsInited() const { return m_bInited; }    // the scripts' StartGame has been called
    bool IsQuiting() const { return m_isQuiting; } // and nothing takes that back
    bool IsAfterLastUpdate() const;                // in this frame, the last of all updates has run

    // Ends the game, and starts it anew on a new Lua state. Both may be called from a script.
    virtual void StopGame() = 0;
    virtual void RestartGame(std::function<void()> onFinish = {}) = 0;
    virtual void KillGame() = 0;          // ends the process
    virtual void SetReleaseAllFlag() = 0; // the next frame quits and unloads everything

    // Timers of the game itself, fired before TickGame or, late ones, after LateTickGame.
    int AddTimer(float ttl, bool bOnce, LuaInterface::LuaRegistryRef cb, LuaInterface::LuaRegistryRef cbparam,
                 bool bLateUpdate);
    void RemoveTimer(int id);
    void ResetTimer(int id);

protected:
    EntryPoint();
    ~EntryPoint() override;

    bool m_bInited = false;
    bool m_isQuiting = false;
    int m_lastUpdateFrameCount = -1;
    KZTimerList m_TimerList{this}, m_LateTimerList{this};
};
