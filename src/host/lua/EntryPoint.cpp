/*
 * Keeps the current application component reachable through one static pointer, and passes timer
 * calls on to two lists, one for normal and one for late timers.
 */
#include "host/lua/EntryPoint.h"

#include "engine/Engine.h"

constinit TypeInfo EntryPoint::Type{describe<EntryPoint, OmbraEngine::ScriptBehaviour>("EntryPoint")};

namespace {
EntryPoint* instance = nullptr;
}

EntryPoint* EntryPoint::Instance() { return instance; }

EntryPoint::EntryPoint() { instance = this; }
EntryPoint::~EntryPoint() {
    // An older component that dies after a newer one was made must leave the newer one's pointer
    // alone.
    if (instance == this) instance = nullptr;
}

bool EntryPoint::IsAfterLastUpdate() const {
    return m_lastUpdateFrameCount == OmbraEngine::Engine::current().time.frameCount;
}

int EntryPoint::AddTimer(float ttl, bool bOnce, LuaInterface::LuaRegistryRef cb,
                         LuaInterface::LuaRegistryRef cbparam, bool bLateUpdate) {
    return (bLateUpdate ? m_LateTimerList : m_TimerList)
        .AddTimer(ttl, bOnce, std::move(cb), std::move(cbparam));
}

void EntryPoint::RemoveTimer(int id) {
    // The caller doesn't say which list holds the timer, so both are asked.
    m_TimerList.RemoveTimer(id);
    m_LateTimerList.RemoveTimer(id);
}

void EntryPoint::ResetTimer(int id) {
    m_TimerList.ResetTimer(id);
    m_LateTimerList.ResetTimer(id);
}
