/*
 * Decodes two quest messages into byte vectors, each preceded by its length: 32 bits wide for the
 * three lists, 16 bits for the variable data.
 */
#include "net/QuestRecords.h"

namespace {

template <class Size> void read(BinaryReader& br, std::vector<std::uint8_t>& bytes) {
    const KORV::Bytes data = br.ReadAll(br.Read<Size>());
    bytes.assign(data.begin(), data.end());
}

} // namespace

void cmd_task_data::unmarshal(BinaryReader& br) {
    for (auto* list : {&active_list, &finished_list, &finished_time_list}) read<std::uint32_t>(br, *list);
    timestamp = br.Read<std::int32_t>();
}

void cmd_task_var_data::unmarshal(BinaryReader& br) { read<std::uint16_t>(br, data); }
