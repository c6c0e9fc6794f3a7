#pragma once

#include "host/lua/LuaRegistryRef.h"
#include "util/object/Weak.h"

#include <map>
#include <string>
#include <vector>

namespace OmbraEngine {
class Component;
}

// Timers of the scripts: each calls a Lua function after an interval of game time, once or again and again.
// Due timers fire in the order in which they were added, at most once a frame.
//
// A callback may add, remove and reset timers of its own list. One that it adds waits for the next frame; one
// that it removes and that is due in this frame still fires.
class KZTimerList {
public:
    using LuaRegistryRef = LuaInterface::LuaRegistryRef;

    explicit KZTimerList(OmbraEngine::Component* owner); // its node shows in the debug texts
    ~KZTimerList();
    KZTimerList(const KZTimerList&) = delete;
    KZTimerList& operator=(const KZTimerList&) = delete;

    // An id that no other timer of any list ever has. The callback must not be nil.
    int AddTimer(float ttl, bool bOnce, LuaRegistryRef callback, LuaRegistryRef parameter = {});
    void RemoveTimer(int id);
    void ResetTimer(int id); // due one interval from now
    void Clear();

    void Tick(); // once a frame

    static int total_count(); // in all lists
    static std::string GetAllDebugInfo();

private:
    struct Timer {
        int id;
        float ttl;
        bool once;
        double endTime;
        LuaRegistryRef callback, parameter;
        bool done = false; // leaves the list once no tick is running
    };
    void fire(const Timer& timer);
    void endTick();
    std::string GetDebugInfo(std::map<std::string, int>& callbacks) const;

    Weak<OmbraEngine::Component> m_owner;
    std::vector<Timer> m_timers;
    std::vector<Timer> m_added; // during a tick
    bool m_ticking = false;
    bool m_clearing = false; // the tick ends early
};
