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
