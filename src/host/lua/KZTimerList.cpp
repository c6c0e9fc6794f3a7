/*
 * Keeps script timers in a vector and compares their end times with the frame clock at each tick.
 * While a tick runs, m_timers neither grows nor shrinks: new timers wait in m_added, and removed
 * ones are only marked done. endTick then merges and sweeps; outside a tick, removal calls it at
 * once. A table of the living lists serves the totals and the debug texts.
 */
#include "host/lua/KZTimerList.h"

#include "engine/Log.h"
#include "engine/SceneNode.h"
#include "host/FrameClock.h"
#include "host/lua/LuaState.h"
#include "host/scene/OmbraDebugHelper.h"

#include <algorithm>
#include <fmt/format.h>
#include <unordered_map>

using LuaInterface::wLua;

namespace {

int lastId = 0;

std::uint64_t listsMade = 0;

// Each with its age. Any object may have a list, so leaving must be cheap.
std::unordered_map<const KZTimerList*, std::uint64_t>& allLists() {
    static std::unordered_map<const KZTimerList*, std::uint64_t> lists;
    return lists;
}

} // namespace

KZTimerList::KZTimerList(OmbraEngine::Component* owner) : m_owner(owner) { allLists()[this] = ++listsMade; }
KZTimerList::~KZTimerList() { allLists().erase(this); }

int KZTimerList::AddTimer(float ttl, bool bOnce, LuaRegistryRef callback, LuaRegistryRef parameter) {
    if (!callback.hasNonNilRef()) throw LuaInterface::LuaException("AddTimer, cb is wrong");
    callback.setServed(); // whatever becomes of the timer, the list ends it
    parameter.setServed();
    // A ttl of 0 or -5 becomes 0.001. One that is not a number passes through, as std::max keeps
    // its first argument when the comparison fails. During a tick the timer goes to m_added, since
    // growing m_timers could move the elements that Tick walks over.
    ttl = std::max(ttl, 0.001f);
    (m_ticking ? m_added : m_timers)
        .push_back(
            {++lastId, ttl, bOnce, FrameClock::CurTime + ttl, std::move(callback), std::move(parameter)});
    return lastId;
}

// Looks in m_added too, so a timer that is added and then removed within one tick never fires. An
// unknown id changes nothing.
void KZTimerList::RemoveTimer(int id) {
    for (std::vector<Timer>* timers : {&m_timers, &m_added})
        for (Timer& timer : *timers)
            if (timer.id == id) timer.done = true;
    if (!m_ticking) endTick();
}

void KZTimerList::ResetTimer(int id) {
    for (Timer& timer : m_timers)
        if (timer.id == id) timer.endTime = FrameClock::CurTime + timer.ttl;
}

void KZTimerList::Clear() {
    for (Timer& timer : m_timers) timer.done = true;
    m_clearing = m_ticking;
    if (!m_ticking) endTick();
}

void KZTimerList::Tick() {
    // A callback that calls Tick again gets nothing: an inner endTick would reshape m_timers under
    // the outer loop.
    if (m_timers.empty() || m_ticking) return;
    m_ticking = true;
    struct End { // whatever happens, the list stays usable
        KZTimerList& list;
        ~End() { list.endTick(); }
    } end{*this};

    const double now = FrameClock::CurTime;
    for (Timer& timer : m_timers) { // nothing joins or leaves it meanwhile
        if (m_clearing) break;
        if (!(timer.endTime <= now)) continue;           // an interval that is no number never ends
        const bool isStale = !timer.callback.hasValue(); // its object has outlived the game
        if (timer.once || isStale) timer.done = true;
        // Counts from now, not from the old end, so missed intervals are not made up: with a ttl
        // of 1, due at 10 and fired at 10.4, it is next due at 11.4.
        timer.endTime = now + timer.ttl;
        if (!isStale) fire(timer);
    }
}

void KZTimerList::endTick() {
    m_ticking = m_clearing = false;
    // Joined before the sweep, so that those already marked done go as well.
    for (Timer& timer : m_added) m_timers.push_back(std::move(timer));
    m_added.clear();
    std::erase_if(m_timers, [](const Timer& timer) { return timer.done; });
}

void KZTimerList::fire(const Timer& timer) {
    lua_State* L = wLua::L->L();
    const LuaInterface::StackGuard stack(L);
    timer.callback.PushValue(L);
    lua_pushvalue(L, -1); // for the message of a failure
    if (timer.parameter.hasRef())
        timer.parameter.PushValue(L);
    else
        lua_pushnil(L);
    // An error is logged and not passed on, so the timers after this one still get their turn.
    if (!wLua::L->PCallWithFunctionInfo(1, 0))
        OmbraEngine::Log::error(fmt::format("LuaError: {}", LuaInterface::textAt(L, -1)));
}

int KZTimerList::total_count() {
    std::size_t count = 0;
    for (const auto& [list, age] : allLists()) count += list->m_timers.size();
    return static_cast<int>(count);
}

std::string KZTimerList::GetDebugInfo(std::map<std::string, int>& callbacks) const {
    std::string text = OmbraDebugHelper::FormatSceneNodePath(*m_owner->sceneNode()) + ": \n";
    lua_State* L = wLua::L->L();
    // A script describes each callback, and may change the list meanwhile.
    for (std::size_t i = 0, count = m_timers.size(); i < std::min(count, m_timers.size()); ++i) {
        const Timer& timer = m_timers[i];
        if (!timer.callback.hasValue()) continue;
        text += fmt::format("  id: {}, ttl: {}, end_time: {}, once: {}, cb: ", timer.id, timer.ttl,
                            timer.endTime, timer.once ? "True" : "False");
        timer.callback.PushValue(L);
        // The timer is not used after this call, as a script that adds one may move the vector's
        // elements.
        const std::string callback = wLua::L->GetFunctionInfo();
        ++callbacks[callback];
        text += callback + "\n";
    }
    return text;
}

std::string KZTimerList::GetAllDebugInfo() {
    std::string text;
    std::map<std::string, int> callbacks;
    // Sorted by number, the oldest list comes first; the hash map has no steady order of its own.
    std::map<std::uint64_t, const KZTimerList*> byAge;
    for (const auto& [list, age] : allLists()) byAge[age] = list;
    for (const auto& [age, list] : byAge)
        if (list->m_owner && wLua::L) text += list->GetDebugInfo(callbacks);
    text += "------------------------------\n-- duplicated callbacks: \n";
    for (const auto& [callback, count] : callbacks)
        if (count > 1) text += fmt::format("  {} = {}\n", callback, count);
    return text;
}
