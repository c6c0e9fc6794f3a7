#include "net/Command.h"

namespace KORV {

void EncodeCommand(const Command& command, Octets& out) {
    BinaryWriter bw;
    bw.Write(command.getCommandType());
    command.marshal(bw);
    out.swap(bw.bytes);
}

void player_move::marshal(BinaryWriter& bw) const {
    for (const float coordinate : {pos.x, pos.y, pos.z}) bw.Write(coordinate);
    bw.Write(timestamp);
    for (const std::uint16_t field : {flags, move_dir, use_time, speed}) bw.Write(field);
    bw.Write(move_stamp);
    if (flags & GP_MOVE_DIR_DIFF) bw.Write(face_dir);
}

void cmd_task_notify::marshal(BinaryWriter& bw) const {
    bw.Write(static_cast<std::uint32_t>(placeholder.size()));
    bw.bytes.append(placeholder);
}

} // namespace KORV
