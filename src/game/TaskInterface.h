#pragma once

#include "net/QuestRecords.h"

// The scripts' way to the quest library: they hand it the server's quest commands, and it gets the game's
// clock and a way back to the server.
struct TaskInterface {
    static TypeInfo Type;

    static void Init(); // gives it its callbacks, which stay good over a restart

    // A command that is cut short is an error, and the library hears nothing of it.
    static void OnCmd_TaskData(BinaryReader& br);     // the player's whole state
    static void OnCmd_HostTaskData(BinaryReader& br); // one update
};

// The same two for records that have been read.
struct KZTaskTemplMan {
    static bool task_InitInterface(const cmd_task_data& state);
    static void task_OnServerNotify(const cmd_task_var_data& update);
};
