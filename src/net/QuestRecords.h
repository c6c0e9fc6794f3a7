#pragma once

#include "net/BinaryIO.h"

// What the server says of the player's quests. The host doesn't look into the bytes: it hands them on to the
// quest library.

struct cmd_task_data {
    std::vector<std::uint8_t> active_list, finished_list, finished_time_list;
    std::int32_t timestamp = 0; // server time
    void unmarshal(BinaryReader& br);
};

struct cmd_task_var_data {
    std::vector<std::uint8_t> data;
    void unmarshal(BinaryReader& br);
};

// The quest library itself belongs to the native runtime and can't be had. This keeps what it is told.
struct KZTaskTemplMan {
    static bool task_InitInterface(const cmd_task_data& state);
    static void task_OnServerNotify(const cmd_task_var_data& update);

    static inline cmd_task_data state;
    static inline cmd_task_var_data lastUpdate;
};
