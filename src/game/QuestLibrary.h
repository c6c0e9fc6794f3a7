#pragma once

#include "net/QuestRecords.h"

// The library that runs the rules of quests, as its five entry points. Whoever starts the host may put a real
// one into `native`. The one that is there only keeps what it is told.
struct QuestLibrary {
    using GetCurTime = std::uint32_t (*)();     // the server's, in seconds since 1970
    using GetTimeZoneBias = std::int32_t (*)(); // minutes
    using NotifyServer = void (*)(const std::uint8_t* data, std::uint32_t size);

    // The bytes last as long as the call; an empty list is a null pointer.
    bool (*task_InitInterface)(const std::uint8_t* active, std::uint32_t activeSize,
                               const std::uint8_t* finished, std::uint32_t finishedSize,
                               const std::uint8_t* finishedTimes, std::uint32_t finishedTimesSize,
                               std::int32_t timestamp);
    void (*task_OnServerNotify)(const std::uint8_t* data, std::uint32_t size);
    void (*TaskSetCallBack_GetCurTime)(GetCurTime callback);
    void (*TaskSetCallBack_GetTimeZoneBias)(GetTimeZoneBias callback);
    void (*TaskSetCallBack_NotifyServer)(NotifyServer callback);

    static QuestLibrary native;

    struct Kept {
        GetCurTime getCurTime;
        GetTimeZoneBias getTimeZoneBias;
        NotifyServer notifyServer;
        cmd_task_data state;
        cmd_task_var_data lastUpdate;
    };
    static Kept kept; // while there is no real one
};
