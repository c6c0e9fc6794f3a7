/*
 * Keeps quest data without running any quest rule: the entry points store the player's state, the
 * last update and the three callbacks in the shared `kept`, and task_InitInterface answers false.
 */
#include "game/QuestLibrary.h"

#include "engine/Log.h"

QuestLibrary::Kept QuestLibrary::kept;

QuestLibrary QuestLibrary::native{
    .task_InitInterface =
        [](auto* active, auto activeSize, auto* finished, auto finishedSize, auto* times, auto timesSize,
           auto timestamp) {
            // The null pointer of an empty list comes with size 0, which makes an empty range
            // here.
            kept.state = {{active, active + activeSize},
                          {finished, finished + finishedSize},
                          {times, times + timesSize},
                          timestamp};
            return false;
        },
    .task_OnServerNotify = [](auto* data, auto size) { kept.lastUpdate.data.assign(data, data + size); },
    .TaskSetCallBack_GetCurTime =
        [](GetCurTime callback) {
            // Tested before the assignment, so registering again over a kept callback logs
            // nothing.
            if (!kept.getCurTime)
                OmbraEngine::Log::warning("There is no quest library: quest data is kept, and no rule runs");
            kept.getCurTime = callback;
        },
    .TaskSetCallBack_GetTimeZoneBias = [](GetTimeZoneBias callback) { kept.getTimeZoneBias = callback; },
    .TaskSetCallBack_NotifyServer = [](NotifyServer callback) { kept.notifyServer = callback; },
};
