/*
 * Plays the queues of a drama in order and tells the scripts about it. lineUp chooses the queues
 * of a play, playAnew resets the state and starts the first, and Update moves on by at most one
 * queue a call once the current one has finished. The start callback goes out from Update when the
 * creation events are done, or at the latest from CallLua2ReleaseResource, which ends the drama.
 * All of them share m_run, whose queues are plain pointers into m_eventsQueues.
 */
#include "world/drama/WDrama.h"

#include "host/lua/Callback.h"
#include "util/object/Field.h"

#include <algorithm>

using namespace LuaInterface;
using namespace OmbraEngine;

namespace WDE {

constinit TypeInfo WDrama::Type{describe<WDrama, ScriptBehaviour>("WDE.WDrama")};

std::span<const Field> WDrama::fields() {
    static constexpr Field all[]{
        stored<&WDrama::m_eventsQueues>("m_eventsQueues"),
        stored<&WDrama::isPlayAsync>("isPlayAsync"),
        stored<&WDrama::stopWhenChangeScene>("stopWhenChangeScene"),
        stored<&WDrama::showMainUI>("showMainUI"),
        stored<&WDrama::isViewDistanceChanged>("isViewDistanceChanged"),
        stored<&WDrama::viewDistanceBuilding>("viewDistanceBuilding"),
        stored<&WDrama::viewDistanceSmallBuilding>("viewDistanceSmallBuilding"),
    };
    return all;
}

// ---- Beginning

void WDrama::lineUp(bool withCreation) {
    m_run.isPlayed = true;
    m_run.queues.clear();
    for (CGEventQueue& queue : m_eventsQueues) {
        queue.InitializeQueue();
        // These pointers dangle if m_eventsQueues grows or shrinks during a play.
        if (withCreation || !queue.m_isCreationQueue) m_run.queues.push_back(&queue);
    }
}

// The list of started events is emptied so that CanForceStop doesn't see those of the previous
// play. All queues are frozen before the first is started; without queues nothing starts.
void WDrama::playAnew() {
    m_run.isFinished = m_run.isDelayStop = false;
    m_run.started.clear();
    m_run.currentQueue = 0;
    for (CGEventQueue* queue : m_run.queues) queue->FreezeEvents();
    if (!m_run.queues.empty()) m_run.queues[0]->StartEvents();
}

void WDrama::PlayWithCallback(LuaRegistryRef playCallback, LuaRegistryRef finishCallback) {
    checkAlive();
    m_run.startCallback = std::move(playCallback);
    m_run.finishCallback = std::move(finishCallback);
    m_run.createEventsFinished = false;
    // A call in the middle of a play keeps the queues already lined up.
    if (!m_run.isPlayed || hasEnded()) lineUp(true);
    // lineUp leaves isFinished alone, so this still tells a replay from a first play.
    if (hasEnded()) return playAnew();

    m_run.currentQueue = 0;
    // Begins at 1, because the first queue's events run without being started.
    for (std::size_t i = 1; i < m_run.queues.size(); ++i) m_run.queues[i]->FreezeEvents();
    std::erase_if(m_run.started, [](const auto& event) { return !event || !event->isRunning(); });
}

void WDrama::RestartDrama() {
    lineUp(false);
    playAnew();
}

// ---- Playing

void WDrama::Update() {
    if (!m_run.isPlayed) return;
    // Adding 1 on the left avoids an underflow with no queues: 1 < 0 is false. The last queue is
    // never left; with three, currentQueue stops at 2.
    if (m_run.currentQueue + 1 < m_run.queues.size() && m_run.queues[m_run.currentQueue]->IsFinish()) {
        m_run.createEventsFinished |= m_run.queues[m_run.currentQueue]->m_isCreationQueue;
        m_run.queues[++m_run.currentQueue]->StartEvents();
    }
    // The callback is taken out before the call, so it is heard once and a script may set a new
    // one meanwhile.
    if (m_run.startCallback.hasRef() && IsCreationEventsFinish())
        callBackUnlessUnset(std::exchange(m_run.startCallback, {}));
    // The callback may have destroyed the drama.
    if (!destroyed()) OnUpdate();
}

bool WDrama::IsCreationEventsFinish() {
    if (m_run.createEventsFinished) return true;
    // Only the first creation queue is asked. With none, as after RestartDrama, creation counts as
    // finished.
    const auto creation = std::ranges::find_if(m_run.queues, &CGEventQueue::m_isCreationQueue);
    if (creation != m_run.queues.end()) return (*creation)->IsFinish();
    return m_run.createEventsFinished = true;
}

// Also true before anything is lined up, as there is no queue to object.
bool WDrama::IsFinish() const { return std::ranges::all_of(m_run.queues, &CGEventQueue::IsFinish); }

bool WDrama::CanForceStop() const {
    return std::ranges::any_of(m_run.started, [](const auto& event) {
        return event && event->waitsForPlayer() && !event->IsFinish();
    });
}

bool WDrama::isCameraControlled() {
    // Asks m_eventsQueues and not the lined-up queues, so it works before a play; hence the
    // initialising.
    return std::ranges::any_of(m_eventsQueues, [](CGEventQueue& queue) {
        queue.InitializeQueue();
        return queue.IsCameraControlled();
    });
}

EngineObject* WDrama::GetOmbraObject(const std::string& name) const {
    const auto found = m_run.objects.find(name);
    // Null for an unknown name and for an object destroyed since.
    return found == m_run.objects.end() ? nullptr : found->second.get();
}

// ---- Ending

// The callbacks are taken out first: the scripts may play it again, with new ones.
void WDrama::CallLua2ReleaseResource() {
    // Set before any script runs, so that one which plays the drama again from here gets a full
    // replay.
    m_run.isFinished = true;
    const LuaRegistryRef start = std::exchange(m_run.startCallback, {}),
                         finish = std::exchange(m_run.finishCallback, {});
    if (wLua::L)
        wLua::L->protect([&](lua_State* L) {
            wLua::L->pushRequired("Drama_Finish");
            lua_call(L, pushAll(L, identity(), this), 0);
        });
    callBackUnlessUnset(start);
    callBackUnlessUnset(finish);
}

void WDrama::ReleaseResource() {
    for (auto queue = m_eventsQueues.rbegin(); queue != m_eventsQueues.rend(); ++queue)
        queue->ReleaseEvents();
    // Cleared after the queues, so events can still find their objects while they are released.
    m_run.started.clear();
    m_run.objects.clear();
}

// Drops the callbacks without calling them.
void WDrama::letGo() {
    m_run.isFinished = true;
    m_run.startCallback = {};
    m_run.finishCallback = {};
}

} // namespace WDE
