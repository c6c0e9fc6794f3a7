#pragma once

#include "engine/Log.h"
#include "engine/ScriptBehaviour.h"

#include <atomic>
#include <deque>

// Switches for looking into a running game. Any thread may read them; a stop of the game turns them off.
struct DebugSwitches {
    std::atomic<bool> IsClientMove = false;        // the player's moves are not sent to the server
    std::atomic<bool> AutoLogLuaTrace = false;     // log entries say where in the scripts they come from
    std::atomic<bool> LuaRegistryRefTrace = false; // so do kept Lua values
    std::atomic<bool> IsSuppressLog = false;       // only errors of the native library are logged
};
inline DebugSwitches debugSwitches;

// Gives scripts the debug switches, and hands them the log: in each frame their global OnOmbraLog gets what
// was logged since the last one. Entries wait for a handler that doesn't exist yet; what the handler logs
// itself goes to the log alone. Only the one on the application's node does that.
class KZDebug final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    static void attachTo(OmbraEngine::SceneNode& application); // and adds the component there
    static KZDebug* Instance(); // added anew when it is missing; null without an application
    static void init();         // throws without one

    bool IsClientMove() const { return debugSwitches.IsClientMove; }
    void setIsClientMove(bool on) { debugSwitches.IsClientMove = on; }
    bool AutoLogLuaTrace() const { return debugSwitches.AutoLogLuaTrace; }
    void setAutoLogLuaTrace(bool on) { debugSwitches.AutoLogLuaTrace = on; }
    bool LuaRegistryRefTrace() const { return debugSwitches.LuaRegistryRefTrace; }
    void setLuaRegistryRefTrace(bool on) { debugSwitches.LuaRegistryRefTrace = on; }
    bool IsSuppressLog() const { return debugSwitches.IsSuppressLog; }
    void setIsSuppressLog(bool on) { debugSwitches.IsSuppressLog = on; }
    void SetSuppressLog(bool bSuppress); // also silences warnings of other parts
    void Clear() { ClearStaticState(); }
    static void ClearStaticState(); // all four off

    // Handed in by the start.
    static inline std::function<bool(OmbraEngine::LogType type, const std::string& text)>
        callOnOmbraLog; // false when there is no such function, or no Lua state
    static inline std::function<std::string(const std::string& text)> addLuaTrace;
    static inline std::function<void(bool)> suppressElsewhere;

    static std::string traced(const std::string& text); // with the scripts' place, if that is wanted

    void Awake() override;
    void Update() override;
    void OnDestroy() override;

private:
    void save(const OmbraEngine::LogEntry& entry);

    struct Saved {
        OmbraEngine::LogType type;
        std::string text;
    };
    NotCopied<std::deque<Saved>> m_saved;
    bool m_handingOver = false;
    std::uint32_t m_listener = 0; // each sets its own when it wakes
};
